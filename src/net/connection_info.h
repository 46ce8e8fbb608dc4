#pragma once
#include <string>

namespace Packet {
struct ClientConnectInfo;
}

namespace Tavi {

enum class ConnectionType { World, Chatting };
const char* NameOf(ConnectionType type);

// The address of a game server, and the token that lets the player in.
struct ConnectionInfo {
  ConnectionInfo(std::string host, int port, std::string accessToken);
  explicit ConnectionInfo(const Packet::ClientConnectInfo& info);

  std::string Host;
  int Port;
  std::string AccessToken;
};

}  // namespace Tavi
