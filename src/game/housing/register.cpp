/*
 * Makes the housing code known to the rest of the game: its component classes, the furniture
 * action of characters, the handlers for server pushes, and the world kinds for houses and
 * building floors. The two helpers are handed over as functions and not called here, because their
 * answers depend on a world index or on a piece of furniture that is known only later. Registering
 * therefore needs no room to be loaded.
 */
#include "game/register.h"

#include "game/character/character_action.h"
#include "game/data/model/land_storage_model.h"
#include "game/housing/building_object.h"
#include "game/housing/character_action_object_land.h"
#include "game/housing/furniture/character_action_furniture_interaction.h"
#include "game/housing/furniture/character_action_object_furniture.h"
#include "game/housing/furniture/furniture_drag_object.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"
#include "game/housing/land_object.h"
#include "game/housing/land_requests.h"
#include "game/housing/rooms/building_requests.h"
#include "game/housing/rooms/house_requests.h"
#include "game/housing/rooms/housing_tile.h"
#include "game/housing/rooms/one_sided.h"
#include "game/housing/rooms/world_object_building.h"
#include "game/housing/rooms/world_object_house.h"
#include "game/housing/screens/ui_building_main.h"
#include "game/housing/screens/ui_building_shop.h"
#include "game/housing/screens/ui_house_expansion.h"
#include "game/housing/screens/ui_house_furniture_buy_confirm.h"
#include "game/housing/screens/ui_house_furniture_edit.h"
#include "game/housing/screens/ui_house_main.h"
#include "game/housing/screens/ui_land_information.h"
#include "game/housing/screens/ui_land_owned.h"
#include "game/world/world_kinds.h"

namespace Game {

// The first part of the parsed world index is the land, so all floors on one land share their
// surroundings. The name for ordinary lands is also listed among the scenes of `BuildingServer`
// below, so the two must be renamed together.
static std::string SurroundingsOfBuilding(int worldIndex) {
  bool isOwn = LandModel::ParseWorldIndex(worldIndex).first == LandModel::Quillborne;
  return isOwn ? "BuildingQuillborne/BuildingQuillborne_Env" : "Building/Building_Env";
}

// Looks the piece up by its serial number in the room that is being shown. Outside a room there is
// no storage, and a piece may be absent from it; both cases give default durations instead of a
// null access.
static CharacterAction::Durations DurationsOfFurniture(std::int64_t serial) {
  auto* storage = FurnitureEditingManager::Instance().furnitureObjectStorage();
  auto* piece = storage ? storage->TryGetFurniture(serial) : nullptr;
  if (!piece) return {};
  return {piece->Design().GetStartAnimationDuration(), piece->Design().GetEndAnimationDuration()};
}

void RegisterHousing() {
  using Engine::ComponentClasses;
  // A component class that is added to housing belongs in one of these lists, whether it is a
  // screen, a part of a screen or an object in the world.
  ComponentClasses::Register<CharacterActionObjectFurniture, FurnitureActionTween, FurnitureAttachObject>();
  ComponentClasses::Register<FurnitureDragObject, FurnitureEditingManager, FurnitureObject, HouseExitButton,
                             HousingTile, LandObject, OneSided, UIHouseMain, WorldObjectHouse>();
  ComponentClasses::Register<FurnitureInventoryElementUI, FurnitureShopElementUI, FurnitureShoppingBasketElementUI,
                             PanelFurnitureCategory, PanelFurnitureEditingMenu, PanelHouseExpansionInfo,
                             PanelHouseExpansionMap, PanelHouseExpansionMapElement, PanelHouseTileManagementInfo,
                             UIHouseExpansion, UIHouseFurnitureBuyConfirm, ScrollViewFurnitureInventory,
                             ScrollViewFurnitureShop, ScrollViewFurnitureShoppingBasket, UIHouseFurnitureEdit>();
  // Start and end times differ from one design to another, so the action gets a lookup by serial
  // number and not a fixed pair of durations.
  CharacterAction::Register<CharacterActionFurnitureInteraction>(Packet::CharacterActionType::InteractionFurniture,
                                                                 DurationsOfFurniture);
  ComponentClasses::Register<
      BuildingBillboardObject, BuildingFloorInformationPanel, BuildingFloorInformationPanelElementUI, BuildingObject,
      BuildingShopListElementUI, CharacterActionObjectLand, DefaultLandInformationPanel, GateBuildingObject,
      LandGradeSelector, LandIconPanel, OwnedLandListElementUI, PanelBuildingBuyConfirm, ScrollViewBuildingShopList,
      ScrollViewOwnedLandList, UIBuildingMain, UIBuildingShop, UIFloorSettingPopup, UILandInformationPopup,
      UILandNftManagementPopup, UILandOwnedListPopup, UILandSpecificInformationPopup, WorldObjectBuilding>();
  // Pushes about houses, floors and lands get their handlers here. The handlers look up the
  // current world when a push arrives, so they can be set before any world exists.
  PacketHandlerWorld::House::RegisterNotify();
  PacketHandlerWorld::Building::RegisterNotify();
  PacketHandlerWorld::Land::RegisterNotify();
  using enum Packet::ServerTypeEnum;
  WorldKinds::Add(HouseServer, {}, {.scenes = {"House/House", "House/House_Env"}});
  // The floor's data is requested as part of entering this kind of world, and `BuildingInfoClient`
  // stores the reply for the world to pick up. The house entry above lists no request.
  WorldKinds::Add(BuildingServer, {},
                  {.scenes = {"Building/Building", "Building/Building_Env"},
                   .surroundings = SurroundingsOfBuilding,
                   .requests = {PacketHandlerWorld::Building::BuildingInfoClient}});
}

}  // namespace Game
