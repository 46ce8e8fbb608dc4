#pragma once
#include "engine/one_at_a_time.h"
#include "game/shop/button_buy.h"
#include "ui/ui.h"

namespace Game {

class ShoppingBasketCostume;

// The basket from near: what lies in it can be thrown out, and the rest paid.
class UIZundTowerCostumeBuyConfirm : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonBuy)
  // Each time it is opened.
  void Set();
  void OnStart() override;

 private:
  void BuyCostumes(ShoppingBasketCostume& basket);
  Engine::Child<ButtonBuy> buttonBuy;
  Engine::SubscriptionSet disposables;
  Engine::OneAtATime buying;
};

}  // namespace Game
