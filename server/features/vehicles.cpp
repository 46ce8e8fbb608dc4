// What players ride.
#include <algorithm>

#include "net/schema/connection.h"
#include "server/features/features.h"
#include "server/features/presence.h"
#include "server/local_server.h"
#include "server/purse.h"

namespace Server {

static std::vector<int> VehiclesOf(Account& account) {
  constexpr int longboard = 2, jetPack = 4;
  auto& purse = account.Of<Purse>();
  // No shop sells them yet.
  for (int vehicle : {longboard, jetPack})
    if (!purse.SerialOf(vehicle)) purse.Give(vehicle);
  std::vector<int> vehicles;
  for (auto& thing : purse.Things(Purse::MainType::Vehicle)) vehicles.push_back(thing.id);
  return vehicles;
}

void AddVehicles(LocalServer& server) {
  server.OnUserInfo([](Account& account, Tavi::PacketBuilder& builder) -> LocalServer::InfoFields {
    auto list = builder.CreateVector(VehiclesOf(account));
    return [=](Packet::UserInfoServerBuilder& info) { info.add_VehicleList(list); };
  });
  server.Get<Presence>().SetCondition(Packet::CharacterActionType::Vehicle, [](Session& session, std::int64_t vehicle) {
    return session.Owner()->Of<Purse>().SerialOf(int(vehicle)) != 0;
  });
}

}  // namespace Server
