/*
 * Runs basketball matches from the queue's lineup to the rewards. `Courts` keeps the open matches,
 * finds the one of a session by its place, and passes on arrivals, departures and packets. A
 * `Match` first gathers its players, then creates a referee, advances it on a timer, and lends it
 * callbacks for packets, positions, steering and rewards. Each member of the lineup is steered by
 * a client, and that control moves when clients leave, fall silent or arrive late.
 */
#include "server/features/basketball.h"

#include <algorithm>

#include "server/features/basketball_referee.h"
#include "server/features/features.h"
#include "server/features/festival.h"
#include "server/features/presence.h"
#include "server/features/ranking.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Packet::MatchingContentsType;
using Tavi::PacketBuilder;

// Players marked `isPlayed` have sessions in the place too, but they are passed over when the
// match looks for clients to steer members or for players to reward.
class Courts::Match {
 public:
  Match(LocalServer& server, Place place, Lineup lineup) : server(server), place(place), lineup(std::move(lineup)) {
    constexpr double patience = 20;
    server.Get<Presence>().SetRules(place, {.showsAtOnce = false, .keepsLeavers = true});
    // Goes through the member, since the parameter of the same name has been moved from.
    for (auto& player : this->lineup)
      if (player.isPlayed) Play(player);
    late = server.World().After(patience, [this] { Begin(); });
  }
  void Close() {
    Queue::Forget(place, lineup);
    server.Get<Presence>().Close(place);
  }

  const Place& Where() const { return place; }

  void Enter(Session& session) {
    // Starts early once the whole lineup is inside, including those with `isPlayed`. After the 20
    // seconds have passed, `late` is disposed, and any arrival tries to start the match.
    if (!referee && (late.IsDisposed() || People().size() == lineup.size())) return Begin();
    if (!referee || IsPlayed(session)) return;
    if (referee->IsOver()) return Queue::SendHome(session);
    server.Get<Presence>().ShowTo(session);
    referee->Welcome(session.UserIndex());
    // With no other client inside, nobody else can steer the members, so the newcomer gets them
    // all.
    if (!FindOther(session)) TakeOver(session);
  }

  // Another client controls the player from now on. Returns false if there is none, which ends the match.
  bool Leave(const Session& session) {
    if (IsPlayed(session)) return true;
    if (auto* other = FindOther(session)) {
      // Before the match begins no one steers anything, so there is nothing to hand over.
      if (referee) HandOver(session, *other, true);
      return true;
    }
    // The match also goes on for players whose phones are still loading, and for one who is back with a new session.
    return std::ranges::any_of(server.World().Sessions(), [&](auto& each) {
      return each.get() != &session && each->Where() == place && !IsPlayed(*each);
    });
  }

  // Clients don't report players who stand still. But a client that controls bots is never silent for long, since these
  // keep moving.
  void NoteLifeOf(const Session& session) { silences[session.UserIndex()] = 0; }

  BasketballReferee* Referee() const { return referee.get(); }

  template <class T>
  void Hear(Session& session, const T& packet) {
    // Any packet shows that the client is awake, even one that the referee won't get.
    NoteLifeOf(session);
    if (referee && server.Get<Presence>().Counts(session, packet.UserIndex()))
      referee->Hear(session.UserIndex(), packet);
  }

 private:
  void Play(const Player& player) { Person::Enter(server.World(), player.account, {place, player.role}); }
  bool IsPlayed(const Session& session) const {
    return std::ranges::any_of(lineup,
                               [&](auto& player) { return player.isPlayed && player.account == session.Owner(); });
  }

  std::vector<Session*> People() const {
    std::vector<Session*> people;
    for (auto& session : server.World().Sessions())
      if (session->Where() == place && session->isInside) people.push_back(session.get());
    return people;
  }

  // Another client, preferably one that is awake. Null if there is none.
  Session* FindOther(const Session& session) {
    auto people = People();
    std::erase_if(people, [&](auto* each) { return each == &session || IsPlayed(*each); });
    // Picks the client with the shortest silence: of 4 and 0.5 seconds, the latter. One without an
    // entry counts as 0.
    auto other = std::ranges::min_element(people, {}, [&](auto* each) { return silences[each->UserIndex()]; });
    return other == people.end() ? nullptr : *other;
  }

  void HandOver(const Session& from, const Session& to, bool isGone) {
    referee->HandOver(from.UserIndex(), to.UserIndex(), isGone);
    Steer();
  }

  // Gives all bots to this client, since the others left while it was loading.
  void TakeOver(const Session& session) {
    // A copy, so that handing over can change the referee's own members during the loop.
    auto members = referee->Members();
    for (auto& member : members)
      if (member.steeredBy != session.UserIndex()) referee->HandOver(member.steeredBy, session.UserIndex(), true);
    Steer();
  }

