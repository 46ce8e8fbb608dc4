#pragma once
#include <string>

#include "game/housing/furniture/furniture_object_storage.h"
#include "rules/house/house_model.h"

namespace Game::PacketHandlerWorld::Building {

using Furnitures = FurnitureObjectStorage::Furnitures;

// Kept until the floor's world asks for it.
Engine::Observable<Engine::Unit> BuildingInfoClient();
// What a floor is called, and whether it is open to everybody.
Engine::Observable<Engine::Unit> BuildingFloorSettingClient(const std::string& alias, bool active);
// One for each piece.
Engine::Observable<Furnitures> BuildingFurnitureBuyClient(const std::vector<DesignPtr<FurnitureShopDesign>>& goods);
// False for all but the land's owner.
Engine::Observable<bool> BuildingInteriorSettingClient(const FurnitureObjectStorage::Changes& changes);
Engine::Observable<bool> BuildingCellBuyClient(int costType, const HouseModel::Cells& cells,
                                               const Furnitures& takenBack);
Engine::Observable<bool> BuildingCellSettingClient(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                                   const Furnitures& takenBack);

// The server has changed the floor, or who owns it.
void RegisterNotify();

}  // namespace Game::PacketHandlerWorld::Building
