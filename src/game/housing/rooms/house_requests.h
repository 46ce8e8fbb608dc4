#pragma once
#include <memory>

#include "game/housing/furniture/furniture_object_storage.h"
#include "rules/house/house_model.h"

namespace Packet {
struct HouseInfoServer;
}

namespace Game::PacketHandlerWorld {

namespace House {

using Furnitures = FurnitureObjectStorage::Furnitures;

Engine::Observable<std::shared_ptr<const Packet::HouseInfoServer>> HouseInfoClient();
Engine::Observable<bool> HouseCellBuyClient(int costType, const HouseModel::Cells& cells, const Furnitures& takenBack);
Engine::Observable<bool> HouseCellSettingClient(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                                const Furnitures& takenBack);
// Emits one model for each piece that was bought.
Engine::Observable<Furnitures> HouseFurnitureBuyClient(const std::vector<DesignPtr<FurnitureShopDesign>>& goods);

// Handles the server's pushes about the house.
void RegisterNotify();

}  // namespace House

Engine::Observable<bool> HouseInteriorSettingClient(const FurnitureObjectStorage::Changes& changes);

}  // namespace Game::PacketHandlerWorld
