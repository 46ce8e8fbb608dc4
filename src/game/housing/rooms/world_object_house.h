/*
 * Declares the kind of room that is a house: RoomWorld does the shared work, and this class
 * supplies the house's packets and the test for ownership.
 */
#pragma once
#include "game/housing/rooms/room_world.h"

namespace Packet {
struct HouseChangeWarpRequestServerNotify;
}

namespace Game {

// The player's own house.
class WorldObjectHouse : public RoomWorld {
 public:
  FIELDS(RoomWorld)

  Engine::Observable<Engine::Unit> InitPre() override;
  bool IsOwned() const override;

  // By the time this emits, the player is already back at the start point.
  Engine::Observable<Engine::Unit> SendCellSetting() override;
  Engine::Observable<bool> SendInteriorSetting(const FurnitureObjectStorage::Changes& changes) override;
  Engine::Observable<Furnitures> SendFurnitureBuy(const std::vector<DesignPtr<FurnitureShopDesign>>& goods) override;
  void HouseChangeWarpRequestServerNotify(const Packet::HouseChangeWarpRequestServerNotify& packet);

 private:
  // Sends only. RoomWorld consumes the price and updates the furniture once the answer is yes.
  Engine::Observable<bool> RequestCellBuy(int costType, const HouseModel::Cells& cells,
                                          const Furnitures& takenBack) override;
  Engine::Observable<bool> RequestCellSetting(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                              const Furnitures& takenBack) override;
};

}  // namespace Game
