// A chat message reaches everybody in the same place, including its sender. Those of a game master reach all places.
#include "net/schema/social.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

static void Say(Room& chat, Session& session, const Packet::UserChatClient& request) {
  session.Send([](PacketBuilder& builder) { return Packet::CreateUserChatServer(builder); });
  auto& speaker = *session.Owner();
  for (auto& listener : chat.Sessions()) {
    // Sessions count as inside only after the verify request below, so until then they get no
    // messages, not even those of a game master. The sender gets no special treatment: it is
    // reached as one of the listeners.
    if (!listener->isInside || (!speaker.isGm && listener->Where() != session.Where())) continue;
    listener->Send([&](PacketBuilder& builder) {
      // FlatBuffers gives null for a string that was left out, so such a message goes out as empty
      // text.
      return Packet::CreateUserChatNotifyServerDirect(builder, speaker.isGm, speaker.userIndex, speaker.name.c_str(),
                                                      request.Message() ? request.Message()->c_str() : "");
    });
  }
}

// Chat has a room of its own, apart from the world, so its handlers are registered there and work
// with that room's sessions.
void AddChat(LocalServer& server) {
  auto& chat = server.Chat();
  chat.On<Packet::UserChatConnectVerifyClient>([&](Session& session, auto&) {
    chat.SetInside(session);
    session.Send([](PacketBuilder& builder) { return Packet::CreateUserChatConnectVerifyServer(builder); });
  });
  chat.On<Packet::UserChatClient>([&](Session& session, auto& request) { Say(chat, session, request); });
}

}  // namespace Server
