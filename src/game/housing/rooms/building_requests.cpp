/*
 * Talks to the server about the building floor that the player is on. Purchases and room changes
 * are passed to the senders in `RoomRequests`, with the packet types for buildings filled in.
 * Replies and pushes can come before the floor is ready, so some are parked in the `WorldManager`
 * as delayed responses, stored by packet code. A change of owner updates both the floor and the
 * land's model.
 */
#include "game/housing/rooms/building_requests.h"

#include "game/data/model/land_storage_model.h"
#include "game/housing/land_requests.h"
#include "game/housing/rooms/room_requests.h"
#include "game/housing/rooms/world_object_building.h"
#include "game/world/world_manager.h"
#include "net/push_handlers.h"

namespace Game::PacketHandlerWorld {

using Engine::Observable;
using Engine::Unit;
using Tavi::Waiting;

// Null while the current world is not a building floor, so callers have to check it each time a
// reply or push arrives.
static WorldObjectBuilding* CurrentFloor() { return WorldManager::Instance().CurrentWorld<WorldObjectBuilding>(); }

Observable<Unit> Building::BuildingInfoClient() {
  return Tavi::PacketHandler::SendNoBlocking<Packet::BuildingInfoServer>(Tavi::ConnectionType::World,
                                                                         Packet::CreateBuildingInfoClient)
      .Map([](const auto& reply) {
        WorldManager::Instance().AddDelayedResponse(Tavi::PacketCodeOf<Packet::BuildingInfoServer>(), reply);
        return Unit();
      })
      .TapError(Tavi::LogError);
}

Observable<Unit> Building::BuildingFloorSettingClient(const std::string& alias, bool active) {
  auto build = [&](Tavi::PacketBuilder& builder) {
    return Packet::CreateBuildingFloorSettingClientDirect(builder, alias.c_str(), active);
  };
  // The index is captured when the request is made, not when the reply comes. The name and the
  // open state are therefore stored in the model for the floor that was asked about.
  return RoomRequests::Surely(RoomRequests::Send<Packet::BuildingFloorSettingServer>(build, Waiting::Blocking)
                                  .Tap([=, index = WorldManager::Instance().CurrentIndex()](bool accepted) {
                                    auto [land, floor] = LandModel::ParseWorldIndex(index);
                                    if (accepted) ModelManager::Instance().Lands.SetFloor(land, floor, alias, active);
                                    // After a refusal nothing is stored, but `changed` still
                                    // fires, so that listeners can read the old values again and
                                    // drop what the player had entered.
                                    if (auto* world = CurrentFloor())
                                      accepted ? world->Set(alias, active) : world->changed.OnNext();
                                  }))
      .AsUnit();
}

Observable<Building::Furnitures> Building::BuildingFurnitureBuyClient(
    const std::vector<DesignPtr<FurnitureShopDesign>>& goods) {
  return RoomRequests::SendFurnitureBuy<Packet::BuildingFurnitureBuyServer>(Packet::CreateBuildingFurnitureBuyClient,
                                                                            goods);
}

Observable<bool> Building::BuildingInteriorSettingClient(const FurnitureObjectStorage::Changes& changes) {
  return RoomRequests::SendInteriorSetting<Packet::BuildingInteriorSettingServer>(
      Packet::CreateBuildingInteriorSettingClient, changes);
}

Observable<bool> Building::BuildingCellBuyClient(int costType, const HouseModel::Cells& cells,
                                                 const Furnitures& takenBack) {
  // Waits in blocking mode, unlike the same purchase in a house.
  return RoomRequests::SendCellBuy<Packet::BuildingCellBuyServer>(Packet::CreateBuildingCellBuyClient, costType, cells,
                                                                  takenBack, Waiting::Blocking);
}

Observable<bool> Building::BuildingCellSettingClient(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                                     const Furnitures& takenBack) {
  return RoomRequests::SendCellSetting<Packet::BuildingCellSettingServer>(Packet::CreateBuildingCellSettingClient, on,
                                                                          off, takenBack);
}

// A change that arrives before the floor is built is kept until then. Pushes that arrive after the player has left the
// building are ignored.
void Building::RegisterNotify() {
  Tavi::OnPush<Packet::BuildingChangeWarpRequestServerNotify>([](const auto& packet) {
    auto* floor = CurrentFloor();
    // A floor without a `houseModel` isn't built yet and can't take the change, so the push is
    // parked below instead.
    if (floor && floor->houseModel()) return floor->BuildingChangeWarpRequestServerNotify(*packet);
    int code = Tavi::PacketCodeOf<Packet::BuildingChangeWarpRequestServerNotify>();
    auto& worlds = WorldManager::Instance();
    // Removing the earlier entry first leaves just the latest push under this code. If two arrive
    // before the floor is built, the second replaces the first.
    worlds.TryRemoveDelayedResponse(code);
    worlds.AddDelayedResponse(code, packet);
  });
  Tavi::OnPush<Packet::BuildingOwnedChangeServerNotify>([](const auto& packet) {
    // The land is worked out from the current world index further down, which is meaningful only
    // in a building. In any other world the index would be read as the wrong land.
    if (WorldManager::Instance().CurrentWorldType() != Packet::ServerTypeEnum::BuildingServer) return;
    // The floor may still be missing while its world loads; the model is updated even so. If the
    // floor exists, it hears the news while the model still has the old owner.
    if (auto* floor = CurrentFloor()) floor->OnBuildingOwnedChangeServerNotify(*packet);
    // Going through `Change` means that a player who loses the land while standing in it also gets
    // their furniture updated.
    Land::Change([&](auto& lands) {
      auto land = lands.Get(LandModel::ParseWorldIndex(WorldManager::Instance().CurrentIndex()).first);
      if (land) land->SetUserIndex(packet->OwnedUserIndex());
    });
  });
}

}  // namespace Game::PacketHandlerWorld
