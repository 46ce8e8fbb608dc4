/*
 * Talks to the server about the player's house. The purchases and room changes differ from those
 * of a building floor just in their packet types and waiting mode, so the work is left to the
 * shared senders in `RoomRequests`. Pushes are handed to the house if it is the current world.
 */
#include "game/housing/rooms/house_requests.h"

#include "core/debugger.h"
#include "game/housing/rooms/room_requests.h"
#include "game/housing/rooms/world_object_house.h"
#include "game/world/world_manager.h"
#include "net/push_handlers.h"

namespace Game::PacketHandlerWorld {

using Engine::Observable;
using Tavi::Waiting;

// The reply goes straight to the caller and isn't parked for later, as it is for a building floor.
// An error is logged and then passed on, so the caller has to handle it too.
Observable<std::shared_ptr<const Packet::HouseInfoServer>> House::HouseInfoClient() {
  return Tavi::PacketHandler::SendNoBlocking<Packet::HouseInfoServer>(Tavi::ConnectionType::World,
                                                                      Packet::CreateHouseInfoClient)
      .TapError(Tavi::LogError);
}

Observable<bool> House::HouseCellBuyClient(int costType, const HouseModel::Cells& cells, const Furnitures& takenBack) {
  return RoomRequests::SendCellBuy<Packet::HouseCellBuyServer>(Packet::CreateHouseCellBuyClient, costType, cells,
                                                               takenBack, Waiting::NoBlocking);
}

Observable<bool> House::HouseCellSettingClient(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                               const Furnitures& takenBack) {
  return RoomRequests::SendCellSetting<Packet::HouseCellSettingServer>(Packet::CreateHouseCellSettingClient, on, off,
                                                                       takenBack);
}

Observable<House::Furnitures> House::HouseFurnitureBuyClient(const std::vector<DesignPtr<FurnitureShopDesign>>& goods) {
  return RoomRequests::SendFurnitureBuy<Packet::HouseFurnitureBuyServer>(Packet::CreateHouseFurnitureBuyClient, goods);
}

// Declared outside the `House` namespace, unlike the other requests here, so callers name it
// without `House::`.
Observable<bool> HouseInteriorSettingClient(const FurnitureObjectStorage::Changes& changes) {
  return RoomRequests::SendInteriorSetting<Packet::HouseInteriorSettingServer>(Packet::CreateHouseInteriorSettingClient,
                                                                               changes);
}

// Ignores pushes that arrive after the player has left the house.
void House::RegisterNotify() {
  Tavi::OnPush<Packet::HouseChangeWarpRequestServerNotify>([](const auto& packet) {
    // Looked up anew for each push, since a pointer kept from registration could outlive the
    // house.
    if (auto* house = WorldManager::Instance().CurrentWorld<WorldObjectHouse>())
      house->HouseChangeWarpRequestServerNotify(*packet);
  });
  // This push changes nothing in the game; it just leaves a line in the log.
  Tavi::OnPush<Packet::HouseChangeWarpServerNotify>(
      [](const auto&) { Tavi::Debugger::Log(Tavi::LogCategory::TCP, "HouseChangeWarpServerNotify"); });
}

}  // namespace Game::PacketHandlerWorld
