// Making things: at a workbench, over time, for materials and money.
#include <gtest/gtest.h>

#include <set>

#include "data/model/citizen_model.h"
#include "data/model/crafting_storage_model.h"
#include "data/model/item_storage_model.h"
#include "data/model/model_manager.h"
#include "flow/world/world_manager.h"
#include "shop/craft/craft_requests.h"
#include "shop/craft/ui_crafting.h"
#include "support/game.h"

using namespace Game;

namespace {

constexpr int Wood = 601001, Cloth = 601003, Gold = 101, Socks = 306001;

class Crafts : public testing::Test {
 protected:
  Crafts() { game.EnterCity(); }

  static ModelManager& Models() { return ModelManager::Instance(); }
  static int Count(int item) { return Models().Items().GetCount(item); }
  void OpenStation(Engine::Vector3 beside = {7.9f, 0, -7.5f}) {
    game.See("Player").SetPosition(beside);
    game.Pass(3);  // until the camera has followed
    game.Tap("icon");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("recipe detail"); }, 2));
    game.Frames(5);
  }
  void Choose(const std::string& product) {
    auto* list = game.See("recipe list").Get<Tavi::RecycledScrollView>();
    for (auto& recipe : DesignManager::Craft::GetRecipeDesigns()) {
      auto element = list->Adapter()->Find(Tavi::ElementId(std::int64_t(recipe->Id)));
      if (!element || recipe->productDesign()->Name != product) continue;
      list->Click(element);
      break;
    }
    game.Frames(2);
    ASSERT_EQ(game.On("recipe detail").Read("m_productNameText"), product);
  }
  void Make() {
    game.Tap("m_productionExecuteBtn");
    ASSERT_TRUE(game.WaitUntil([] { return Models().Crafts().count() == 1; }, 2));
  }
  void Collect() {
    game.Tap("craft view 0");
    game.Frames(5);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("m_receiveBtn"); }, 400));
    game.Tap("m_receiveBtn");
    ASSERT_TRUE(game.WaitUntil([] { return Models().Crafts().count() == 0; }, 2));
    game.Tap("craft view 1");
    game.Frames(5);
  }

  PlayedGame game;
};

}  // namespace

TEST_F(Crafts, WoodIsGatheredAndSold) {
  OpenStation();
  Choose("Wood");
  game.Tap("m_productionCountAddBtn");
  Make();
  EXPECT_EQ(game.Read("craft count"), "1 / 1");
  Collect();
  EXPECT_EQ(Count(Wood), 8);
  EXPECT_EQ(Models().Citizen().Exp(), 10);
  int gold = Count(Gold);
  Choose("Gold");
  game.Tap("m_productionCountMaxBtn");
  EXPECT_EQ(game.Read("m_productionCountText"), "2") << "there is no more wood";
  Make();
  EXPECT_EQ(Count(Wood), 0);
  Collect();
  EXPECT_EQ(Count(Gold), gold + 30);
}

TEST_F(Crafts, WhatIsBegunCanBeHurriedOrStopped) {
  OpenStation();
  Choose("Cloth");
  int gold = Count(Gold);
  Make();
  EXPECT_EQ(Count(Gold), gold - 20);
  game.Tap("craft view 0");
  game.Frames(5);
  game.Tap("m_immediatelyCompleteBtn");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("m_receiveBtn"); }, 3));
  EXPECT_EQ(Count(Gold), gold - 25);
  Collect();
  EXPECT_EQ(Count(Cloth), 4);

  Choose("Cloth");
  Make();
  game.Tap("craft view 0");
  game.Frames(5);
  game.Tap("m_cancleBtn");
  game.Frames(5);
  game.Tap("buttonYes");
  EXPECT_TRUE(game.WaitUntil([] { return Models().Crafts().count() == 0; }, 2));
  EXPECT_EQ(Count(Gold), gold - 45) << "what was paid is gone";
  EXPECT_EQ(Count(Cloth), 4);
}

TEST_F(Crafts, AwayFromAStationOneOnlyLooks) {
  OpenStation();
  Choose("Wood");
  Make();
  game.Tap("buttonClose");
  game.Frames(5);
  game.Tap("menu");
  game.Frames(5);
  game.Tap("buttonCrafting");
  game.Frames(5);
  EXPECT_TRUE(game.Sees("away from a station"));
  EXPECT_FALSE(game.See("m_productionExecuteBtn").Get<Engine::Button>()->IsInteractable());
  game.Tap("craft view 0");
  game.Frames(5);
  EXPECT_TRUE(game.Sees("craft"));
  EXPECT_FALSE(game.Sees("m_cancleBtn"));
}

TEST_F(Crafts, TheTowerHasBetterWorkbenches) {
  WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::ZundTowerServer, 0);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::ZundTowerMain); }));
  OpenStation({12.4f, 0, 8.7f});
  EXPECT_EQ(game.Read("m_taxText"), "5% workshop fee");
  EXPECT_EQ(game.Read("m_commissionGold count"), "21") << "20 for cloth, and the fee";
  Choose("Gold leaf");
}

// From gold and festival tokens alone.
TEST_F(Crafts, EverythingCanBeMade) {
  auto& recipes = DesignManager::Craft::GetRecipeDesigns();
  std::set<int> had{601901};
  for (std::size_t before = 0; before != had.size();) {
    before = had.size();
    for (auto& recipe : recipes)
      if (std::ranges::all_of(recipe->consumeDatas, [&](auto& material) { return had.contains(material.ItemId); }))
        had.insert(recipe->productItemId);
  }
  for (auto& recipe : recipes) EXPECT_TRUE(had.contains(recipe->productItemId)) << recipe->Id;
  EXPECT_TRUE(had.contains(Socks));
}

TEST(CraftsOverTime, GoOnWhileNobodyPlays) {
  auto device = std::make_shared<Device>();
  {
    PlayedGame game(device);
    game.EnterCity();
    PacketHandlerWorld::Craft::Start(1, 7, 1).Subscribe();
    ASSERT_TRUE(game.WaitUntil([] { return ModelManager::Instance().Crafts().count() == 1; }, 2));
  }
  device->RestartServer();
  device->server->Pass(600);
  PlayedGame game(device);
  game.ReachTitle();
  game.Tap("buttonStart");
  ASSERT_TRUE(game.WaitForCity());
  EXPECT_EQ(ModelManager::Instance().Crafts().CompletedCount(), 1);
}
