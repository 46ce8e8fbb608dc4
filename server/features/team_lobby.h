#pragma once
#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "engine/subscription.h"
#include "net/packet.h"
#include "server/accounts.h"
#include "server/clock.h"

namespace Server {

// Forms two basketball teams from players who search at the same time, and fills them up with people whom the server
// plays. It knows nothing of connections, and its time only advances by `Advance`.
class TeamLobby {
 public:
  struct Member {
    std::shared_ptr<Account> account;
    int position = 0, side = 0;
    bool isPlayed = false;  // by the server
    bool isReady = false;
  };
  using Members = std::vector<Member>;
  struct Table {
    std::function<void(int user, std::vector<std::uint8_t> packet)> say;
    std::function<std::vector<std::shared_ptr<Account>>()> people;  // those whom the server can play now
    std::function<void(const Members&)> begin;                      // called when all are ready
  };
  explicit TeamLobby(Table table) : table(std::move(table)) {}
  void Advance(double seconds) { clock.Advance(seconds); }

  void Search(const std::shared_ptr<Account>& account, int position);
  // `Cancel` ends a search, and `Leave` leaves a team that has been found. Each returns false in the other's case, and
  // true if the user isn't in the lobby.
  bool Cancel(int user);
  bool Leave(int user);
  void SetPosition(int user, int position);
  void SetReady(int user, bool isReady);
  // Shows the team what the player wears on the court.
  void TellClothes(int user);

 private:
  // Each team has its own timers, so that changes in one don't affect the other.
  struct Team {
    bool isComplete = false;
    Engine::SerialSubscription countdown;
    Engine::SubscriptionSet timers;
  };
  struct Game {
    Members members;
    bool isFound = false;
    std::array<Team, 2> teams;
  };
  using GamePtr = std::shared_ptr<Game>;

  GamePtr GameOf(int user) const;
  static Member& Find(Game& game, int user);
  void After(const GamePtr& game, int side, double seconds, std::function<void(const GamePtr&)> action);
  void FillUp(Game& game, int side);
  void Start(const GamePtr& game);
  // Completes a team, introduces its members, and gives them half a minute to get ready.
  void Introduce(const GamePtr& game, int side);
  void CountDown(const GamePtr& game, int side);
  void Urge(const GamePtr& game, int side);
  void Remove(const GamePtr& game, int user);

  template <class F>
  void TellTeam(const Game& game, int side, const F& build) const {
    auto packet = Tavi::BuildPacket(build);
    for (auto& member : game.members)
      if (member.side == side && !member.isPlayed) table.say(member.account->userIndex, packet);
  }

  Table table;
  Clock clock;
  std::vector<GamePtr> games;
};

}  // namespace Server
