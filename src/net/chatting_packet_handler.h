#pragma once
#include "net/packet_handler.h"

namespace Tavi {

class ChattingPacketHandler : public PacketHandler {
 public:
  ChattingPacketHandler() : PacketHandler(ConnectionType::Chatting) {}
  void OnClose(bool silently) override;
};

// The requests of the chat connection.
namespace PacketHandlerChatting {
Engine::Observable<Engine::Unit> UserChatConnectVerifyClient(const std::string& accessToken);
Engine::Observable<Engine::Unit> UserChatClient(const std::string& message);
}  // namespace PacketHandlerChatting

}  // namespace Tavi
