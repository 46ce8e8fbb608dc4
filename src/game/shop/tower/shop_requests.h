#pragma once
#include "engine/observable.h"
#include "rules/design/shop_design.h"

namespace Game {

class ShoppingBasketBeautyShop;
class ShoppingBasketCostume;

// All of them take the price from when the request was sent, whatever happens to the basket before the answer.
namespace PacketHandlerWorld {

// Buys everything in the basket. The player keeps on what they were trying on.
Engine::Observable<Engine::Unit> CostumeShoppingBasketBuyClient(ShoppingBasketCostume& basket);
Engine::Observable<Engine::Unit> BeautyShopBuyClient(ShoppingBasketBeautyShop& basket);
Engine::Observable<Engine::Unit> VehicleShopBuyClient(const DesignPtr<VehicleShopGoodsDesign>& design);

}  // namespace PacketHandlerWorld

}  // namespace Game
