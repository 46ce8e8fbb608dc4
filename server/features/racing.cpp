// Races: the grid, the start, drivers for the free places, and who arrives in which order.
#include <algorithm>
#include <functional>
#include <map>
#include <optional>

#include "engine/render/rich_text.h"
#include "engine/text_format.h"
#include "net/packet_extension.h"
#include "net/schema/character.h"
#include "net/schema/social.h"
#include "rules/design/type_design.h"
#include "server/features/features.h"
#include "server/features/people.h"
#include "server/features/presence.h"
#include "server/features/queue.h"
#include "server/features/racing_driver.h"
#include "server/local_server.h"

namespace Server {

using Tavi::PacketBuilder;

namespace {

class Race {
 public:
  Race(LocalServer& server, const RacingTrack& track, Place place, const Lineup& lineup)
      : server(server), track(track), place(place), lineup(lineup) {
    server.Get<Presence>().SetRules(place, {.showsAtOnce = false, .keepsLeavers = true});
    for (auto& player : lineup)
      if (player.isPlayed) Play(player);
  }

  const Place& Where() const { return place; }
  // Closes the race once everybody has left it. Returns whether it has.
  bool Close() {
    if (!hasBegun || !People().empty()) return false;
    Queue::Forget(place, lineup);
    server.Get<Presence>().Close(place);
    return true;
  }

  void Enter(Session& session) {
    constexpr double patience = 12;
    if (IsPlayed(session)) return;
    session.Owner()->home = {};  // after signing in again, players only go to a race that they haven't seen yet
    if (isOver || !arrived.empty()) return Queue::SendHome(session);
    if (hasBegun) return Join(session);
    auto here = People().size();
    if (here == 1) late = server.World().After(patience, [this] { Begin(); });
    if (here + drivers.size() == lineup.size()) Begin();
  }

  void Hear(Session& session, const Packet::MoveClientNotify& move) {
    using namespace Tavi::PacketExtension;
    auto found = players.find(session.UserIndex());
    if (found == players.end() || !move.Position() || !IsFinite(*move.Position())) return;
    auto& spot = found->second;
    auto position = ToVector3(*move.Position());
    spot.driven += track.Way(spot.driven, position);
    spot.aside = track.Aside(spot.driven, position);
    if (move.Velocity() && IsFinite(*move.Velocity())) spot.speed = ToVector3(*move.Velocity()).Length();
    // After the end of the race, the player has already been sent back, but their car rolls on.
    if (Arrives(session.UserIndex(), spot, move.TimeMsec()) && !isOver) RollOut(session);
  }

 private:
  bool IsPlayed(const Session& session) const {
    return std::ranges::any_of(lineup,
                               [&](auto& player) { return player.isPlayed && player.account == session.Owner(); });
  }
  std::vector<Session*> People() const {
    std::vector<Session*> people;
    for (auto& session : server.World().Sessions())
      if (session->Where() == place && session->isInside && !IsPlayed(*session)) people.push_back(session.get());
    return people;
  }
  static int UserOf(const Player& player) { return player.account->userIndex; }
  const Engine::Pose& SlotOf(const Player& player) const { return track.Grid().at(std::size_t(player.role.position)); }

  void Play(const Player& player) {
    auto person = Person::Enter(server.World(), player.account, {place, player.role});
    drivers.emplace_back(track, person, SlotOf(player), player.role.position);
  }

  // All clients report the same place when they arrive, so the server puts each car where it will stand on the grid.
  void Show(const Lineup& cars) {
    auto& presence = server.Get<Presence>();
    for (auto& player : cars) {
      auto& slot = SlotOf(player);
      presence.Put(place, UserOf(player), {slot.position, slot.rotation.Euler().y});
    }
    presence.Show(place);
  }

  void Begin() {
    late.Dispose();
    hasBegun = true;
    Show(lineup);
    clock = server.World().After(LookAround, [this] { Start(); });
  }

