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

// Brings two basketball teams together: who searches at the same time plays together, and whoever is missing is played
// by the server. It knows no lines, and its time is what `Advance` gives it.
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
    std::function<std::vector<std::shared_ptr<Account>>()> people;  // whom the server may play
    std::function<void(const Members&)> begin;                      // all are ready
  };
  explicit TeamLobby(Table table) : table(std::move(table)) {}
  void Advance(double seconds) { clock.Advance(seconds); }

  void Search(const std::shared_ptr<Account>& account, int position);
  // False once a team has been found: then one leaves it. Who isn't here has gone already, whatever their phone shows.
  bool Cancel(int user);
  bool Leave(int user);
  void SetPosition(int user, int position);
  void SetReady(int user, bool isReady);
  // The team sees what somebody wears on the court.
  void TellClothes(int user);

 private:
  // Each team has a time of its own: what happens to one of them is nothing to the other.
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
  // A team stands, and has half a minute to get ready.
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
