#pragma once
#include <string>

#include "game/housing/rooms/room_world.h"

namespace Packet {
struct BuildingChangeWarpRequestServerNotify;
struct BuildingOwnedChangeServerNotify;
}  // namespace Packet

namespace Game {

// One floor of a building. The owner of the land owns all its floors, and everybody may visit those that are open.
class WorldObjectBuilding : public RoomWorld {
 public:
  FIELDS(RoomWorld)

  Engine::Observable<Engine::Unit> InitPre() override;
  void InitPost() override;
  void OnStart() override;

  bool IsOwned() const override;
  void Set(const std::string& newAlias, bool isActive);
  const std::string& Alias() const { return alias; }
  bool IsActive() const { return active; }
  // Fires when the player has got or lost the floor, or when the server has refused a change.
  Tavi::ChangedSubject changed;

  Engine::Observable<bool> SendInteriorSetting(const FurnitureObjectStorage::Changes& changes) override;
  Engine::Observable<Furnitures> SendFurnitureBuy(const std::vector<DesignPtr<FurnitureShopDesign>>& goods) override;
  void OnBuildingOwnedChangeServerNotify(const Packet::BuildingOwnedChangeServerNotify& packet);
  void BuildingChangeWarpRequestServerNotify(const Packet::BuildingChangeWarpRequestServerNotify& packet);

 private:
  Engine::Observable<Engine::Unit> InitBuilding();
  void OnMyOwnershipChanged();
  void OnRefused() override { changed.OnNext(); }
  Engine::Observable<bool> RequestCellBuy(int costType, const HouseModel::Cells& cells,
                                          const Furnitures& takenBack) override;
  Engine::Observable<bool> RequestCellSetting(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                              const Furnitures& takenBack) override;

  std::string alias;
  bool active = false, wasOwned = false, isOwnerChangeMessageOpen = false;
};

}  // namespace Game
