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

// The rules of one basketball match: what players do comes in, what comes of it goes out. It knows no lines, and its
// time is what `Advance` gives it.
class BasketballReferee {
 public:
  static constexpr int Nobody = -1;
  struct Member {
    int user;
    int position;   // what they play
    int side;       // 0 at home, 1 away
    int steeredBy;  // whose client moves them: their own, or another one's

    bool IsPerson() const { return steeredBy == user; }
  };
  // To one member, to all but one, or to all.
  struct Audience {
    int only = Nobody, except = Nobody;
  };
  // In the city's ranking, from now on.
  struct Rank {
    int before = 0, reward = 0;
  };
  struct Court {
    std::function<void(Audience, std::vector<std::uint8_t> packet)> say;
    std::function<Engine::Vector3(int user)> positionOf;
    std::function<void()> begin;  // each play: from now on `steeredBy` holds
    // Before the result is told.
    std::function<Rank(int user, bool hasWon, bool isBest)> onEnd = nullptr;
  };

  BasketballReferee(std::vector<Member> members, Court court);

  // Everybody stands on the court.
  void Begin();
  void Advance(double seconds);
  bool IsPlaying() const { return isPlaying; }
  bool IsOver() const { return isOver; }
  // Somebody comes late, or back: they join in with the next play.
  void Welcome(int user);
  // Moves the clocks; all other commands are for somebody else.
  void Obey(Packet::GmCommandType command);
  // The one client steers whomever the other has steered; its own player only once that is gone.
  void HandOver(int from, int to, bool isGone);
  const std::vector<Member>& Members() const { return members; }

  // Who has the ball for sure; nobody while it flies or rolls.
  int Holder() const { return ball == Ball::Held ? holder : Nobody; }
  int ScoreOf(int side) const { return score[side]; }

  struct Record {
    int shots = 0, score = 0, assist = 0, block = 0, rebound = 0, steal = 0, looseBall = 0, error = 0;
    int Sum() const { return score + assist + block + rebound + steal + looseBall; }
  };
  const std::map<int, Record>& Records() const { return records; }

  // ---------- what players do ----------
  // `sender` is whose client says it.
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
  // These only have to be told.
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
    double release = 0, arrival = 0;  // when it leaves the hand, and when it meets the rim
  };

  struct Throw {
    Engine::Vector3 from, way;
    double release = 0, arrival = 0;
  };

  template <class F>
  void Say(Audience audience, const F& build) {
    court.say(audience, Tavi::BuildPacket(build));
  }
  // With these fields, in the order of its table.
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
  void Goal();
  void AfterPause(double seconds, std::function<void()> action);

  // ---------- who has the ball ----------
  bool HasBall(int user) const;
  bool IsInHandOf(int user) const;
  bool IsFree() const;
  void Take(int user);
  void Lose();
  void ChooseRebounder();
  void Refuse(int sender, int user);
  // Before the hand is there.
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
  // Who gets a nice pass, or shakes off their guard, shoots better for a while. Their screen counts it.
  void Encourage(int user, float seconds) { encouraged[user] = now + seconds; }
  // Out of somebody's hands, or out of the air.
  float ChanceOfSteal(int thief, int victim, float bonus = 0) const;

  const Member* Find(int user) const;
  int SideOf(int user) const;

  std::vector<Member> members;
  std::vector<int> newcomers;  // until the next play
  Court court;
  Clock clock;
  // What waits: each new play forgets them all.
  Engine::SerialSubscription flight, jump, pause;

  bool isPlaying = false, isOver = false, hasAttackClock = true;
  double now = 0, remaining, attackRemaining = 0;
  int attackers = 0, score[2] = {0, 0};
  bool isFirst = true;

  Ball ball = Ball::Held;
  int holder = Nobody;  // or who shot it, or who shall catch it
  Shot shot;
  Throw thrown;
  std::vector<int> rebounders;
  std::map<int, Record> records;
  std::map<int, double> encouraged;  // until when
  std::map<int, int> marks;          // who marks whom
};

}  // namespace Server
