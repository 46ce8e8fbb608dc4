/*
 * Passes on the clicks of a buy button through a subject that drops its earlier listeners for each
 * new offer, and builds a confirmation popup on top of it. In `Ask`, a click in the popup starts
 * the purchase, and its completion closes both the popup and the shop beneath it.
 */
#include "game/shop/button_buy.h"

#include "core/sound_triggers.h"
#include "engine/scene_object.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable, Engine::Unit;
using Tavi::UIManager, Tavi::UIUserType;

void ButtonBuy::OnStart() {
  button->Clicked().Subscribe([this] { clicks.OnNext(Unit()); }).AddTo(this);
}

void ButtonBuy::SetPanelPrices(const Prices& values) {
  for (std::size_t i = 0; i < panelPrices.size(); ++i) {
    bool isShown = i < values.size() && values[i].Count > 0;
    if (isShown) panelPrices[i]->Set(values[i]);
    panelPrices[i]->Object().SetActive(isShown);
  }
}

Observable<Unit> ButtonBuy::SetWithoutPrice() {
  // Disposing first keeps a click from also running the purchase of an earlier offer.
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

void UIBuyConfirm::Ask(const std::string& desc, const ButtonBuy::Prices& values,
                       std::function<Observable<Unit>()> buy) {
  // Read before the push, since afterwards the top screen is the popup itself.
  auto shop = UIManager::Instance().TopUI().Value()->Id;
  auto& popup = *UIManager::Instance().Push(UIUserType::BuyConfirm).Get<UIBuyConfirm>();
  popup.answer = popup.Set(desc, values).Subscribe([&popup, shop, buy = std::move(buy)] {
    popup.buying.Start(buy(), [&popup, shop] {
      Tavi::SoundTrigger::PlayOf(popup.Object());
      for (auto screen : {popup.GetId(), shop}) UIManager::Instance().Close(screen);
    });
  });
}

}  // namespace Game
