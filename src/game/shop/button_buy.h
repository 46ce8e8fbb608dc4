#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/one_at_a_time.h"
#include "game/screens/item_panels.h"
#include "ui/ui.h"

namespace Game {

// The buy button of all shops, with a panel for each price.
class ButtonBuy : public Engine::Component {
 public:
  FIELDS(Engine::Component, button, panelPrices)
  using Prices = std::vector<ItemWithCountDesign>;

  // Hides the panels without a price, and those with a price of 0.
  void SetPanelPrices(const Prices& values);
  // Emits the clicks from now on. Earlier subscribers get no more of them.
  Engine::Observable<Engine::Unit> SetWithoutPrice();
  Engine::Observable<Engine::Unit> Set(const Prices& values);

  void SetInteractable(bool value) { button->SetInteractable(value); }
  void OnStart() override;

 private:
  Engine::Ref<Engine::Button> button;
  std::vector<Engine::Ref<PanelIconWithCount>> panelPrices;
  Engine::Subject<Engine::Unit> clicks;
};

// Asks the player whether to buy.
class UIBuyConfirm : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textDesc, buttonBuy)

  Engine::Observable<Engine::Unit> Set(const std::string& desc, const ButtonBuy::Prices& values);
  Engine::Observable<Engine::Unit> Set(const std::string& desc, const ItemWithCountDesign& value) {
    return Set(desc, ButtonBuy::Prices{value});
  }
  // Opens over a shop. If the player agrees, runs `buy` and closes both. If that fails, the player can try again.
  static void Ask(const std::string& desc, const ButtonBuy::Prices& values,
                  std::function<Engine::Observable<Engine::Unit>()> buy);

 private:
  Engine::Child<Engine::Text> textDesc;
  Engine::Child<ButtonBuy> buttonBuy;
  Engine::SerialSubscription answer;
  Engine::OneAtATime buying;
};

}  // namespace Game
