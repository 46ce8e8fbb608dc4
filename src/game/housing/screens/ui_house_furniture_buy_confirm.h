#pragma once
#include "core/ui_events.h"
#include "engine/one_at_a_time.h"
#include "game/shop/button_buy.h"

namespace Game {

// Lists all pieces in the room that come from the shop, with a button that pays for them.
class UIHouseFurnitureBuyConfirm : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, m_buttonBuy)

  // Opens over the editor. Emits once everything is bought and the screen is closed.
  static Engine::Observable<Engine::Unit> Show();
  Engine::Observable<Engine::Unit> Set();
  void OnUIHide() override { m_disposables.Clear(); }

 private:
  void Buy();
  void ShowBasket();

  Engine::Child<ButtonBuy> m_buttonBuy;
  Engine::SubscriptionSet m_disposables;
  Engine::OneAtATime buying;
  Engine::Subject<Engine::Unit> bought;
};

}  // namespace Game
