// The referee of basketball matches. So far it only opens the court and says yes.
#include "net/schema/basketball.h"

#include <algorithm>

#include "net/schema/basketball_action.h"
#include "rules/design/type_design.h"
#include "server/features/features.h"
#include "server/features/presence.h"
#include "server/features/queue.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Packet::MatchingContentsType;
using Tavi::PacketBuilder;

namespace {

constexpr int MatchMilliseconds = 180'000;

class Match {
 public:
  Match(LocalServer& server, Place place, Lineup lineup) : server(server), place(place), lineup(std::move(lineup)) {
    auto& presence = server.Get<Presence>();
    presence.SetRules(place, {.showsAtOnce = false, .keepsLeavers = true});
    for (auto& player : this->lineup)
      if (player.isPlayed) Person::Enter(server.World(), player.account, {place, player.role});
  }

  // Begins once all are there.
  void Enter(const Session& session) {
    if (session.Where() != place || begun || People().size() < lineup.size()) return;
    begun = true;
    server.Get<Presence>().Show(place);
    ToAll([&](PacketBuilder& builder) { return Positions(builder); });
    ToAll([&](PacketBuilder& builder) { return Teams(builder); });
    ToAll([&](PacketBuilder& builder) { return Reset(builder); });
  }

  bool Has(const Session& session) const { return session.Where() == place; }

  template <class F>
  void ToAll(const F& build) {
    for (auto* person : People()) person->Send(build);
  }

 private:
  std::vector<Session*> People() const {
    std::vector<Session*> people;
    for (auto& session : server.World().Sessions())
      if (session->Where() == place && session->isInside) people.push_back(session.get());
    return people;
  }

  auto Positions(PacketBuilder& builder) const {
    std::vector<flatbuffers::Offset<Packet::UserStatInitInfo>> list;
    for (auto& player : lineup)
      list.push_back(Packet::CreateUserStatInitInfo(builder, player.account->userIndex, player.role.position));
    return Packet::CreateUserContentsInitServerNotify(builder, Packet::ContentsType::Basketball,
                                                      builder.CreateVector(list));
  }

  auto Teams(PacketBuilder& builder) const {
    std::vector<int> teams[2];
    for (auto& player : lineup) teams[player.side].push_back(player.account->userIndex);
    return Packet::CreateBasketballInitServerNotifyDirect(builder, &teams[0], &teams[1]);
  }

  // The first of those who came by themselves has the ball, and runs all whom the server plays.
  auto Reset(PacketBuilder& builder) const {
    std::vector<Packet::PlayerPosInfo> places;
    std::vector<int> bots;
    int counts[2] = {0, 3}, owner = lineup.front().account->userIndex;
    for (auto& player : lineup) {
      places.emplace_back(player.account->userIndex, counts[player.side != lineup.front().side]++);
      if (player.isPlayed) bots.push_back(player.account->userIndex);
    }
    std::vector list{Packet::CreateBotTargetListMapDirect(builder, owner, &bots)};
    return Packet::CreateBasketballPlayResetServerNotifyDirect(builder, &places, owner, 0, 0, MatchMilliseconds, &list);
  }

  LocalServer& server;
  Place place;
  Lineup lineup;
  bool begun = false;
};

class Referee {
 public:
  explicit Referee(LocalServer& server) : server(server) {}

  void Begin(Place place, const Lineup& lineup) { matches.push_back(std::make_unique<Match>(server, place, lineup)); }
  void Enter(const Session& session) {
    for (auto& match : matches) match->Enter(session);
  }
  // What somebody does, said again to all in their match.
  template <class F>
  void Echo(const Session& session, const F& build) {
    for (auto& match : matches)
      if (match->Has(session)) match->ToAll(build);
  }

 private:
  LocalServer& server;
  std::vector<std::unique_ptr<Match>> matches;
};

std::vector<Queue::Contents::Seat> SeatsOf(int mode) {
  using enum Game::TypeDesign::MatchingMode;
  auto kind = Game::TypeDesign::MatchingMode(mode);
  int players = kind == Team_1on0 || kind == Team_1on1 ? 1 : kind == Team_2on0 || kind == Team_2on2 ? 2 : 3;
  bool hasOpponents = kind == Team_1on1 || kind == Team_2on2 || kind == Team_3on3;
  constexpr int positions[] = {0, 2, 4};  // point guard, small forward, centre
  std::vector<Queue::Contents::Seat> seats;
  for (int side = 0; side <= int(hasOpponents); ++side)
    for (int i = 0; i < players; ++i) seats.push_back({positions[i], side});
  return seats;
}

}  // namespace

void AddBasketball(LocalServer& server) {
  auto referee = std::make_shared<Referee>(server);
  server.Get<Queue>().Add(MatchingContentsType::Basketball,
                          {.type = Packet::ContentsType::Basketball,
                           .patience = [](int) { return 3; },
                           .seats = SeatsOf,
                           .begin = [=](Place place, const Lineup& lineup, int) { referee->Begin(place, lineup); }});
  auto& world = server.World();
  world.OnEnter([=](Session& session) { referee->Enter(session); });
  world.On<Packet::BasketballPoseChangeClientNotify>([=](Session& session, auto& pose) {
    referee->Echo(session, [&](PacketBuilder& builder) {
      return Packet::CreateBasketballPoseChangeServerNotify(builder, pose.UserIndex(), pose.Pose());
    });
  });
  world.On<Packet::BasketballMarkClient>([=](Session& session, auto& mark) {
    session.Send([](PacketBuilder& builder) { return Packet::CreateBasketballMarkServer(builder, true); });
    referee->Echo(session, [&](PacketBuilder& builder) {
      return Packet::CreateBasketballMarkServerNotify(builder, mark.UserIndex(), mark.TargetUserIndex());
    });
  });
}

}  // namespace Server
