#pragma once
#include <functional>
#include <map>
#include <vector>

#include "engine/maths.h"
#include "net/packet.h"
#include "net/schema/basketball.h"
#include "net/schema/basketball_action.h"
#include "rules/design/basketball_design.h"
#include "server/clock.h"

namespace Server {

// The rules of a basketball match: receives the players' actions, decides how they end, and tells the clients. It knows
// nothing of connections, and its time only advances by `Advance`.
class BasketballReferee {
 public:
  static constexpr int Nobody = -1;
  struct Member {
    int user;
    int position;   // on the team, such as 0 for the point guard
    int side;       // 0 at home, 1 away
    int steeredBy;  // whose client controls them: their own, or another player's

    bool IsPerson() const { return steeredBy == user; }
  };
  // Who gets a packet: one member, all but one, or all.
  struct Audience {
    int only = Nobody, except = Nobody;
  };
  // The score in the city's ranking before the match, and how much the match changes it.
  struct Rank {
    int before = 0, reward = 0;
  };
  struct Court {
    std::function<void(Audience, std::vector<std::uint8_t> packet)> say;
    std::function<Engine::Vector3(int user)> positionOf;
    std::function<void()> begin;  // called at the start of each play, when `steeredBy` may have changed
    // Called for each member before they are told the result.
    std::function<Rank(int user, bool hasWon, bool isBest)> onEnd = nullptr;
  };

  BasketballReferee(std::vector<Member> members, Court court);

  // Starts the match. Call this when everybody is on the court.
  void Begin();
  void Advance(double seconds);
  bool IsPlaying() const { return isPlaying; }
  bool IsOver() const { return isOver; }
  // Lets a player join who comes late, or comes back. They take part from the next play on.
  void Welcome(int user);
  // Carries out commands that change the clocks. Ignores all others.
  void Obey(Packet::GmCommandType command);
  // `to` takes over the bots that the client of `from` controls, and also its own player if it is gone.
  void HandOver(int from, int to, bool isGone);
  const std::vector<Member>& Members() const { return members; }

  // The player who holds the ball, or Nobody while it flies or rolls.
  int Holder() const { return ball == Ball::Held ? holder : Nobody; }
  int ScoreOf(int side) const { return score[side]; }

  struct Record {
    int shots = 0, score = 0, assist = 0, block = 0, rebound = 0, steal = 0, looseBall = 0, error = 0;
    int Sum() const { return score + assist + block + rebound + steal + looseBall; }
  };
  const std::map<int, Record>& Records() const { return records; }

  // ---------- what players do ----------
  // `sender` is the user whose client sent the packet, also if it is about one of its bots.
  void Hear(int sender, const Packet::BasketballShootClientNotify& shot);
  void Hear(int sender, const Packet::BasketballShootFakeClientNotify& decision);
  void Hear(int sender, const Packet::BasketballBlockingClientNotify& block);
  void Hear(int sender, const Packet::BasketballReboundClientNotify& rebound);
  void Hear(int sender, const Packet::BasketballPassClientNotify& pass);
  void Hear(int sender, const Packet::BasketballInterceptClient& intercept);
  void Hear(int sender, const Packet::BasketballStealClientNotify& steal);
  void Hear(int sender, const Packet::BasketballCatchLooseBallClientNotify& grab);
  void Hear(int sender, const Packet::BasketballCatchLooseBallDivingClientNotify& dive);
  void Hear(int sender, const Packet::BasketballBallClearClientNotify& clear);
  void Hear(int sender, const Packet::BasketballMarkClient& mark);
  // These need no decision: the referee passes them on to the clients.
  void Hear(int sender, const Packet::BasketballPoseChangeClientNotify& action);
  void Hear(int sender, const Packet::BasketballPassRequestClientNotify& action);
  void Hear(int sender, const Packet::BasketballKnockBackClientNotify& action);
  void Hear(int sender, const Packet::BasketballPenetrationClientNotify& action);
  void Hear(int sender, const Packet::BasketballPenetrationMoveClientNotify& action);
  void Hear(int sender, const Packet::BasketballAnkleBreakClientNotify& action);
  void Hear(int sender, const Packet::BasketballScreenClientNotify& action);
  void Hear(int sender, const Packet::BasketballScreenFailClientNotify& action);
  void Hear(int sender, const Packet::BasketballScreenCollisionClientNotify& action);
  void Hear(int sender, const Packet::BasketballPivotRotationClientNotify& action);
  void Hear(int sender, const Packet::BasketballPostupAttackClientNotify& action);
  void Hear(int sender, const Packet::BasketballPostupDefendClientNotify& action);
  void Hear(int sender, const Packet::BasketballPostupActionClientNotify& action);
  void Hear(int sender, const Packet::BasketballBoxoutClientNotify& action);

