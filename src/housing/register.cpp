/*
 * Makes the housing part known to the rest of the game: its component classes, the furniture
 * action, the notification handlers, and the two kinds of worlds for houses and buildings.
 * `RegisterHousing` does this in one pass. The two helpers above it aren't called here but handed
 * over as functions, so they can answer later for the world index or furniture serial at hand.
 */
#include "flow/register.h"

#include "character/character_action.h"
#include "data/model/land_storage_model.h"
#include "flow/world/world_kinds.h"
#include "housing/building_object.h"
#include "housing/character_action_object_land.h"
#include "housing/furniture/character_action_furniture_interaction.h"
#include "housing/furniture/character_action_object_furniture.h"
#include "housing/furniture/furniture_drag_object.h"
#include "housing/furniture/furniture_editing_manager.h"
#include "housing/furniture/furniture_object.h"
#include "housing/land_object.h"
#include "housing/land_requests.h"
#include "housing/rooms/building_requests.h"
#include "housing/rooms/house_requests.h"
#include "housing/rooms/housing_tile.h"
#include "housing/rooms/world_object_building.h"
#include "housing/rooms/world_object_house.h"
#include "housing/screens/ui_building_main.h"
#include "housing/screens/ui_building_shop.h"
#include "housing/screens/ui_house_expansion.h"
#include "housing/screens/ui_house_furniture_buy_confirm.h"
#include "housing/screens/ui_house_furniture_edit.h"
#include "housing/screens/ui_house_main.h"
#include "housing/screens/ui_land_information.h"
#include "housing/screens/ui_land_owned.h"

namespace Game {

// The result has the form of the scene names given to `WorldKinds::Add` below. If
// `ParseWorldIndex` yields 19 as the first part, the land's own surroundings are named; with 18 or
// 20, it is the common `Building_Env`.
static std::string SurroundingsOfBuilding(int worldIndex) {
  constexpr int quillborne = 19;  // a land with a building of its own
  bool isOwn = LandModel::ParseWorldIndex(worldIndex).first == quillborne;
  return isOwn ? "BuildingQuillborne/BuildingQuillborne_Env" : "Building/Building_Env";
}

// Looks the piece up on each call, because the durations belong to a piece's design rather than to
// the action. Without a storage, or with a serial that it doesn't know, the result is a default
// `Durations` instead of a failure.
static CharacterAction::Durations DurationsOfFurniture(std::int64_t serial) {
  auto* storage = FurnitureEditingManager::Instance().furnitureObjectStorage();
  auto* piece = storage ? storage->TryGetFurniture(serial) : nullptr;
  if (!piece) return {};
  return {piece->Design().GetStartAnimationDuration(), piece->Design().GetEndAnimationDuration()};
}

void RegisterHousing() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<CharacterActionObjectFurniture, FurnitureActionTween, FurnitureAttachObject>();
  ComponentClasses::Register<FurnitureDragObject, FurnitureEditingManager, FurnitureObject, HouseExitButton,
                             HousingTile, LandObject, UIHouseMain, WorldObjectHouse>();
  ComponentClasses::Register<FurnitureInventoryElementUI, FurnitureShopElementUI, FurnitureShoppingBasketElementUI,
                             PanelFurnitureCategory, PanelFurnitureEditingMenu, PanelHouseExpansionInfo,
                             PanelHouseExpansionMap, PanelHouseExpansionMapElement, PanelHouseTileManagementInfo,
                             UIHouseExpansion, UIHouseFurnitureBuyConfirm, ScrollViewFurnitureInventory,
                             ScrollViewFurnitureShop, ScrollViewFurnitureShoppingBasket, UIHouseFurnitureEdit>();
  CharacterAction::Register<CharacterActionFurnitureInteraction>(Packet::CharacterActionType::InteractionFurniture,
                                                                 DurationsOfFurniture);
  ComponentClasses::Register<
      BuildingBillboardObject, BuildingFloorInformationPanel, BuildingFloorInformationPanelElementUI, BuildingObject,
      BuildingShopListElementUI, CharacterActionObjectLand, DefaultLandInformationPanel, GateBuildingObject,
      LandGradeSelector, LandIconPanel, OwnedLandListElementUI, PanelBuildingBuyConfirm, ScrollViewBuildingShopList,
      ScrollViewOwnedLandList, UIBuildingMain, UIBuildingShop, UIFloorSettingPopup, UILandInformationPopup,
      UILandNftManagementPopup, UILandOwnedListPopup, UILandSpecificInformationPopup, WorldObjectBuilding>();
  PacketHandlerWorld::House::RegisterNotify();
  PacketHandlerWorld::Building::RegisterNotify();
  PacketHandlerWorld::Land::RegisterNotify();
  using enum Packet::ServerTypeEnum;
  // A house has the same two scenes whatever its index, so it needs no function for the
  // surroundings.
  WorldKinds::Add(HouseServer, {}, {.scenes = {"House/House", "House/House_Env"}});
  // The surroundings listed here are the common ones; `SurroundingsOfBuilding` names those of a
  // given world. `BuildingInfoClient` is passed without being called, so registering sends
  // nothing.
  WorldKinds::Add(BuildingServer, {},
                  {.scenes = {"Building/Building", "Building/Building_Env"},
                   .surroundings = SurroundingsOfBuilding,
                   .requests = {PacketHandlerWorld::Building::BuildingInfoClient}});
}

}  // namespace Game
