// Lets players into a world, and on to the next one.
#include "net/schema/connection.h"
#include "net/schema/housing.h"
#include "net/schema/social.h"
#include "server/door.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

// This finishes its strings and its table before it returns. Callers pass the result as an
// argument, so it is complete before the packet around it is started.
static auto ConnectInfo(PacketBuilder& builder, const Room& room, const std::string& token) {
  return Packet::CreateClientConnectInfoDirect(builder, "127.0.0.1", room.Port(), token.c_str());
}

// The port is the same for all places, because the one world room serves them. Only the token,
// issued for this account and way, tells where the player goes.
flatbuffers::Offset<Packet::ClientConnectInfo> OpenDoor(LocalServer& server, PacketBuilder& builder,
                                                        const std::shared_ptr<Account>& account, Way way) {
  return ConnectInfo(builder, server.World(), server.Users().Issue(account, way));
}

// The token for the chat is issued with the session's present place and role, so the chat
// connection starts with the same ones as the world connection.
static void Verify(LocalServer& server, Session& session) {
  auto token = server.Users().Issue(session.Owner(), {session.Where(), session.As()});
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateUserConnectVerifyServer(builder, ConnectInfo(builder, server.Chat(), token),
                                                 session.Owner()->isGm);
  });
}

// The answer is sent before the session counts as inside, so packets that follow from being inside
// come after it.
static void Done(Room& world, Session& session) {
  session.Send([&](PacketBuilder& builder) { return Packet::CreateUserConnectDoneServer(builder, world.Now()); });
  world.SetInside(session);
}

static void Move(LocalServer& server, Session& session, const Packet::ServerMoveClient& request) {
  constexpr int go = 1, denied = 3;
  // The place is the client's wish. Doors decides on it before anything changes, so a refusal
  // leaves `home` as it was and sends no connection data.
  Place place{request.ServerType(), request.TargetIndex()};
  if (!server.Get<Doors>().AreOpen(*session.Owner(), place))
    return session.Send([](PacketBuilder& builder) { return Packet::CreateServerMoveServer(builder, denied); });
  session.Owner()->home = {};  // a player who leaves a match isn't sent back to it at the next start
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateServerMoveServer(builder, go, OpenDoor(server, builder, session.Owner(), {place}));
  });
}

void AddWorldEntry(LocalServer& server) {
  auto& world = server.World();
  world.On<Packet::UserConnectVerifyClient>([&](Session& session, auto&) { Verify(server, session); });
  world.On<Packet::UserConnectDoneClient>([&](Session& session, auto&) { Done(world, session); });
  world.On<Packet::ServerMoveClient>([&](Session& session, auto& request) { Move(server, session, request); });
}

}  // namespace Server
