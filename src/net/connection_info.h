#pragma once
#include <string>

namespace Packet {
struct ClientConnectInfo;
}

namespace Tavi {

enum class ConnectionType { World, Chatting };
const char* NameOf(ConnectionType type);

// Where a game server listens, and what opens its door.
struct ConnectionInfo {
  ConnectionInfo(std::string host, int port, std::string accessToken);
  explicit ConnectionInfo(const Packet::ClientConnectInfo& info);

  std::string Host;
  int Port;
  std::string AccessToken;
};

}  // namespace Tavi
