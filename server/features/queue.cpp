/*
 * Lets players wait in lines, one for each type and mode, and turns a line into a match when it is
 * full or its patience ends. Join puts a player in line and Form empties it, gives out seats, has
 * FillUp add people whom the server plays, and calls Begin. Begin reserves a new place and keeps
 * the lineup in expected until Enter sees the first arrival, who starts the contents. Teams from a
 * lobby skip the lines and call Begin directly.
 */
#include "server/features/queue.h"

#include <algorithm>

#include "net/schema/connection.h"
#include "server/door.h"
#include "server/features/features.h"
#include "server/features/people.h"
#include "server/features/presence.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;
using Seat = Queue::Contents::Seat;

Queue::Queue(LocalServer& server) : server(server) {
  auto& world = server.World();
  world.On<Packet::MatchingRequestClient>([this](Session& session, auto& request) { Join(session, request); });
  world.On<Packet::MatchingWaitingCancelClient>([this](Session& session, auto&) {
    bool isCancelled = Leave(session);
    session.Send(
        [=](PacketBuilder& builder) { return Packet::CreateMatchingWaitingCancelServer(builder, isCancelled); });
  });
  world.OnLost([this](Session& session) { Leave(session); });
  world.OnEnter([this](Session& session) { Enter(session); });
}

void Queue::Join(Session& session, const Packet::MatchingRequestClient& request) {
  // A new request replaces the old one, so a player waits in one line at most.
  Leave(session);
  auto type = request.MatchingContentsType();
  int mode = request.ModeIndex();
  auto& line = lines[{type, mode}];
  line.waiting.push_back({session.shared_from_this(), request.TargetIndex()});
  auto contents = all.find(type);
  auto seats = contents == all.end() ? 0 : contents->second.seats(mode).size();
  if (!seats) return;  // nothing can be played: the player waits until they cancel
  // The first in line starts the clock, and later players don't restart it. With six seats, the
  // sixth player forms the match at once, and Form then stops the clock.
  if (line.waiting.size() == 1)
    line.patience = server.World().After(contents->second.patience(mode), [=, this] { Form(type, mode); });
  if (line.waiting.size() == seats) Form(type, mode);
}

bool Queue::Leave(const Session& session) {
  bool hasWaited = false;
  for (auto& [key, line] : lines) {
    hasWaited |= std::erase_if(line.waiting, [&](auto& each) { return each.session.get() == &session; }) > 0;
    // Stops the clock of an empty line, so Form isn't called with nobody waiting, and the next
    // player starts a full wait.
    if (line.waiting.empty()) line.patience.Dispose();
  }
  return hasWaited;
}

static Seat TakeSeat(std::vector<Seat>& seats, int position) {
  auto found = std::ranges::find(seats, position, &Seat::position);
  // If the wanted position is gone, the player gets the first seat left. There must be at least
  // one, which holds because Join forms the match as soon as the line is as long as the seats.
  if (found == seats.end()) found = seats.begin();
  auto seat = *found;
  seats.erase(found);
  return seat;
}

void Queue::Form(MatchingType type, int mode) {
  auto& line = lines[{type, mode}];
  line.patience.Dispose();
  // Empties the line before the match is made, so whoever joins from now on begins a new one.
  auto waiting = std::exchange(line.waiting, {});
  auto seats = all.at(type).seats(mode);
  Lineup lineup;
  for (auto& [session, position] : waiting) {
    auto seat = TakeSeat(seats, position);
    lineup.push_back({session->Owner(), {all.at(type).type, seat.position}, seat.side});
  }
  // Adds only at the end, so lineup[i] still belongs to waiting[i] when the answers are sent
  // below.
  FillUp(type, mode, lineup);
  auto place = Begin(type, mode, lineup);
  for (std::size_t i = 0; i < waiting.size(); ++i)
    waiting[i].session->Send([&](PacketBuilder& builder) {
      return Packet::CreateMatchingRequestServer(builder,
                                                 OpenDoor(server, builder, lineup[i].account, {place, lineup[i].role}));
    });
}

