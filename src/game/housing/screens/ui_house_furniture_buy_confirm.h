#pragma once
#include "core/ui_events.h"
#include "engine/one_at_a_time.h"
#include "game/shop/button_buy.h"

namespace Game {

// All that stands in the room on approval, and the button that pays for it.
class UIHouseFurnitureBuyConfirm : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, m_buttonBuy)

  // Over the editor. One value once all of it is the player's own and the screen has gone.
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
