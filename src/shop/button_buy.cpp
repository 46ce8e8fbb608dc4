/*
 * Shows as many prices as the buy button has panels for, and passes the button's clicks on through
 * `clicks`, the stream that Set and SetWithoutPrice return.
 */
#include "shop/button_buy.h"

#include "engine/scene_object.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;

void ButtonBuy::OnStart() {
  button->Clicked().Subscribe([this] { clicks.OnNext(Unit()); }).AddTo(this);
}

void ButtonBuy::SetPanelPrices(const Prices& values) {
  for (std::size_t i = 0; i < panelPrices.size(); ++i) {
    // A panel without a price, or with a count of 0, is hidden; prices beyond the last panel are
    // left out.
    bool isShown = i < values.size() && values[i].Count > 0;
    if (isShown) panelPrices[i]->Set(values[i]);
    panelPrices[i]->Object().SetActive(isShown);
  }
}

Observable<Unit> ButtonBuy::SetWithoutPrice() {
  clicks.Dispose();
  return clicks.AsObservable();
}

Observable<Unit> ButtonBuy::Set(const Prices& values) {
  SetPanelPrices(values);
  return SetWithoutPrice();
}

Observable<Unit> UIBuyConfirm::Set(const std::string& desc, const ButtonBuy::Prices& values) {
  textDesc->SetText(desc);
  return buttonBuy->Set(values);
}

}  // namespace Game
