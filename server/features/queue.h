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

// A player in a match or a race. Their name, looks and clothes (`ClothesOf`) belong to the account.
struct Player {
  std::shared_ptr<Account> account;
  Role role;
  int side = 0;
  bool isPlayed = false;  // by the server
};
using Lineup = std::vector<Player>;

// The queue for everything that is played together. It waits for players, fills the free seats with people whom the
// server plays, and tells the players' clients where to connect to.
class Queue {
 public:
  using MatchingType = Packet::MatchingContentsType;

  struct Contents {
    Packet::ContentsType type;
    // How many seconds the first player waits for others.
    std::function<double(int mode)> patience;
    struct Seat {
      int position = -1, side = 0;
    };
    // Each player gets a seat of the position that they want, or else the first free one.
    std::function<std::vector<Seat>(int mode)> seats;
    // Prepares the place, and brings in the people whom the server plays, with `Person::Enter`. Players come when their
    // clients have loaded.
    std::function<void(Place place, const Lineup& lineup, int mode)> begin;
  };

  explicit Queue(LocalServer& server);
  void Add(MatchingType type, Contents contents) { all[type] = std::move(contents); }

  // For lobbies that bring players together by themselves. `FillUp` gives the free seats to people whom the server
  // plays. `Begin` returns the place, which is only prepared when the first player arrives: phones may fall asleep on
  // the way, and nobody should have to wait for them there.
  void FillUp(MatchingType type, int mode, Lineup& lineup) const;
  Place Begin(MatchingType type, int mode, Lineup lineup);
  // From now on, players who sign in again go to the city instead of this place.
  static void Forget(const Place& place, const Lineup& lineup);

  // Tells the client to go back to the city.
  static void SendHome(Session& session);

 private:
  struct Waiting {
    std::shared_ptr<Session> session;
    int position;
  };
  // Players who wait for the same contents and mode.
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
