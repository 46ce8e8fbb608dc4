/*
 * Makes the components of crafting, the player's bag and the shop tower known to the engine, and
 * ties the tower's server type to its scenes. One function does all of it, without input and
 * without state of its own.
 */
#include "game/register.h"

#include "game/shop/bag/ui_character_inventory.h"
#include "game/shop/button_buy.h"
#include "game/shop/craft/citizen_bells.h"
#include "game/shop/craft/ui_crafting.h"
#include "game/shop/tower/mannequin.h"
#include "game/shop/tower/shop_lists.h"
#include "game/shop/tower/shop_objects.h"
#include "game/shop/tower/ui_zund_tower_beauty_shop.h"
#include "game/shop/tower/ui_zund_tower_costume_buy_confirm.h"
#include "game/shop/tower/ui_zund_tower_kiosk.h"
#include "game/shop/tower/ui_zund_tower_main.h"
#include "game/shop/tower/ui_zund_tower_vehicle_shop.h"
#include "game/shop/tower/world_object_zund_tower.h"
#include "game/world/world_kinds.h"

namespace Game {

void RegisterShops() {
  // Class names have to match their declarations, so CratfStationObject keeps its spelling here
  // too.
  Engine::ComponentClasses::Register<CitizenBells, ConsumeItem, CraftingRecipe, CraftingScrollView, CraftMenuDetail,
                                     CraftMenuRecipe, CraftMenuScrollView, CratfStationObject, PanelCraftProduct,
                                     UICrafting>();
  Engine::ComponentClasses::Register<ButtonBuy, PanelSortTypeChange, StoredItemDetail, StoredItemInventoryExpandPopup,
                                     StoredItemInventoryScrollView, StoredItemInventoryUI, UICharacterInventory,
                                     UIBuyConfirm>();
  // ScrollViewGoods is left out because its pure virtual Goods keeps it from being created; the
  // lists derived from it stand here instead. CostumeObjectElement is a Record inside a component,
  // so it isn't listed either.
  Engine::ComponentClasses::Register<
      BeautyShopCharacterAppearanceColorElementUI, BeautyShopCharacterAppearanceElementUI,
      CharacterActionSitBeautyShopObject, KioskObject, MannequinCostumeObjectContainer, MannequinObject,
      NeverCoversPlayer, PanelBeautyShopColorPrice, ScrollViewBeautyShopCharacterAppearance,
      ScrollViewBeautyShopCharacterAppearanceColor, ScrollViewBuyBasket, ScrollViewVehicleShop,
      ScrollViewZundTowerKiosk, ShoppingBasketElementUI, UIZundTowerBeautyShop, UIZundTowerCostumeBuyConfirm,
      UIZundTowerKiosk, UIZundTowerMain, UIZundTowerVehicleShop, VehicleShopElementUI, VehicleShopKioskObject,
      WorldObjectZundTower, ZundTowerCostumeShopObject, ZundTowerKioskElementUI>();
  // The scene names are plain strings that the compiler can't check, so a renamed scene has to be
  // changed here as well.
  WorldKinds::Add(Packet::ServerTypeEnum::ZundTowerServer, {},
                  {.scenes = {"ZundTower/ZundTower", "ZundTower/ZundTower_Env"}});
}

}  // namespace Game
