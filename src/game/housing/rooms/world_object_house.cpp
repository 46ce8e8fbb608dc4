/*
 * Connects a room to the packets of a house. InitPre asks the server for the layout, builds the
 * room from the answer and only then adds the player; later pushes replace the layout. RoomWorld
 * works out prices and the furniture to take back, and calls the Request methods here to send the
 * result.
 */
#include "game/housing/rooms/world_object_house.h"

#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/rooms/house_requests.h"
#include "game/world/world_manager.h"
#include "net/schema/housing.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using namespace PacketHandlerWorld;

Observable<Unit> WorldObjectHouse::InitPre() {
  return WorldObject::InitPre()
      .Then(House::HouseInfoClient)
      .Then([this](const auto& info) { return Build(TypeDesign::HouseGroupType::House, RoomLayout::Read(*info)); })
      .Then([this] { return AddPlayer(CharacterObjectBase::None); });
}

// The world index of a house is its owner's user index.
bool WorldObjectHouse::IsOwned() const {
  return WorldManager::Instance().CurrentIndex() == ModelManager::Instance().GetUserModel().UserIdx;
}

// Doesn't move the player to the start point, but `Change` moves them aside if furniture now
// stands where they are.
void WorldObjectHouse::HouseChangeWarpRequestServerNotify(const Packet::HouseChangeWarpRequestServerNotify& packet) {
  Change(RoomLayout::Read(packet));
}

Observable<Unit> WorldObjectHouse::SendCellSetting() {
  // The base class only emits after the server has accepted, so a refusal leaves the player where
  // they are. SendCellBuy needs no such override, since it already calls BackToStart.
  return RoomWorld::SendCellSetting().Tap([this] { BackToStart(); });
}

Observable<bool> WorldObjectHouse::SendInteriorSetting(const FurnitureObjectStorage::Changes& changes) {
  return HouseInteriorSettingClient(changes);
}
Observable<RoomWorld::Furnitures> WorldObjectHouse::SendFurnitureBuy(
    const std::vector<DesignPtr<FurnitureShopDesign>>& goods) {
  return House::HouseFurnitureBuyClient(goods);
}
Observable<bool> WorldObjectHouse::RequestCellBuy(int costType, const HouseModel::Cells& cells,
                                                  const Furnitures& takenBack) {
  return House::HouseCellBuyClient(costType, cells, takenBack);
}
Observable<bool> WorldObjectHouse::RequestCellSetting(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                                      const Furnitures& takenBack) {
  return House::HouseCellSettingClient(on, off, takenBack);
}

}  // namespace Game
