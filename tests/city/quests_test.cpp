// The quests for newcomers, from the first to the last.
#include <gtest/gtest.h>

#include "engine/scene.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/shop/tower/shop_objects.h"
#include "game/world/world_manager.h"
#include "server/accounts.h"
#include "server/purse.h"
#include "support/game.h"
#include "support/other_tables.h"
#include "ui/ui_ids.h"

using namespace Game;
using Packet::ServerTypeEnum;
using Server::Purse;
using Tavi::UIUserType;

namespace {

// The device outlives each game played on it, so the account, the purse and the quests of one game
// carry over to the next. The constructor plays the first game, and the test plays two more.
class FirstQuests : public testing::Test {
 protected:
  // Starts with a newcomer who has only 500 gold left.
  FirstQuests() {
    PlayedGame game(device);
    game.EnterCity();
    game.server.Do([&] {
      auto& purse = game.server.Users().Find(1001)->Of<Purse>();
      // Pays whatever is above 500: a purse of 2000 pays 1500. The purse must hold at least 500,
      // or the sum to pay would be negative.
      purse.Pay(std::vector<ItemWithCountDesign>{{Purse::MainType::Gold, 0, purse.Count(Purse::Gold) - 500}});
    });
  }

  static int Count(int item) { return ModelManager::Instance().Items().GetCount(item); }
  // A failed ASSERT here leaves only this helper, and the test goes on. The loading screen must be
  // gone as well, as the new screen can be there beneath it.
  static void Go(PlayedGame& game, ServerTypeEnum world, int index, UIUserType arrives) {
    WorldManager::Instance().ChangeWorld(world, index);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(arrives) && !game.Sees("UILoading"); }));
    game.Pass(1);
  }

  static void BuyLooks(PlayedGame& game, int hair, int color) {
    game.See("Player").SetPosition(game.See("Waypoint_beauty").Position());
    game.Pass(3);
    game.Tap("icon");
    ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonYes"); }));
    game.Tap("buttonYes");
    game.Pass(1);
    auto shop = game.On("UIZundTowerBeautyShop");
    shop.Tap(std::to_string(hair));
    shop.Tap(std::to_string(color));
    game.Pass(0.2);
    shop.Tap("buttonBuy");
    game.Pass(0.5);
    game.On("UIBuyConfirm").Tap("buttonBuy");
  }
  static void BuyClothes(PlayedGame& game, int area, int piece) {
    // Areas count from 1 and the list from 0, so area 1 is the first kiosk found.
    auto* kiosk = Engine::Scenes::Current().FindAll<KioskObject>()[std::size_t(area - 1)];
    game.See("Player").SetPosition(kiosk->Object().Position() + kiosk->Object().Forward());
    game.Pass(1);
    kiosk->DoInteraction();
    game.Pass(1);
    game.On("UIZundTowerKiosk").Tap(std::to_string(piece));
    game.Pass(0.2);
    game.On("UIZundTowerKiosk").Tap("buttonBack");
    game.Pass(0.5);
    game.Tap("buttonBasket");
    game.Pass(0.5);
    game.On("UIZundTowerCostumeBuyConfirm").Tap("buttonBuy");
  }
  // Ends once no claim button is left, so each tap has to use up its button.
  static void Claim(PlayedGame& game) {
    game.Tap("quests");
    game.Pass(0.5);
    while (game.Sees("claim")) {
      game.Tap("claim");
      game.Pass(0.5);
    }
  }

  std::shared_ptr<Device> device = std::make_shared<Device>();
};

}  // namespace

TEST_F(FirstQuests, EachPaysForTheNextAndTheLastRewardsAll) {
  // Each errand is bought with what the one before it left or paid, so the order matters. The text
  // is the count of finished quests after claiming.
  struct Errand {
    void (*buy)(PlayedGame&, int, int);
    int first, second;
    const char* finished;
  } errands[] = {{BuyLooks, 2003, 23, "1/2"}, {BuyClothes, 1, 303026, "2/2"}};
  for (auto& errand : errands) {
    device->RestartServer();
    PlayedGame game(device);
    game.ReachTitle();
    game.Tap("buttonStart");
    ASSERT_TRUE(game.WaitForCity());
    Go(game, ServerTypeEnum::ZundTowerServer, -1, UIUserType::ZundTowerMain);
    // Taken before the purchase, so that a smaller count shows that the purchase went through.
    int before = Count(Purse::Gold);
    errand.buy(game, errand.first, errand.second);
    ASSERT_TRUE(game.WaitUntil([&] { return Count(Purse::Gold) < before; }, 5)) << errand.second;
    Go(game, ServerTypeEnum::WorldServer, 0, UIUserType::CityMain);
    Claim(game);
    EXPECT_EQ(game.Read("panelCompleteMission count done"), errand.finished);
    // Comparing with a std::string compares the characters. Two plain literals would compare their
    // addresses.
    if (errand.finished != std::string("2/2")) continue;

    int gems = Count(Purse::Gem);
    game.Tap("buttonReward");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }, 5));
    EXPECT_EQ(Count(Purse::Gem), gems + 40);
    EXPECT_FALSE(game.Sees("quests")) << "there is nothing left to do";
  }
}

TEST(OtherQuests, GiveTheItemThatTheyPromise) {
  constexpr int material = 601003;
  // Declared before the game, so that the folder of tables is still there when the game is
  // destroyed.
  OtherTables tables;
  PlayedGame game(std::make_shared<Device>(tables.folder));
  game.EnterCity();
  game.UseShop(TypeDesign::QuestMissionParam::BeautyShop);
  game.Tap("quests");
  game.Pass(0.5);
  EXPECT_FALSE(game.Sees("buttonReward")) << "no quest counts the others";
  game.Tap("claim");
  game.Pass(0.5);
  EXPECT_EQ(ModelManager::Instance().Items().GetCount(material), 5);
  // The server has to agree, as the count above is only the client's copy.
  game.server.Do([&] { EXPECT_EQ(game.server.Users().Find(1001)->Of<Purse>().Count(material), 5); });
}
