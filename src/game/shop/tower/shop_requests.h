#pragma once
#include "engine/observable.h"
#include "rules/design/shop_design.h"

namespace Game {

class ShoppingBasketBeautyShop;
class ShoppingBasketCostume;

// Each pays what it cost when the player asked for it, however long the answer takes.
namespace PacketHandlerWorld {

// Everything in the basket. What of it the player has on, they keep on.
Engine::Observable<Engine::Unit> CostumeShoppingBasketBuyClient(ShoppingBasketCostume& basket);
Engine::Observable<Engine::Unit> BeautyShopBuyClient(ShoppingBasketBeautyShop& basket);
Engine::Observable<Engine::Unit> VehicleShopBuyClient(const DesignPtr<VehicleShopGoodsDesign>& design);

}  // namespace PacketHandlerWorld

}  // namespace Game
