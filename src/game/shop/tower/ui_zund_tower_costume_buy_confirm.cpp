/*
 * Lets the player pay for the clothes in the tower's basket, and closes the screen when nothing is
 * left to pay. OnStart subscribes for the closing, while Set renews the subscriptions of the
 * button at each opening. The button's price and state follow the basket's `Changed`.
 */
#include "game/shop/tower/ui_zund_tower_costume_buy_confirm.h"

#include "core/sound_triggers.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/screens/ui_manager_extension.h"
#include "game/shop/tower/shop_requests.h"
#include "game/shop/tower/world_object_zund_tower.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;

void UIZundTowerCostumeBuyConfirm::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UsePortraitCamera(*this);
  if (auto* tower = WorldObjectZundTower::Current())
    tower->CostumeShoppingBasket.Changed.Observe()
        .Filter([tower] { return tower->CostumeShoppingBasket.IsBasketEmpty(); })
        .Subscribe([this] { UIManager::Instance().Close(GetId()); })
        .AddTo(this);
}

void UIZundTowerCostumeBuyConfirm::Set() {
  // Drops the subscriptions of the last opening. Otherwise they would add up, and one press would
  // call BuyCostumes several times.
  disposables.Clear();
  auto* tower = WorldObjectZundTower::Current();
  if (!tower) return;
  auto& basket = tower->CostumeShoppingBasket;
  disposables.Own(buttonBuy->SetWithoutPrice().Subscribe([&basket, this] { BuyCostumes(basket); }));
  disposables.Own(basket.Changed.Observe().Subscribe([&basket, this] {
    auto prices = basket.CalcTotalPrice();
    buttonBuy->SetPanelPrices(prices);
    buttonBuy->SetInteractable(ModelManager::Instance().Items().HasEnough(prices));
  }));
}

void UIZundTowerCostumeBuyConfirm::BuyCostumes(ShoppingBasketCostume& basket) {
  // A basket with only owned clothes counts as empty too, so no request goes out for it.
  if (basket.IsBasketEmpty()) return UIManager::Instance().Back();
  // Buying empties the basket, which closes the screen.
  buying.Start(PacketHandlerWorld::CostumeShoppingBasketBuyClient(basket),
               [this] { Tavi::SoundTrigger::PlayOf(Object()); });
}

}  // namespace Game
