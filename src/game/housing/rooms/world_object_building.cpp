/*
 * Runs the world of one building floor. InitPre builds the room from packets kept since before the
 * scenes were loaded and then adds the player; later pushes replace the layout. `wasOwned` holds
 * the last known ownership: InitBuilding sets it and each ownership packet updates it. When it
 * flips, `changed` fires, and the player sees a notice and is sent to the city. A refused change
 * fires `changed` too and ends the same way. What the player edits goes out through the functions
 * in `Building`.
 */
#include "game/housing/rooms/world_object_building.h"

#include "engine/text_format.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/land_requests.h"
#include "game/housing/rooms/building_requests.h"
#include "game/housing/rooms/room_requests.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/world_manager.h"
#include "net/schema/housing.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using namespace PacketHandlerWorld;

static int LandId() { return LandModel::ParseWorldIndex(WorldManager::Instance().CurrentIndex()).first; }
static int OwnIndex() { return ModelManager::Instance().GetUserModel().UserIdx; }

// ---------- coming in ----------

Observable<Unit> WorldObjectBuilding::InitPre() {
  // The player is added last, so that the room already stands when they appear.
  return WorldObject::InitPre().Then([this] { return InitBuilding(); }).Then([this] {
    return AddPlayer(CharacterObjectBase::None);
  });
}

// The cast isn't checked. It relies on the packet code of `T` finding a response of that very
// type. The result may be null.
template <class T>
static std::shared_ptr<const T> TakeDelayed() {
  return std::static_pointer_cast<const T>(WorldManager::Instance().TryRemoveDelayedResponse(Tavi::PacketCodeOf<T>()));
}

// The server has described the floor before its scenes were loaded, and may have changed it since.
Observable<Unit> WorldObjectBuilding::InitBuilding() {
  auto info = TakeDelayed<Packet::BuildingInfoServer>();
  auto change = TakeDelayed<Packet::BuildingChangeWarpRequestServerNotify>();
  auto land = DesignManager::Building::FindLandDesign(LandId());
  // Without a description or a land design no room is built, but the chain goes on and the player
  // is still added. `houseModel()` stays null then.
  if (!info || !land) return Observable<Unit>::Return({});
  Set(Tavi::ToText(info->Alias()), info->Active());
  wasOwned = IsOwned();
  return Build(TypeDesign::HouseGroupType(land->Grade()), change ? RoomLayout::Read(*change) : RoomLayout::Read(*info));
}

void WorldObjectBuilding::OnStart() {
  // Without the skip, the first emission would already bring up the notice.
  changed.Observe().Skip(1).Subscribe([this] { OnMyOwnershipChanged(); }).AddTo(this);
}

void WorldObjectBuilding::InitPost() {
  constexpr double settling = 0.5;
  RoomWorld::InitPost();
  if (!IsOwned()) return;
  // Tied to this world, so the greeting is dropped if the player leaves before it is due.
  Engine::After(settling)
      .Subscribe([] {
        auto& name = ModelManager::Instance().GetUserModel().UserName;
        UIManagerExtension::ShowToast("", Engine::Format(GetString("ui_land_owner_in_message"), name));
      })
      .AddTo(this);
}

void WorldObjectBuilding::Set(const std::string& newAlias, bool isActive) {
  alias = newAlias;
  active = isActive;
}

// ---------- ownership ----------

bool WorldObjectBuilding::IsOwned() const {
  // An unknown land counts as not owned.
  auto land = ModelManager::Instance().Lands.Get(LandId());
  return land && land->UserIndex() == OwnIndex();
}

// Compares with `wasOwned`, since the list of lands may already name the new owner.
void WorldObjectBuilding::OnBuildingOwnedChangeServerNotify(const Packet::BuildingOwnedChangeServerNotify& packet) {
  bool isOwned = packet.OwnedUserIndex() == OwnIndex();
  // Stores the new state and compares it with the old one. If the player gets the floor, false
  // becomes true and `changed` fires; a second packet with the same owner finds true and does
  // nothing.
  if (std::exchange(wasOwned, isOwned) != isOwned) changed.OnNext();
}

// Takes the player to the city after a notice, whether they have got the floor or lost it.
void WorldObjectBuilding::OnMyOwnershipChanged() {
  // While a notice is open, further changes don't open another.
  if (std::exchange(isOwnerChangeMessageOpen, true)) return;
  // Belongs to the UI manager and not to this world, so the trip to the city still happens if the
  // world goes first. That is why `self` is checked.
  Land::ShowNews("ui_land_owner_change_message")
      .Subscribe([self = Engine::Ref(*this)] {
        if (self) self->isOwnerChangeMessageOpen = false;
        WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
      })
      .AddTo(Tavi::UIManager::Instance());
}

// ---------- changes ----------

void WorldObjectBuilding::BuildingChangeWarpRequestServerNotify(
    const Packet::BuildingChangeWarpRequestServerNotify& packet) {
  // The player is moved first. If the new furniture covers the start point, `Change` then moves
  // them aside.
  BackToStart();
  Change(RoomLayout::Read(packet));
}

Observable<bool> WorldObjectBuilding::SendInteriorSetting(const FurnitureObjectStorage::Changes& changes) {
  // Refusals are handled even if the caller has stopped listening, provided that this world still
  // exists.
  return RoomRequests::Surely(
      Building::BuildingInteriorSettingClient(changes).Tap([self = Engine::Ref(*this)](bool accepted) {
        if (self && !accepted) self->OnRefused();
      }));
}
Observable<RoomWorld::Furnitures> WorldObjectBuilding::SendFurnitureBuy(
    const std::vector<DesignPtr<FurnitureShopDesign>>& goods) {
  return Building::BuildingFurnitureBuyClient(goods);
}
// Unlike SendInteriorSetting, this and RequestCellSetting don't handle a refusal themselves,
// because `Once` calls OnRefused for them.
Observable<bool> WorldObjectBuilding::RequestCellBuy(int costType, const HouseModel::Cells& cells,
                                                     const Furnitures& takenBack) {
  return Building::BuildingCellBuyClient(costType, cells, takenBack);
}
Observable<bool> WorldObjectBuilding::RequestCellSetting(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                                         const Furnitures& takenBack) {
  return Building::BuildingCellSettingClient(on, off, takenBack);
}

}  // namespace Game
