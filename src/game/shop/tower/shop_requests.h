#pragma once
#include "engine/observable.h"
#include "rules/design/shop_design.h"

namespace Game {

class ShoppingBasketBeautyShop;
class ShoppingBasketCostume;

// The player pays the price at the time of the request, even if the basket changes before the answer.
namespace PacketHandlerWorld {

// Buys everything in the basket. The player goes on wearing what they were trying on.
Engine::Observable<Engine::Unit> CostumeShoppingBasketBuyClient(ShoppingBasketCostume& basket);
Engine::Observable<Engine::Unit> BeautyShopBuyClient(ShoppingBasketBeautyShop& basket);
Engine::Observable<Engine::Unit> VehicleShopBuyClient(const DesignPtr<VehicleShopGoodsDesign>& design);

}  // namespace PacketHandlerWorld

}  // namespace Game
