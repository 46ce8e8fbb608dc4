// The popup in which players confirm what they buy, in all shops.
#include <gtest/gtest.h>

#include "game/shop/button_buy.h"
#include "support/game.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using namespace Game;
using ItemMainType = TypeDesign::ItemMainType;

TEST(BuyConfirm, ShowsEachPriceInItsPlaceAndTellsOnlyTheLastCaller) {
  PlayedGame game;
  game.EnterCity();
  int before = 0, now = 0;
  auto& confirm = *Tavi::UIManager::Instance().Push(Tavi::UIUserType::BuyConfirm, false).Get<UIBuyConfirm>();
  // A price of 0 hides its own place but doesn't move the next one up: 500 gold stands in place 1,
  // place 2 is empty, and the three of item 601001 stay in place 3.
  auto first = confirm.Set("Two chairs?", {{ItemMainType::Gold, 0, 500}, {ItemMainType::Gem, 0, 0}, {{}, 601001, 3}});
  first.Subscribe([&] { ++before; });
  game.Pass(0.5);
  auto popup = game.On("UIBuyConfirm");
  EXPECT_EQ(popup.Read("textDesc"), "Two chairs?");
  EXPECT_TRUE(popup.Sees("price 1"));
  EXPECT_FALSE(popup.Sees("price 2"));
  EXPECT_TRUE(popup.Sees("price 3"));
  popup.Tap("buttonBuy");

  // The popup is still open and is filled again. From here a tap may reach only the new
  // subscriber, so `before` stays at 1 from the first tap while `now` becomes 1.
  confirm.Set("One chair?", ItemWithCountDesign{ItemMainType::Gold, 0, 250}).Subscribe([&] { ++now; });
  game.Pass(0.1);
  EXPECT_FALSE(popup.Sees("price 3"));
  popup.Tap("buttonBuy");
  EXPECT_EQ(before, 1);
  EXPECT_EQ(now, 1);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::BuyConfirm)) << "it's the caller's to close";
  popup.Tap("buttonBack");
  game.Pass(0.5);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain));
}
