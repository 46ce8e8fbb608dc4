// Players' vehicles: they can only ride those that they own.
#include "net/schema/connection.h"
#include "server/features/features.h"
#include "server/features/presence.h"
#include "server/local_server.h"
#include "server/purse.h"

namespace Server {

// FlatBuffers can't build a vector while a table is open. So the list is finished here, and the
// returned function, which runs once the packet's table has been started, only adds its offset.
static LocalServer::InfoFields Tell(Account& account, Tavi::PacketBuilder& builder) {
  std::vector<int> vehicles;
  for (auto& vehicle : account.Of<Purse>().Things(Purse::MainType::Vehicle)) vehicles.push_back(vehicle.id);
  auto list = builder.CreateVector(vehicles);
  return [=](Packet::UserInfoServerBuilder& info) { info.add_VehicleList(list); };
}

void AddVehicles(LocalServer& server) {
  server.OnUserInfo(Tell);
  server.Get<Presence>().SetCondition(Packet::CharacterActionType::Vehicle, [](Session& session, std::int64_t id) {
    // A serial of 0 means that the player owns no such vehicle, and the action is refused.
    return session.Owner()->Of<Purse>().SerialOf(int(id)) != 0;
  });
}

}  // namespace Server
