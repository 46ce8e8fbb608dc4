#pragma once
#include "engine/reactive_property.h"
#include "game/shop/tower/shopping_basket_beauty_shop.h"
#include "game/shop/tower/shopping_basket_costume.h"
#include "game/world/walked_world.h"

namespace Game {

// The hall of the shop tower, with what the player has picked there.
class WorldObjectZundTower : public WalkedWorld {
 public:
  FIELDS(WalkedWorld)

  // Null in any other world.
  static WorldObjectZundTower* Current();

  Engine::Observable<Engine::Unit> InitPre() override;

  static bool IsShopEntered(int shopId) { return shopId != 0; }
  // Emits each time the player enters an area, and at once if they are in one.
  Engine::Observable<Engine::Unit> ObserveShopOut() const;

  Engine::ReactiveProperty<int> ChangedEnteredShopId;  // 0 between the areas
  ShoppingBasketCostume CostumeShoppingBasket;
  Game::ShoppingBasketBeautyShop ShoppingBasketBeautyShop;
};

}  // namespace Game