  // A player whose phone loads slowly also gets a race. The others are under way already, but some of the server's
  // drivers go easy on the last player.
  void Join(Session& session) {
    Lineup own{*std::ranges::find(lineup, session.Owner(), &Player::account)};
    Show(own);
    if (!players.empty()) After(LookAround, session, [own](Session& still) { PlaceOnGrid(own, {&still}); });
  }

  static void PlaceOnGrid(const Lineup& cars, const std::vector<Session*>& people) {
    std::vector<Packet::RacingPlayerInitInfo> slots;
    for (auto& player : cars) slots.emplace_back(UserOf(player), player.role.position);
    for (auto* session : people)
      session->Send(
          [&](PacketBuilder& builder) { return Packet::CreateRacingInitServerNotifyDirect(builder, &slots); });
  }

  void Start() {
    constexpr double step = 0.1, longest = 240;
    PlaceOnGrid(lineup, People());
    for (auto& player : lineup)
      if (!player.isPlayed) players[UserOf(player)] = {track.Way(0, SlotOf(player).position)};
    clock = server.World().Every(step, [this] { Advance(float(step)); });
    end = server.World().After(longest, [this] { SendAllHome(); });
  }

  // Players who have left don't count, and without players the server's cars stand still.
  void Advance(float seconds) {
    std::vector<RacingSpot> here;
    for (auto* session : People()) here.push_back(players[session->UserIndex()]);
    if (here.empty()) return;
    for (auto& driver : drivers) {
      driver.Drive(seconds, here, server.World().Now());
      Arrives(driver.User(), driver.Spot(), server.World().Now());
    }
  }

  bool HasArrived(int user) const { return std::ranges::count(arrived, user, &Arrival::user) > 0; }

  // Cars are ranked by the time at which they passed the goal, so a slow connection costs nobody a place.
  bool Arrives(int user, const RacingSpot& spot, std::int64_t time) {
    constexpr double forTheRest = 60, beforeItFades = 2.5, onTheWay = 0.5;
    constexpr std::int64_t longestLine = 1000;
    constexpr float slowest = 20;
    float beyond = spot.driven - track.Goal();
    if (beyond < 0 || HasArrived(user)) return false;
    if (arrived.empty()) {
      Queue::Forget(place, lineup);
      end = server.World().After(forTheRest, [this] { SendAllHome(); });
      result = server.World().Every(beforeItFades, [this] { ShowResult(); });
    }
    // Others' reports may still be on their way, and can change the order.
    server.World().After(onTheWay, [this] { ShowResult(); }).AddTo(timers);
    auto now = server.World().Now();
    auto ago = std::int64_t(1000 * beyond / std::max(spot.speed, slowest));
    Arrival arrival{std::clamp(time, now - longestLine, now) - ago, user};
    arrived.insert(std::ranges::upper_bound(arrived, arrival.time, {}, &Arrival::time), arrival);
    return true;
  }

  bool HaveAllArrived() const {
    return std::ranges::all_of(People(), [this](auto* session) { return HasArrived(session->UserIndex()); }) &&
           std::ranges::all_of(drivers, [this](auto& driver) { return HasArrived(driver.User()); });
  }

  // Players who have arrived see the result until they leave, since others still follow. At the end, everybody does.
  void ShowResult() {
    if (arrived.empty()) return;
    for (auto* session : People())
      if (isOver || HasArrived(session->UserIndex())) TellPlace(*session);
  }

  // Leads a player back to the city once everybody has arrived, but doesn't wait long for those who are far behind.
  void RollOut(Session& session, int seconds = 0) {
    constexpr int least = 6, longest = 15;
    if (seconds < (HaveAllArrived() ? least : longest))
      return After(1, session, [=, this](Session& still) { RollOut(still, seconds + 1); });
    Queue::SendHome(session);
    After(NoticeIsShown, session, [this](Session& still) { TellPlace(still); });
  }

  // Does nothing if the player is no longer connected by then.
  void After(double seconds, Session& session, std::function<void(Session&)> action) {
    auto act = [action = std::move(action), weak = session.weak_from_this()] {
      if (auto still = weak.lock()) action(*still);
    };
    server.World().After(seconds, act).AddTo(timers);
  }

