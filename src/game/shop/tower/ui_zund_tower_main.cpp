/*
 * Ties the basket button to the tower: it is shown while the player is in an area, displays the
 * total and opens the confirmation. Leaving an area empties the basket, and the `Changed` that
 * follows updates the price. Without a current tower, nothing is subscribed.
 */
#include "game/shop/tower/ui_zund_tower_main.h"

#include "game/shop/tower/ui_zund_tower_costume_buy_confirm.h"
#include "game/shop/tower/world_object_zund_tower.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager, Tavi::UIUserType;

void UIZundTowerMain::OnStart() {
  UIUser::OnStart();
  auto* tower = WorldObjectZundTower::Current();
  if (!tower) return;
  auto& basket = tower->CostumeShoppingBasket;
  tower->ChangedEnteredShopId
      .Subscribe([this](int shop) { buttonBasket->Object().SetActive(WorldObjectZundTower::IsShopEntered(shop)); })
      .AddTo(this);
  tower->ObserveShopOut().Subscribe([&basket] { basket.Clear(); }).AddTo(this);
  buttonBasket->SetWithoutPrice().Subscribe([this] { OpenBasket(); }).AddTo(this);
  basket.Changed.Observe()
      .Subscribe([&basket, this] { buttonBasket->SetPanelPrices(basket.CalcTotalPrice()); })
      .AddTo(this);
}

void UIZundTowerMain::OpenBasket() {
  auto* tower = WorldObjectZundTower::Current();
  if (!tower) return;
  // Clothes that the player owns don't count, so a basket with nothing else gets the notice too.
  if (tower->CostumeShoppingBasket.IsBasketEmpty())
    return Tavi::ComponentEx::ShowPopupNotice(*this, "", GetString("ui_zundtower_message_empty_basket"));
  UIManager::Instance().Push(UIUserType::ZundTowerCostumeBuyConfirm, true).Get<UIZundTowerCostumeBuyConfirm>()->Set();
}

}  // namespace Game
