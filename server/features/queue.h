#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/subscription.h"
#include "net/schema/types.h"
#include "server/accounts.h"

namespace Packet {
struct MatchingRequestClient;
}

namespace Server {

class LocalServer;
class Session;

// Somebody in a match or a race. Number, name, looks and clothes (`ClothesOf`) are the account's.
struct Player {
  std::shared_ptr<Account> account;
  Role role;
  int side = 0;
  bool isPlayed = false;  // by the server
};
using Lineup = std::vector<Player>;

// The one queue for all that is played together. It waits for players, fills up with people whom the server plays, and
// opens the door to the others.
class Queue {
 public:
  using MatchingType = Packet::MatchingContentsType;

  struct Contents {
    Packet::ContentsType type;
    // How many seconds the first one waits for others.
    std::function<double(int mode)> patience;
    struct Seat {
      int position = -1, side = 0;
    };
    // Players get them in this order, but for those that are of the position they wish for.
    std::function<std::vector<Seat>(int mode)> seats;
    // Prepares the place. Whoever the server plays comes by `Person::Enter`, the others once their client has loaded.
    std::function<void(Place place, const Lineup& lineup, int mode)> begin;
  };

  explicit Queue(LocalServer& server);
  void Add(MatchingType type, Contents contents) { all[type] = std::move(contents); }

  // For a lobby that brings players together by itself: people for the seats that are still free, and the place. It is
  // prepared when the first player arrives: phones fall asleep on the way, and nobody shall wait for them there.
  void FillUp(MatchingType type, int mode, Lineup& lineup) const;
  Place Begin(MatchingType type, int mode, Lineup lineup);

  // With a word to them.
  static void SendHome(Session& session);

 private:
  struct Waiting {
    std::shared_ptr<Session> session;
    int position;
  };
  // Those who want the same.
  struct Line {
    std::vector<Waiting> waiting;
    Engine::SerialSubscription patience;
  };
  struct Expected {
    MatchingType type;
    int mode;
    Lineup lineup;
  };

  void Join(Session& session, const Packet::MatchingRequestClient& request);
  bool Leave(const Session& session);
  void Form(MatchingType type, int mode);
  void Enter(Session& session);
  void ReplaceBusy(Lineup& lineup) const;

  LocalServer& server;
  std::map<MatchingType, Contents> all;
  std::map<std::pair<MatchingType, int>, Line> lines;
  std::map<Place, Expected> expected;
  int lastPlace = 0;
};

}  // namespace Server
