// Brings players into basketball matches by way of the team lobby.
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "net/schema/social.h"
#include "rules/design/type_design.h"
#include "server/door.h"
#include "server/features/features.h"
#include "server/features/people.h"
#include "server/features/queue.h"
#include "server/features/team_lobby.h"
#include "server/local_server.h"
#include "server/person.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

namespace {

// Stands between the network and the queue. Requests pass through Answer into the lobby, the lobby
// sends its packets through Say, and when it calls Begin the finished team goes to Queue, which
// reserves the place to play in.
class Matching {
 public:
  explicit Matching(LocalServer& server)
      : server(server),
        lobby({[this](int user, auto packet) { Say(user, std::move(packet)); },
               [&server] { return server.Get<People>().Free(); }, [this](auto& members) { Begin(members); }}) {
    // The same step sets the timer's interval and the time handed to Advance, so the lobby's clock
    // keeps pace with the server's: four ticks add up to 1.0.
    constexpr double step = 0.25;
    Listen();
    // Leave is the fallback for a player for whom Cancel returns false, so a lost connection takes
    // one path or the other, not both.
    server.World().OnLost([this](Session& session) {
      if (!lobby.Cancel(session.UserIndex())) lobby.Leave(session.UserIndex());
    });
    time = server.World().Every(step, [this] { lobby.Advance(step); });
  }

 private:
  static bool IsPosition(int position) {
    // Both ends of the range belong to it. The number comes from the client, so it is checked here
    // before the lobby gets it.
    auto [first, last] = Game::TypeDesign::GetContentsPositionRange(Packet::ContentsType::Basketball);
    return position >= int(first) && position <= int(last);
  }

  // Answers a request. Calls `act` after sending the answer, since the packets that `act` sends must arrive later. But
  // if `act` returns a bool, that is the answer.
  template <class Request, class Reply, class F>
  void Answer(
      Reply reply, F act, bool (*isSound)(const Request&) = [](const Request&) { return true; }) {
    // Decided at compile time from what act returns: a bool makes act part of the answer, anything
    // else makes it a consequence of the answer.
    constexpr bool decides = std::is_same_v<std::invoke_result_t<F, Session&, const Request&>, bool>;
    server.World().On<Request>(
        [=](Session& session, auto& request) {
          // A request that isn't sound is answered with false, and act doesn't run for it in
          // either form.
          bool result = isSound(request);
          if constexpr (decides) result = result && act(session, request);
          session.Send([=](PacketBuilder& builder) { return reply(builder, result); });
          if constexpr (!decides)
            if (result) act(session, request);
        },
        [=](Session& session, auto&) { session.Send([=](PacketBuilder& builder) { return reply(builder, false); }); });
  }

  void Listen() {
    using namespace Packet;
    // Gives the packet functions one shape, a builder and a bool, which is how Answer calls them.
    auto reply = [](auto create) {
      return [create](PacketBuilder& builder, bool result) { return create(builder, result); };
    };
    // Search returns nothing to Answer, so the player gets true first and whatever the lobby sends
    // because of the search comes after it.
    Answer<BasketballMatchingRequestClient>(
        reply(CreateBasketballMatchingRequestServer),
        [this](Session& session, auto& request) { lobby.Search(session.Owner(), request.TargetIndex()); },
        [](auto& request) { return IsPosition(request.TargetIndex()); });
    // Here the lobby's bool is the answer, so Cancel has to run before the packet is built.
    Answer<BasketballMatchingCancelClient>(
        reply(CreateBasketballMatchingCancelServer),
        [this](Session& session, auto&) { return lobby.Cancel(session.UserIndex()); });
    Answer<BasketballMatchingPositionChangeClient>(
        reply(CreateBasketballMatchingPositionChangeServer),
        [this](Session& session, auto& request) { lobby.SetPosition(session.UserIndex(), request.Position()); },
        [](auto& request) { return IsPosition(request.Position()); });
    // Without a check of its own the request counts as sound, so the answer is true whatever the
    // lobby does with the value.
    Answer<BasketballMatchingReadyClient>(
        reply(CreateBasketballMatchingReadyServer),
        [this](Session& session, auto& request) { lobby.SetReady(session.UserIndex(), request.Value()); });
    Answer<BasketballMatchingReadyOutClient>(
        reply(CreateBasketballMatchingReadyOutServer),
        [this](Session& session, auto&) { return lobby.Leave(session.UserIndex()); });
    server.World().OnAnswered<CharacterStyleChangeClient>(
        [this](Session& session, auto&) { lobby.TellClothes(session.UserIndex()); });
  }

  // Returns null if the user has no session now. Callers must expect that, since a player can
  // disconnect while the lobby still knows them.
  Session* Find(int user) const {
    for (auto& session : server.World().Sessions())
      if (session->UserIndex() == user) return session.get();
    return nullptr;
  }
  void Say(int user, Bytes packet) {
    if (auto* session = Find(user)) session->SendPayload(std::move(packet));
  }

  void Begin(const TeamLobby::Members& members) {
    constexpr int mode = int(Game::TypeDesign::MatchingMode::Team_3on3);
    Lineup lineup;
    // Keeps the sides and positions that the lobby has settled. isPlayed goes along because Queue
    // treats those members differently: it sets no home for them, and may replace them before the
    // start.
    for (auto& member : members)
      lineup.push_back(
          {member.account, {Packet::ContentsType::Basketball, member.position}, member.side, member.isPlayed});
    // Queue::Begin takes its own copy of the lineup, so this one can still be read below.
    auto place = server.Get<Queue>().Begin(Packet::MatchingContentsType::Basketball, mode, lineup);
    // People whom the server plays need no door, and a player without a session is passed over.
    // Queue::Begin has already set that player's home to the place.
    for (auto& player : lineup)
      if (auto* session = player.isPlayed ? nullptr : Find(player.account->userIndex))
        session->Send([&](PacketBuilder& builder) {
          return Packet::CreateBasketballMatchingDoneServerNotify(
              builder, OpenDoor(server, builder, player.account, {place, player.role}));
        });
  }

  LocalServer& server;
  TeamLobby lobby;
  // Declared after the lobby, so it is destroyed before the lobby that its callback uses.
  Engine::SerialSubscription time;
};

}  // namespace

void AddMatching(LocalServer& server) { server.Get<Matching>(); }

}  // namespace Server
