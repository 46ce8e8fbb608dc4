// Houses and the floors of buildings: bare rooms that belong to nobody.
#include "net/schema/housing.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

void AddHomes(LocalServer& server) {
  auto& world = server.World();
  world.On<Packet::HouseInfoClient>([](Session& session, auto&) {
    session.Send([](auto& builder) { return Packet::CreateHouseInfoServer(builder); });
  });
  world.On<Packet::BuildingInfoClient>([](Session& session, auto&) {
    session.Send([](auto& builder) { return Packet::CreateBuildingInfoServer(builder); });
  });
}

}  // namespace Server
