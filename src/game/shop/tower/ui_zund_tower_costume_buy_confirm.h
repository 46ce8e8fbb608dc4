#pragma once
#include "core/ui_events.h"
#include "engine/one_at_a_time.h"
#include "game/shop/button_buy.h"
#include "ui/ui.h"

namespace Game {

class ShoppingBasketCostume;

// The basket from near: what lies in it can be thrown out, and the rest paid.
class UIZundTowerCostumeBuyConfirm : public Tavi::UIUser, public Tavi::IUIFocusHandler {
 public:
  FIELDS(UIUser, buttonBuy)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::ZundTowerCostumeBuyConfirm; }
  // Each time it is opened.
  void Set();
  void OnStart() override;
  // A notice may have covered it while it was paid.
  void OnUIFocus() override { LeaveIfEmpty(); }

 private:
  void LeaveIfEmpty();
  void BuyCostumes(ShoppingBasketCostume& basket);
  Engine::Child<ButtonBuy> buttonBuy;
  Engine::SubscriptionSet disposables;
  Engine::OneAtATime buying;
};

}  // namespace Game
