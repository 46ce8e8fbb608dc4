// Through the door of a world, and on to the next one.
#include "net/packet_lists.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "net/schema/housing.h"
#include "net/schema/social.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/looks.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

static auto ConnectInfo(PacketBuilder& builder, const Room& room, const std::string& token) {
  return Packet::CreateClientConnectInfoDirect(builder, "127.0.0.1", room.Port(), token.c_str());
}

static void Verify(LocalServer& server, Session& session) {
  auto token = server.Users().Issue(session.Owner(), session.Where());
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateUserConnectVerifyServer(builder, ConnectInfo(builder, server.Chat(), token),
                                                 session.Owner()->isGm);
  });
}

static void Done(Room& world, Session& session) {
  session.Send([&](PacketBuilder& builder) { return Packet::CreateUserConnectDoneServer(builder, world.Now()); });
  world.SetInside(session);
}

static void Move(LocalServer& server, Session& session, const Packet::ServerMoveClient& request) {
  constexpr int go = 1;
  auto token = server.Users().Issue(session.Owner(), {request.ServerType(), request.TargetIndex()});
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateServerMoveServer(builder, go, ConnectInfo(builder, server.World(), token));
  });
}

// The way into the city, for those who have made their character.
static void CreateCharacter(LocalServer& server, Session& session, const Packet::CharacterCreateClient& request) {
  constexpr int done = 1, nameTaken = 2;
  auto& account = *session.Owner();
  if (!server.Users().Rename(account, Tavi::ToText(request.Name())))
    return session.Send([](PacketBuilder& builder) { return Packet::CreateCharacterCreateServer(builder, nameTaken); });
  auto& looks = account.Of<Looks>() = {};
  Tavi::ForEach(request.AppearanceList(), [&](auto* part) { looks.PutOn(part->AppearanceIndex(), part->Color()); });
  auto token = server.Users().Issue(session.Owner(), {});
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateCharacterCreateServer(builder, done, ConnectInfo(builder, server.World(), token));
  });
}

void AddWorldEntry(LocalServer& server) {
  auto& world = server.World();
  world.On<Packet::UserConnectVerifyClient>([&](Session& session, auto&) { Verify(server, session); });
  world.On<Packet::UserConnectDoneClient>([&](Session& session, auto&) { Done(world, session); });
  world.On<Packet::ServerMoveClient>([&](Session& session, auto& request) { Move(server, session, request); });
  world.On<Packet::CharacterCreateClient>(
      [&](Session& session, auto& request) { CreateCharacter(server, session, request); });
  world.On<Packet::LandListInfoClient>([](Session& session, auto&) {
    session.Send([](auto& builder) { return Packet::CreateLandListInfoServer(builder); });
  });
  world.On<Packet::BetaReferralCodeCheckClient>([](Session& session, auto&) {
    session.Send([](auto& builder) { return Packet::CreateBetaReferralCodeCheckServer(builder, true); });
  });
}

}  // namespace Server