  // Sends the result as a notice with all who have arrived so far. It has no words, since these would need a language.
  void TellPlace(const Session& session) const {
    constexpr int notice = 1, nobody = 0;
    std::string text;
    int rank = 0;
    for (auto& [time, user] : arrived) {
      auto name = Engine::WithoutTags(std::ranges::find(lineup, user, UserOf)->account->name);
      auto row = Engine::Format("{0}. {1}", ++rank, name);
      if (rank > 1) text += "\n";
      text += user == session.UserIndex() ? "<b><#FFC845>" + row + "</color></b>" : row;
    }
    for (auto& line : server.Chat().Sessions())
      if (line->Owner() == session.Owner())
        line->Send([&](PacketBuilder& builder) {
          return Packet::CreateUserChatNotifyServerDirect(builder, notice, nobody, "", text.c_str());
        });
  }

  void SendAllHome() {
    if (std::exchange(isOver, true)) return;
    for (auto* session : People())
      if (!HasArrived(session->UserIndex())) Queue::SendHome(*session);
    server.World().After(NoticeIsShown, [this] { ShowResult(); }).AddTo(timers);
  }

  static constexpr double LookAround = 3;
  static constexpr double NoticeIsShown = 0.2;  // before that, a result would end up behind the notice
  struct Arrival {
    std::int64_t time;
    int user;
  };

  LocalServer& server;
  const RacingTrack& track;
  Place place;
  Lineup lineup;
  std::vector<RacingDriver> drivers;
  std::map<int, RacingSpot> players;
  std::vector<Arrival> arrived;  // sorted by time
  bool hasBegun = false, isOver = false;
  Engine::SerialSubscription late, clock, end, result;
  Engine::SubscriptionSet timers;
};

class Races {
 public:
  explicit Races(LocalServer& server) : server(server) {
    server.Get<Queue>().Add(
        Packet::MatchingContentsType::Racing,
        {.type = Packet::ContentsType::Racing,
         .patience = [this](int mode) { return SeatsOf(mode).size() > 1 ? Patience() : 0; },
         .seats = SeatsOf,
         .begin = [this](Place place, const Lineup& lineup,
                         int) { races.push_back(std::make_unique<Race>(this->server, Track(), place, lineup)); }});
    auto& world = server.World();
    world.OnEnter([this](Session& session) {
      if (auto* race = Find(session)) race->Enter(session);
    });
    constexpr double tidying = 5;
    world.Every(tidying, [this] { std::erase_if(races, [](auto& race) { return race->Close(); }); });
    world.OnAnswered<Packet::MoveClientNotify>([this](Session& session, auto& move) {
      if (auto* race = Find(session)) race->Hear(session, move);
    });
  }

 private:
  // Players start at the back, so that there is somebody to catch.
  static std::vector<Queue::Contents::Seat> SeatsOf(int mode) {
    using enum Game::TypeDesign::MatchingMode;
    if (mode < int(Solo_1) || mode > int(Solo_6)) return {};
    int cars = mode - int(Solo_1) + 1;
    std::vector<Queue::Contents::Seat> seats;
    for (int slot = cars; slot-- > 0;) seats.push_back({slot, 0});
    return seats;
  }
  // Friends rarely press "Play" at the same moment.
  double Patience() const {
    constexpr double forFriends = 15, alone = 5;
    auto mayJoin = [this](auto& session) {
      return session->Where().type != Packet::ServerTypeEnum::ContentsServer &&
             !server.Get<People>().Has(session->UserIndex());
    };
    return std::ranges::count_if(server.World().Sessions(), mayJoin) > 1 ? forFriends : alone;
  }
  Race* Find(const Session& session) const {
    auto found = std::ranges::find(races, session.Where(), [](auto& race) { return race->Where(); });
    return found == races.end() ? nullptr : found->get();
  }

  const RacingTrack& Track() {
    if (!track) track.emplace(server.Assets());
    return *track;
  }

  LocalServer& server;
  std::optional<RacingTrack> track;
  std::vector<std::unique_ptr<Race>> races;
};

}  // namespace

void AddRacing(LocalServer& server) { server.Get<Races>(); }

}  // namespace Server
