#pragma once
#include <memory>

#include "net/packet.h"
#include "net/schema/connect_info.h"
#include "server/accounts.h"

namespace Server {

class LocalServer;

// Tells a client where to connect to, with the token that lets this player in there.
flatbuffers::Offset<Packet::ClientConnectInfo> OpenDoor(LocalServer& server, Tavi::PacketBuilder& builder,
                                                        const std::shared_ptr<Account>& account, Way way);

}  // namespace Server