  // The connection of a phone that sleeps stays open, and its bots would stand still. Another client takes them over.
  void LookForSleepers(double seconds) {
    double asleep = server.World().orders.asleep;
    if (!referee->IsPlaying()) return;
    for (auto* session : People()) {
      if (IsPlayed(*session)) continue;
      if ((silences[session->UserIndex()] += seconds) < asleep) continue;
      auto* other = FindOther(*session);
      // If even the most awake of the others is silent for too long, the bots stay where they are
      // instead of moving between sleepers.
      if (other && silences[other->UserIndex()] < asleep) HandOver(*session, *other, false);
    }
  }

  // Starts the match. Others' clients control the players who haven't arrived, until they have.
  void Begin() {
    constexpr double step = 0.05;
    // Also leaves `late` disposed when this returns without clients, which tells `Enter` to try
    // again at the next arrival.
    late.Dispose();
    if (referee) return;
    std::vector<int> clients;
    for (auto* session : People())
      if (!IsPlayed(*session)) clients.push_back(session->UserIndex());
    if (clients.empty()) return;  // the next player to arrive starts it
    auto& presence = server.Get<Presence>();
    std::vector<BasketballReferee::Member> members;
    std::size_t shared = 0;
    for (auto& player : lineup) {
      int user = player.account->userIndex;
      bool isHere = std::ranges::count(clients, user) > 0;
      if (!isHere && !player.isPlayed) presence.Expect(player.account, {place, player.role});
      // Spreads absent members over the clients in turn. With clients 1001 and 1002 and three
      // absent members, these go to 1001, 1002 and 1001. `shared` only counts the absent, so those
      // who are here don't disturb the turns.
      int client = isHere ? user : clients[shared++ % clients.size()];
      members.push_back({user, player.role.position, player.side, client});
    }
    presence.Show(place);
    // The callbacks keep `this`, which stays valid because `Courts` holds each match by pointer
    // and never moves the object itself.
    referee = std::make_unique<BasketballReferee>(
        std::move(members),
        BasketballReferee::Court{[this](auto audience, auto packet) { Say(audience, packet); },
                                 [this, &presence](int user) { return presence.PositionOf(place, user); },
                                 [this] { Steer(); }, [this](auto... result) { return Reward(result...); }});
    // Called only after `referee` is assigned, since `Steer` reads it.
    referee->Begin();
    time = server.World().Every(step, [this] {
      referee->Advance(step);
      LookForSleepers(step);
      // The queue forgets the match as soon as it is over, while the match itself stays open until
      // `Courts` closes it.
      if (referee->IsOver()) Queue::Forget(place, lineup);
    });
  }

  // Only players who are inside get a reward; for others the rank is empty. The best player of the
  // winners is given 20 + 5 = 25 points, the best of the losers -10 + 5 = -5.
  BasketballReferee::Rank Reward(int user, bool hasWon, bool isBest) {
    constexpr int victory = 20, defeat = -10, best = 5;
    for (auto* session : People())
      if (session->UserIndex() == user && !IsPlayed(*session)) {
        RewardMatch(server, *session, hasWon);
        int before = RankingScore(server, user);
        AddRankingScore(server, *session->Owner(), (hasWon ? victory : defeat) + (isBest ? best : 0));
        // The change is measured from the score before and after, so the result shows what was
        // really added.
        return {before, RankingScore(server, user) - before};
      }
    return {};
  }

  // Tells `Presence` which session speaks for each member. It must follow every change of
  // `steeredBy`; members whose client isn't inside are left alone.
  void Steer() {
    for (auto& member : referee->Members())
      for (auto* session : People())
        if (session->UserIndex() == member.steeredBy) server.Get<Presence>().Give(member.user, *session);
  }

  void Say(BasketballReferee::Audience audience, const Bytes& packet) {
    for (auto* session : People()) {
      int user = session->UserIndex();
      // `only` set to `Nobody` means everyone, and `except` is left out in either case. With
      // `except` 1001 and `only` `Nobody`, all but 1001 get the packet.
      if (user != audience.except && (audience.only == BasketballReferee::Nobody || audience.only == user))
        session->SendPayload(packet);
    }
  }

  LocalServer& server;
  Place place;
  Lineup lineup;
  std::unique_ptr<BasketballReferee> referee;  // null before the match begins
  std::map<int, double> silences;              // for how many seconds of play each client has sent nothing
  // Declared last and so destroyed first, before the referee and the lineup that their actions
  // use.
  Engine::SerialSubscription late, time;
};

// Defined here because destroying the list of matches needs the complete `Match`, which only this
// file has.
Courts::~Courts() = default;

void Courts::Open(Place place, const Lineup& lineup) {
  matches.push_back(std::make_unique<Match>(server, place, lineup));
}