 private:
  using Stat = Game::TypeDesign::CharacterStatDetailType;
  enum class Ball { Held, Shot, Passed, Loose, Out };
  struct Shot {
    Game::DesignPtr<Game::BasketBallShootDesign> design;
    Game::DesignPtr<Game::BasketBallGoalDesign> goal;
    int assistant = Nobody;
    double release = 0, arrival = 0;  // when the ball leaves the hand, and when it meets the rim
  };

  struct Throw {
    Engine::Vector3 from, way;
    double release = 0, arrival = 0;
  };

  template <class F>
  void Say(Audience audience, const F& build) {
    court.say(audience, Tavi::BuildPacket(build));
  }
  // Sends a T. The fields have the order of its table.
  template <class T, class... A>
  void Say(Audience audience, const A&... fields) {
    Say(audience, [&](Tavi::PacketBuilder& builder) { return T::Traits::Create(builder, fields...); });
  }

  // ---------- the course of the match ----------
  void SayWhoPlays(Audience audience, bool isBack);
  void Reset(int attackers);
  void Finish(int shooter);
  void EndAttack();
  void EndTime(int decidedBy);
  // Whether all players stand still, since they are newcomers or controlled by the clients of newcomers.
  bool IsDeserted() const;
  void Goal();
  void AfterPause(double seconds, std::function<void()> action);

  // ---------- who has the ball ----------
  bool HasBall(int user) const;
  // Gives a ball that nobody picks up to a player whose client thinks that they hold it.
  void TakeForgotten(int user);
  bool IsInHandOf(int user) const;
  bool IsFree() const;
  void Take(int user);
  void Lose();
  void ChooseRebounder();
  void Refuse(int sender, int user);
  // Whether the ball will be gone by the time the hand is up.
  bool HasGoneBy(const Packet::BasketballInterceptClient& intercept) const;

  // ---------- chances ----------
  float StatOf(int user, Stat stat) const;
  bool Draw(float percent) const;
  struct Guard {
    int user = Nobody;
    Packet::BasketballMarkTypeEnum type = Packet::BasketballMarkTypeEnum::None;
  };
  Guard GuardOf(int user) const;
  float ChanceOfShot(int shooter, const Shot& shot, const Guard& guard) const;
  float LuckOf(int side) const;
  // After a nice pass, or after getting past a defender, a player shoots better for a while. Their client shows how
  // long.
  void Encourage(int user, float seconds) { encouraged[user] = now + seconds; }
  // For taking the ball from the victim's hands, or catching their pass.
  float ChanceOfSteal(int thief, int victim, float bonus = 0) const;

  const Member* Find(int user) const;
  int SideOf(int user) const;

  std::vector<Member> members;
  std::vector<int> newcomers;  // take part from the next play on
  Court court;
  Clock clock;
  // Timers, which are cancelled when play stops.
  Engine::SerialSubscription flight, jump, pause;

  bool isPlaying = false, isOver = false, hasAttackClock = true;
  double now = 0, remaining, attackRemaining = 0;
  int attackers = 0, score[2] = {0, 0};
  bool isFirst = true;

  Ball ball = Ball::Held;
  double lostAt = 0;    // when the ball last got loose
  int holder = Nobody;  // also who shot the ball, or who is to catch it
  Shot shot;
  Throw thrown;
  std::vector<int> rebounders;
  std::map<int, Record> records;
  std::map<int, double> encouraged;  // when each player's advantage ends
  std::map<int, int> marks;          // who marks whom
};

}  // namespace Server
