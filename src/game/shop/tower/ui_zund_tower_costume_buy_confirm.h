#pragma once
#include "engine/one_at_a_time.h"
#include "game/shop/button_buy.h"
#include "ui/ui.h"

namespace Game {

class ShoppingBasketCostume;

// Shows the clothes in the basket. The player can take some out, and pay for the rest.
class UIZundTowerCostumeBuyConfirm : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonBuy)
  // Called each time the screen opens.
  void Set();
  void OnStart() override;

 private:
  void BuyCostumes(ShoppingBasketCostume& basket);
  Engine::Child<ButtonBuy> buttonBuy;
  Engine::SubscriptionSet disposables;
  Engine::OneAtATime buying;
};

}  // namespace Game
