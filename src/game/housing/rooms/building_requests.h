#pragma once
#include <string>

#include "game/housing/furniture/furniture_object_storage.h"
#include "rules/house/house_model.h"

namespace Game::PacketHandlerWorld::Building {

using Furnitures = FurnitureObjectStorage::Furnitures;

// Asks for the floor before its world is loaded. The answer is kept until that world takes it.
Engine::Observable<Engine::Unit> BuildingInfoClient();
// Names the floor, and opens or closes it to visitors.
Engine::Observable<Engine::Unit> BuildingFloorSettingClient(const std::string& alias, bool active);
// Emits one model for each piece that was bought.
Engine::Observable<Furnitures> BuildingFurnitureBuyClient(const std::vector<DesignPtr<FurnitureShopDesign>>& goods);
// Each of these emits false if the server refuses, as it does unless the player owns the land.
Engine::Observable<bool> BuildingInteriorSettingClient(const FurnitureObjectStorage::Changes& changes);
Engine::Observable<bool> BuildingCellBuyClient(int costType, const HouseModel::Cells& cells,
                                               const Furnitures& takenBack);
Engine::Observable<bool> BuildingCellSettingClient(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                                   const Furnitures& takenBack);

// Handles the server's pushes about the floor and its owner.
void RegisterNotify();

}  // namespace Game::PacketHandlerWorld::Building
