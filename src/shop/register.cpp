#include "flow/register.h"

#include "flow/world/world_kinds.h"
#include "shop/bag/ui_character_inventory.h"
#include "shop/button_buy.h"
#include "shop/craft/ui_crafting.h"
#include "shop/ui_zund_tower_main.h"
#include "shop/world_object_zund_tower.h"

namespace Game {

void RegisterShops() {
  Engine::ComponentClasses::Register<ConsumeItem, CraftingRecipe, CraftingScrollView, CraftMenuDetail, CraftMenuRecipe,
                                     CraftMenuScrollView, CratfStationObject, PanelCraftProduct, UICrafting>();
  Engine::ComponentClasses::Register<ButtonBuy, PanelSortTypeChange, StoredItemDetail, StoredItemInventoryExpandPopup,
                                     StoredItemInventoryScrollView, StoredItemInventoryUI, UICharacterInventory,
                                     UIBuyConfirm, UIZundTowerMain, WorldObjectZundTower>();
  WorldKinds::Add(Packet::ServerTypeEnum::ZundTowerServer, {},
                  {.scenes = {"ZundTower/ZundTower", "ZundTower/ZundTower_Env"}});
}

}  // namespace Game
