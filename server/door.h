#pragma once
#include <functional>
#include <map>
#include <memory>

#include "net/packet.h"
#include "net/schema/connect_info.h"
#include "server/accounts.h"

namespace Server {

class LocalServer;

// Tells a client where to connect to, with the token that lets this player in there.
flatbuffers::Offset<Packet::ClientConnectInfo> OpenDoor(LocalServer& server, Tavi::PacketBuilder& builder,
                                                        const std::shared_ptr<Account>& account, Way way);

// Decides which places players may enter on their own. Places without a condition are open to everybody.
class Doors {
 public:
  using MayEnter = std::function<bool(Account&, int index)>;

  explicit Doors(LocalServer&) {}
  void SetCondition(Packet::ServerTypeEnum type, MayEnter mayEnter) { conditions[type] = std::move(mayEnter); }
  bool AreOpen(Account& account, Place place) const {
    auto found = conditions.find(place.type);
    return found == conditions.end() || found->second(account, place.index);
  }

 private:
  std::map<Packet::ServerTypeEnum, MayEnter> conditions;
};

}  // namespace Server
