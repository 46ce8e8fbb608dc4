/*
 * Logs in to the chat server and sends messages over a connection of its own. Login and closing
 * both report the change upward, so the layers above can follow the state of the chat.
 */
#include "net/chatting_packet_handler.h"

#include "core/debugger.h"
#include "net/connection_manager.h"
#include "net/schema/social.h"
#include "net/upward_calls.h"

namespace Tavi {

void ChattingPacketHandler::OnClose(bool silently) {
  // The base finishes its part first, so the report comes after the connection's own handling.
  PacketHandler::OnClose(silently);
  UpwardCalls::Current().ChatConnectionChanged();
}

Engine::Observable<Engine::Unit> PacketHandlerChatting::UserChatConnectVerifyClient(const std::string& accessToken) {
  auto build = [&](PacketBuilder& builder) {
    return Packet::CreateUserChatConnectVerifyClientDirect(builder, accessToken.c_str());
  };
  return PacketHandler::SendNoBlocking<Packet::UserChatConnectVerifyServer>(ConnectionType::Chatting, build)
      .Map([](const auto&) {
        // Set before the report, so whoever asks `IsVerified` in response gets the new answer.
        ConnectionManager::Instance().Get(ConnectionType::Chatting)->IsVerified = true;
        UpwardCalls::Current().ChatConnectionChanged();
        return Engine::Unit();
      })
      .TapError(LogError);
}

Engine::Observable<Engine::Unit> PacketHandlerChatting::UserChatClient(const std::string& message) {
  auto build = [message](PacketBuilder& builder) {
    return Packet::CreateUserChatClientDirect(builder, message.c_str());
  };
  return PacketHandler::SendNoBlocking<Packet::UserChatServer>(ConnectionType::Chatting, build)
      .AsUnit()
      .TapError(LogError);
}

}  // namespace Tavi
