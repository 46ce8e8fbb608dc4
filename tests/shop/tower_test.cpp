// The shops of the tower: what is tried on, what lies in the basket, what it costs, and what is worn after paying.
#include <gtest/gtest.h>

#include "core/value_ex.h"
#include "data/model/contents_models.h"
#include "data/model/item_storage_model.h"
#include "data/model/model_manager.h"
#include "data/model/user_model.h"
#include "data/model/vehicle_storage_model.h"
#include "engine/canvas/button.h"
#include "flow/world/world_manager.h"
#include "shop/tower/world_object_zund_tower.h"
#include "support/game.h"

using namespace Game;
using Tavi::UIUserType;

namespace {

class Tower : public testing::Test {
 protected:
  Tower() {
    game.EnterCity();
    EnterTower();
  }

  void EnterTower() {
    WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::ZundTowerServer, -1);
    EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::ZundTowerMain); }));
    game.Pass(1);
  }
  // Uses whatever stands there.
  void Use(Engine::Vector3 beside) {
    game.See("Player").SetPosition(beside);
    game.Pass(3);  // until the camera has followed
    game.Tap("icon");
    game.Pass(0.5);
  }
  static int Gold() { return ModelManager::Instance().Items().GetCount(TypeDesign::ItemMainType::Gold); }
  static std::set<int> Worn() {
    std::set<int> worn;
    for (auto& costume : ModelManager::Instance().GetUserModel().ContentsStorageModel->Get()->CostumeEquipModel.Get())
      worn.insert(costume->Design->Id);
    return worn;
  }

  static constexpr Engine::Vector3 SportsMannequin{12, 0.2f, -3.8f}, BeautySeat{-4, 0, 8.8f}, VehicleStand{2.9f, 0, 8};
  PlayedGame game;
};

}  // namespace

TEST_F(Tower, AnOutfitIsTriedOnThinnedOutAndPaid) {
  constexpr int cap = 300001, shirt = 303026, shorts = 304018, ownShoes = 307016, newShoes = 307017;
  auto before = Worn();
  int gold = Gold();
  Use(SportsMannequin);
  EXPECT_EQ(game.On("buttonBasket").Read("text"), "1,520") << "the cap is owned";
  EXPECT_EQ(Worn(), before) << "only tried on";
  game.Tap("buttonBasket");
  game.Pass(0.5);
  game.On(std::to_string(newShoes)).Tap("buttonRemove");
  game.Pass(0.5);
  game.On("UIZundTowerCostumeBuyConfirm").Tap("buttonBuy");
  ASSERT_TRUE(game.WaitUntil([&] { return Worn().contains(shirt); }, 3));
  EXPECT_EQ(Worn(), (std::set{cap, shirt, shorts, ownShoes}));
  EXPECT_EQ(Gold(), gold - 720);
  EXPECT_TRUE(game.Shows(UIUserType::ZundTowerMain));
}

TEST_F(Tower, ANewHaircutInANewColourIsPaidAndKept) {
  constexpr int longHair = 2003, brown = 23;
  int gold = Gold();
  auto hair = [] {
    return ModelManager::Instance().GetUserModel().AppearanceEquipModel.Get(TypeDesign::AppearanceType::Hair);
  };
  Use(BeautySeat);
  game.Pass(1);
  game.Tap("buttonYes");
  game.Pass(1);
  auto shop = game.On("UIZundTowerBeautyShop");
  auto canBuy = [&] { return shop.See("buttonBuy").Get<Engine::Button>()->IsInteractable(); };
  EXPECT_FALSE(canBuy());
  shop.Tap(std::to_string(longHair));
  shop.Tap(std::to_string(brown));
  game.Pass(0.1);
  EXPECT_TRUE(canBuy());
  shop.Tap("buttonBack");
  game.Pass(0.5);
  game.Tap("buttonNo");
  game.Pass(0.5);
  shop.Tap("buttonBuy");
  game.Pass(0.5);
  game.On("UIBuyConfirm").Tap("buttonBuy");
  ASSERT_TRUE(game.WaitUntil([&] { return hair()->Design->Id == longHair; }, 3));
  EXPECT_EQ(Tavi::ValueEx::ColorToDecimal(hair()->Color), 7029798);
  EXPECT_EQ(Gold(), gold - 500);
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::ZundTowerMain); }, 1));
}

TEST_F(Tower, AVehicleIsBoughtOnce) {
  constexpr int longboard = 2;
  int gold = Gold();
  Use(VehicleStand);
  auto shop = game.On("UIZundTowerVehicleShop");
  shop.Tap(std::to_string(longboard));
  game.Pass(0.1);
  shop.Tap("buttonBuy");
  game.Pass(0.5);
  game.On("UIBuyConfirm").Tap("buttonBuy");
  ASSERT_TRUE(game.WaitUntil([] { return ModelManager::Instance().Vehicles().Contains(longboard); }, 3));
  EXPECT_EQ(Gold(), gold - 4500);
  game.Pass(0.5);
  game.Tap("icon");
  game.Pass(0.5);
  shop.Tap(std::to_string(longboard));
  game.Pass(0.1);
  EXPECT_FALSE(shop.See("buttonBuy").Get<Engine::Button>()->IsInteractable()) << "there is only one of each";
}
