/*
 * Turns connection types into names, and a server's packet into an address and a token.
 */
#include "net/connection_info.h"

#include "net/schema/connect_info.h"

namespace Tavi {

const char* NameOf(ConnectionType type) { return type == ConnectionType::World ? "World" : "Chatting"; }

ConnectionInfo::ConnectionInfo(std::string host, int port, std::string accessToken)
    : Host(std::move(host)), Port(port), AccessToken(std::move(accessToken)) {}

// Strings may be absent from a packet; they become empty here instead of a null access.
ConnectionInfo::ConnectionInfo(const Packet::ClientConnectInfo& info)
    : Host(info.Ip() ? info.Ip()->str() : ""),
      Port(info.Port()),
      AccessToken(info.AccessToken() ? info.AccessToken()->str() : "") {}

}  // namespace Tavi
