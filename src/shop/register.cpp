/*
 * Makes the classes of crafting, the bag and the shop tower known to the engine's
 * ComponentClasses, and the tower's world known to WorldKinds.
 */
#include "flow/register.h"

#include "flow/world/world_kinds.h"
#include "shop/bag/ui_character_inventory.h"
#include "shop/button_buy.h"
#include "shop/craft/citizen_bells.h"
#include "shop/craft/ui_crafting.h"
#include "shop/tower/mannequin.h"
#include "shop/tower/shop_lists.h"
#include "shop/tower/shop_objects.h"
#include "shop/tower/ui_zund_tower_beauty_shop.h"
#include "shop/tower/ui_zund_tower_costume_buy_confirm.h"
#include "shop/tower/ui_zund_tower_kiosk.h"
#include "shop/tower/ui_zund_tower_main.h"
#include "shop/tower/ui_zund_tower_vehicle_shop.h"
#include "shop/tower/world_object_zund_tower.h"

namespace Game {

void RegisterShops() {
  // The classes are template arguments, so a new one needs its header among the includes above,
  // and one that is renamed or removed stops the build here.
  Engine::ComponentClasses::Register<CitizenBells, ConsumeItem, CraftingRecipe, CraftingScrollView, CraftMenuDetail,
                                     CraftMenuRecipe, CraftMenuScrollView, CratfStationObject, PanelCraftProduct,
                                     UICrafting>();
  // The buy button and its confirm box stand here, beside the inventory, and not in the tower's
  // list below.
  Engine::ComponentClasses::Register<ButtonBuy, PanelSortTypeChange, StoredItemDetail, StoredItemInventoryExpandPopup,
                                     StoredItemInventoryScrollView, StoredItemInventoryUI, UICharacterInventory,
                                     UIBuyConfirm>();
  Engine::ComponentClasses::Register<
      BeautyShopCharacterAppearanceColorElementUI, BeautyShopCharacterAppearanceElementUI,
      CharacterActionSitBeautyShopObject, KioskObject, MannequinCostumeObjectContainer, MannequinObject,
      PanelBeautyShopColorPrice, ScrollViewBeautyShopCharacterAppearance, ScrollViewBeautyShopCharacterAppearanceColor,
      ScrollViewBuyBasket, ScrollViewVehicleShop, ScrollViewZundTowerKiosk, ShoppingBasketElementUI,
      UIZundTowerBeautyShop, UIZundTowerCostumeBuyConfirm, UIZundTowerKiosk, UIZundTowerMain, UIZundTowerVehicleShop,
      VehicleShopElementUI, VehicleShopKioskObject, WorldObjectZundTower, ZundTowerCostumeShopObject,
      ZundTowerKioskElementUI>();
  // Ties the tower's server type to the two scenes of its world. Only `scenes` is named, so the
  // other fields of that argument keep their defaults.
  WorldKinds::Add(Packet::ServerTypeEnum::ZundTowerServer, {},
                  {.scenes = {"ZundTower/ZundTower", "ZundTower/ZundTower_Env"}});
}

}  // namespace Game
