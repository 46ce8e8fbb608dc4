/*
 * Sells everything in the furniture basket at once and reports the result as an observable. Show
 * opens the screen, Set connects the button and the basket, and Buy sends the request, whose
 * success emits through bought and so closes the screen. The basket belongs to the editor's
 * storage, which must exist before the screen opens.
 */
#include "game/housing/screens/ui_house_furniture_buy_confirm.h"

#include "core/sound_triggers.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/housing/furniture/furniture_drag_object.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Tavi::UIManager;

static FurnitureEditingManager& Editor() { return FurnitureEditingManager::Instance(); }

static void Close() { UIManager::Instance().Close(Tavi::UIUserType::UIHouseFurnitureBuyConfirm); }

Observable<Unit> UIHouseFurnitureBuyConfirm::Show() {
  // Defer puts off opening the screen until somebody subscribes. Tap closes it as the value passes
  // through, so it is already closed when the subscriber hears of the purchase.
  return Observable<Unit>::Defer([] {
    auto& screen = UIManager::Instance().Push(Tavi::UIUserType::UIHouseFurnitureBuyConfirm);
    return screen.Get<UIHouseFurnitureBuyConfirm>()->Set().Tap(Close);
  });
}

Observable<Unit> UIHouseFurnitureBuyConfirm::Set() {
  m_disposables.Clear();
  bought.Dispose();
  m_disposables.Own(m_buttonBuy->SetWithoutPrice().Subscribe([this] { Buy(); }));
  m_disposables.Own(
      Editor().furnitureObjectStorage()->changedFurnitureBasket.Observe().Subscribe([this] { ShowBasket(); }));
  // First ends the stream after one purchase.
  return bought.AsObservable().First();
}

// An empty basket closes the screen. After buying, the screen must stop following the basket, or it would close twice.
void UIHouseFurnitureBuyConfirm::Buy() {
  Editor().DragObject().Unselect();
  buying.Start(Editor().SendFurnitureBuy(), [this] {
    m_disposables.Clear();
    Tavi::SoundTrigger::PlayOf(Object());
    bought.OnNext({});
  });
}

void UIHouseFurnitureBuyConfirm::ShowBasket() {
  auto& storage = *Editor().furnitureObjectStorage();
  // Returns before the prices are worked out, as there is nothing left to sell.
  if (storage.IsFurnitureBuyBasketEmpty()) return Close();
  auto prices = storage.CalcTotalFurniturePrice();
  m_buttonBuy->SetPanelPrices(prices);
  m_buttonBuy->SetInteractable(ModelManager::Instance().Items().HasEnough(prices));
}

}  // namespace Game
