#include "game/data/model/costume_models.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "shop/customer.h"

using namespace Game;

// The first quest leads to this outfit, and the second one to the hairdresser.
TEST(Outfits, TheFirstOneThatPlayersBuyHidesNoHair) {
  constexpr int dungarees = 650, socks = 120;  // the shoes are owned
  PlayedGame game;
  game.EnterCity();
  EnterTower(game);
  Use(game, game.On("every day").See("mannequin"));
  auto& models = ModelManager::Instance();
  auto gold = [&] { return models.Items().GetCount(TypeDesign::ItemMainType::Gold); };
  int before = gold();
  game.Tap("buttonBasket");
  game.Pass(0.5);
  game.On("UIZundTowerCostumeBuyConfirm").Tap("buttonBuy");
  auto wears = [&](auto type) {
    return bool(models.GetUserModel().ContentsStorageModel->Get()->CostumeEquipModel.Get(type));
  };
  ASSERT_TRUE(game.WaitUntil([&] { return wears(TypeDesign::CostumeType::Onepiece); }, 3));
  EXPECT_FALSE(wears(TypeDesign::CostumeType::Head));
  EXPECT_EQ(gold(), before - dungarees - socks);
}