Courts::Match* Courts::Find(const Session& session) const {
  for (auto& match : matches)
    if (match->Where() == session.Where()) return match.get();
  return nullptr;
}

BasketballReferee* Courts::RefereeOf(const Session& session) const {
  auto* match = Find(session);
  return match ? match->Referee() : nullptr;
}

void Courts::Leave(const Session& session) {
  auto* match = Find(session);
  if (match && !match->Leave(session)) Close(session.Where());
}

// Closes the match later, since it may be the match itself that calls. It is removed from the list first, because
// players leave while it closes, and would close it again.
void Courts::Close(Place place) {
  server.World().After(0, [=, this] {
    auto match = std::ranges::find(matches, place, [](auto& each) { return each->Where(); });
    if (match == matches.end()) return;
    // Keeps the match alive until `Close` has returned, though it is no longer in the list.
    auto closing = std::move(*match);
    matches.erase(match);
    closing->Close();
  });
}

// Passes these packets to the match in which they are sent.
template <class... T>
void Courts::Listen() {
  (server.World().On<T>(
       [this](Session& session, auto& packet) {
         // Packets from a place without a match are ignored.
         if (auto* match = Find(session)) match->Hear(session, packet);
       },
       [](Session& session, auto& packet) {
         int user = packet.UserIndex();
         session.Send([=](PacketBuilder& builder) { return Packet::CreateBasketballErrorServerNotify(builder, user); });
       }),
   ...);
}

static std::vector<Queue::Contents::Seat> SeatsOf(int mode) {
  using enum Game::TypeDesign::MatchingMode;
  auto kind = Game::TypeDesign::MatchingMode(mode);
  // Modes that aren't named here count as three players. Team_2on2 gives positions 0 and 2 on side
  // 0, then the same on side 1; Team_2on0 gives only side 0.
  int players = kind == Team_1on0 || kind == Team_1on1 ? 1 : kind == Team_2on0 || kind == Team_2on2 ? 2 : 3;
  bool hasOpponents = kind == Team_1on1 || kind == Team_2on2 || kind == Team_3on3;
  constexpr int positions[] = {0, 2, 4};  // point guard, small forward, centre
  std::vector<Queue::Contents::Seat> seats;
  for (int side = 0; side <= int(hasOpponents); ++side)
    for (int i = 0; i < players; ++i) seats.push_back({positions[i], side});
  return seats;
}

Courts::Courts(LocalServer& server) : server(server) {
  server.Get<Queue>().Add(MatchingContentsType::Basketball,
                          {.type = Packet::ContentsType::Basketball,
                           .patience = [](int) { return 3; },
                           .seats = SeatsOf,
                           .begin = [this](Place place, const Lineup& lineup, int) { Open(place, lineup); }});
  auto& world = server.World();
  world.OnEnter([this](Session& session) {
    if (auto* match = Find(session)) match->Enter(session);
  });
  world.OnLeave([this](Session& session) { Leave(session); });
  // Movement doesn't go to the referee from here; it only resets the client's silence.
  world.OnAnswered<Packet::MoveClientNotify>([this](Session& session, auto&) {
    if (auto* match = Find(session)) match->NoteLifeOf(session);
  });
  using namespace Packet;
  Listen<BasketballShootClientNotify, BasketballShootFakeClientNotify, BasketballBlockingClientNotify,
         BasketballReboundClientNotify, BasketballPassClientNotify, BasketballStealClientNotify,
         BasketballCatchLooseBallClientNotify, BasketballCatchLooseBallDivingClientNotify,
         BasketballBallClearClientNotify, BasketballMarkClient, BasketballPoseChangeClientNotify,
         BasketballPassRequestClientNotify, BasketballKnockBackClientNotify, BasketballPenetrationClientNotify,
         BasketballPenetrationMoveClientNotify, BasketballAnkleBreakClientNotify, BasketballScreenClientNotify,
         BasketballScreenFailClientNotify, BasketballScreenCollisionClientNotify, BasketballPivotRotationClientNotify,
         BasketballPostupAttackClientNotify, BasketballPostupDefendClientNotify, BasketballPostupActionClientNotify,
         BasketballBoxoutClientNotify>();
  // Registered apart from `Listen`, because its second handler answers with an intercept reply of
  // `false` instead of the general error.
  world.On<BasketballInterceptClient>(
      [this](Session& session, auto& packet) {
        if (auto* match = Find(session)) match->Hear(session, packet);
      },
      [](Session& session, auto&) {
        session.Send([](PacketBuilder& builder) { return CreateBasketballInterceptServer(builder, false); });
      });
}

// The result isn't needed: the constructor of `Courts` registers everything with the queue and the
// world.
void AddBasketball(LocalServer& server) { server.Get<Courts>(); }

}  // namespace Server