void Queue::FillUp(MatchingType type, int mode, Lineup& lineup) const {
  auto& contents = all.at(type);
  auto seats = contents.seats(mode);
  // Removes the seats already taken, comparing position and side, since both sides may have the
  // same position.
  for (auto& player : lineup)
    if (auto taken = std::ranges::find_if(
            seats, [&](auto& seat) { return seat.position == player.role.position && seat.side == player.side; });
        taken != seats.end())
      seats.erase(taken);
  auto people = server.Get<People>().Free();
  // Free goes by sessions, so somebody already in this lineup can still be among them. If there
  // are fewer people than seats, the rest stay empty.
  std::erase_if(people, [&](auto& one) { return std::ranges::count(lineup, one, &Player::account) > 0; });
  for (std::size_t i = 0; i < std::min(seats.size(), people.size()); ++i)
    lineup.push_back({people[i], {contents.type, seats[i].position}, seats[i].side, true});
}

Place Queue::Begin(MatchingType type, int mode, Lineup lineup) {
  constexpr double day = 24 * 3600;  // after which places are forgotten that nobody has entered
  constexpr double restart = 120;    // long enough to sign in again after the connection broke on the way
  Place place{Packet::ServerTypeEnum::ContentsServer, ++lastPlace};
  for (auto& player : lineup)
    if (!player.isPlayed) player.account->home = {place, player.role};  // players who sign in again go there
  // Moves the lineup away, so the homes must be set before this line.
  expected[place] = {type, mode, std::move(lineup)};
  // After 120 seconds without an arrival only the homes are cleared. The lineup stays for the day
  // set below, so a late player can still start the match. If somebody has entered, the entry is
  // gone and this does nothing.
  server.World().After(restart, [=, this] {
    if (auto still = expected.find(place); still != expected.end()) Forget(place, still->second.lineup);
  });
  server.World().After(day, [=, this] { expected.erase(place); });
  return place;
}

void Queue::Forget(const Place& place, const Lineup& lineup) {
  // A player who has since been sent to another match keeps that newer home.
  for (auto& player : lineup)
    if (player.account->home.place == place) player.account->home = {};
}

// The first player to arrive starts the match or race. Players who arrive after its end are sent back to the city.
void Queue::Enter(Session& session) {
  auto place = session.Where();
  if (place.type != Packet::ServerTypeEnum::ContentsServer) return;
  // Taking the entry out makes sure that the match begins once. Later arrivals find none and stay
  // if the place is open, which it is from setting its rules until Close.
  if (auto next = expected.extract(place)) {
    auto& [type, mode, lineup] = next.mapped();
    // Must happen before begin, as the lineup may have waited a long time since FillUp chose its
    // people.
    ReplaceBusy(lineup);
    all.at(type).begin(place, lineup, mode);
  } else if (!server.Get<Presence>().IsOpen(place)) {
    SendHome(session);
  }
}

// Replaces people whom the server plays, if they have gone somewhere else in the meantime.
void Queue::ReplaceBusy(Lineup& lineup) const {
  auto free = server.Get<People>().Free();
  for (auto& player : lineup) {
    if (!player.isPlayed || std::ranges::count(free, player.account)) continue;
    // The substitute mustn't be in the lineup already, including those put in by earlier rounds of
    // this loop.
    auto other =
        std::ranges::find_if(free, [&](auto& one) { return std::ranges::count(lineup, one, &Player::account) == 0; });
    player.account = other == free.end() ? nullptr : *other;
  }
  // Without a substitute the seat is dropped: if two of six are busy and one person is free, five
  // remain.
  std::erase_if(lineup, [](auto& player) { return !player.account; });
}

void Queue::SendHome(Session& session) {
  session.Send([](PacketBuilder& builder) {
    return Packet::CreateServerMoveServerNotify(builder, Packet::ServerTypeEnum::WorldServer);
  });
}

void AddQueue(LocalServer& server) { server.Get<Queue>(); }

}  // namespace Server
