// Making things: at a workbench, over time, for materials and money.
#include <gtest/gtest.h>

#include "engine/files.h"
#include "game/data/model/citizen_model.h"
#include "game/data/model/costume_models.h"
#include "game/data/model/crafting_storage_model.h"
#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/shop/craft/craft_requests.h"
#include "game/shop/craft/ui_crafting.h"
#include "game/shop/tower/shop_requests.h"
#include "net/schema/packet.h"
#include "net/schema/shop.h"
#include "server/room.h"
#include "shop/belongings.h"
#include "shop/customer.h"
#include "support/damaged_content.h"
#include "support/other_tables.h"
#include "support/packets.h"
#include "ui/ui_ids.h"
#include "ui/widgets/image_dynamic.h"

using namespace Game;

namespace {

constexpr int Wood = 601001, Cloth = 601003, Gold = 101;

class Crafts : public testing::Test {
 protected:
  Crafts() { game.EnterCity(); }
  // Only starts the game. A derived fixture must still enter the city itself: with ReturnToCity
  // for a player who has played before, with EnterCity for a new one.
  explicit Crafts(const std::shared_ptr<Device>& device) : game(device) {}

  static ModelManager& Models() { return ModelManager::Instance(); }
  static int Count(int item) { return Models().Items().GetCount(item); }
  // An ASSERT in this and the other helpers leaves only the helper, not the test. The test then
  // goes on with its next step, so the first failure reported is the one that counts.
  void OpenStation(const std::string& bench = "workbench") {
    Use(game, game.On(bench).See("way to the workbench"), 1.5f);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("recipe detail"); }, 2));
    game.Frames(5);
  }
  // Needs an open list of recipes. The list knows its elements by recipe id, so the product's name
  // is looked up in the recipes, and those that aren't in the list are passed over. If none fits,
  // nothing is clicked and the last check fails, unless that product was chosen already.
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
  // Waits for a count of exactly 1, so nothing else may be in the making when this is called.
  void Make() {
    game.Tap("m_productionExecuteBtn");
    ASSERT_TRUE(game.WaitUntil([] { return Models().Crafts().count() == 1; }, 2));
  }
  // View 0 shows what is being made. The long wait lets an unfinished product get ready. Going to
  // view 1 at the end brings back the recipes, so that Choose can follow directly.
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

struct RichCrafts : Crafts {
  // The device comes from a game that has already been played and closed, so this player returns
  // to the city with the given things.
  RichCrafts() : Crafts(DeviceOfOwner({{Gold, 50'000}, {Wood, 100}, {601002, 100}, {Cloth, 100}, {601004, 100}})) {
    game.ReturnToCity();
  }
};

// Three odd recipes: one makes an item that doesn't exist yet, one needs that item, and one needs no wood, though it
// lists wood as its material.
struct EarlyRecipes : DamagedContent, Crafts {
  static constexpr int Token = 601901, Makes = 97, Needs = 98;
  static constexpr const char* Table = "DesignData/craft_recipe_data.csv";
  // As a server tells of what is being made.
  static auto Told(int recipe) {
    return Received([=](auto& builder) {
      std::vector crafts{Packet::CraftInfo(1, recipe, 30, 20, 5, 1)};
      // FlatBuffers can't be nested: the vector must be complete before the builder of the table
      // that refers to it is created.
      auto list = builder.CreateVectorOfStructs(crafts);
      Packet::UserInfoServerBuilder info(builder);
      info.add_CraftList(list);
      return info.Finish();
    });
  }
  // Bases are constructed in the order in which they are declared. The content with the three
  // added rows is therefore in place before Crafts starts a game on its device. Row 99 names wood,
  // 601001, with a count of 0.
  EarlyRecipes()
      : DamagedContent(Table, Engine::ReadFile(std::string("content/remote/") + Table).value() +
                                  "97,0,1,999999,30,4,5,0,0,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0\n"
                                  "98,0,1,601901,30,4,5,999999,1,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0\n"
                                  "99,0,1,601901,30,4,5,601001,0,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0\n"),
        Crafts(device) {
    game.EnterCity();
  }
};

struct CraftsWithOtherTables : OtherTables, Crafts {
  // OtherTables has to be the first base, because its folder must exist when the device is made
  // from it.
  CraftsWithOtherTables() : Crafts(std::make_shared<Device>(folder)) { game.EnterCity(); }
};

}  // namespace

TEST_F(Crafts, WoodIsGatheredAndSold) {
  OpenStation();
  Choose("Wood");
  // Raises the count from 1 to 2. One round yields 4 wood, so two give the 8 that are checked
  // below.
  game.Tap("m_productionCountAddBtn");
  Make();
  EXPECT_EQ(game.Read("craft count"), "1 / 1");
  Collect();
  EXPECT_EQ(Count(Wood), 8);
  EXPECT_EQ(Models().Citizen().Exp(), 10);
  int gold = Count(Gold);
  Choose("Gold");
  // Gold takes 4 wood a round, so 8 wood allow 2 rounds. The wood is gone as soon as production
  // starts, while the 30 gold, 15 for each round, come only when they are collected.
  game.Tap("m_productionCountMaxBtn");
  EXPECT_EQ(game.Read("m_productionCountText"), "2") << "there is no more wood";
  Make();
  EXPECT_EQ(Count(Wood), 0);
  Collect();
  EXPECT_EQ(Count(Gold), gold + 30);
}

TEST_F(Crafts, ProductionCanBeHurriedOrCancelled) {
  OpenStation();
  Choose("Cloth");
  int gold = Count(Gold);
  Make();
  EXPECT_EQ(Count(Gold), gold - 20);
  game.Tap("craft view 0");
  game.Frames(5);
  // Hurrying costs 5 more, 25 in all, and only makes the product ready. It still has to be
  // collected.
  game.Tap("m_immediatelyCompleteBtn");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("m_receiveBtn"); }, 3));
  EXPECT_EQ(Count(Gold), gold - 25);
  Collect();
  EXPECT_EQ(Count(Cloth), 4);

  Choose("Cloth");
  // The second round costs another 20, which makes 45. Cancelling gives no money back and brings
  // no cloth, so the 4 from the first round remain.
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

// The wood is finished while the game asks whether to cancel it.
TEST_F(Crafts, AFinishedProductIsNeverThrownAway) {
  OpenStation();
  Choose("Wood");
  Make();
  game.Tap("craft view 0");
  game.Frames(5);
  game.Tap("m_cancleBtn");
  // The question stays open for longer than the wood takes. The yes that follows comes too late,
  // and Collect must still find the product and its 4 pieces.
  game.Pass(40);
  game.Tap("buttonYes");
  game.Pass(1);
  Collect();
  EXPECT_EQ(Count(Wood), 4);
}

TEST_F(RichCrafts, ACountThatIsTooHighForTheNextRecipeBecomesPossible) {
  OpenStation();
  Choose("Cloth");
  game.Tap("m_productionCountMaxBtn");
  EXPECT_EQ(game.Read("m_productionCountText"), "4");
  // The chosen count of 4 is too high for the chair. It has to drop to 1 by itself, or the button
  // would stay disabled until the player lowered it.
  Choose("Kitchen chair");
  EXPECT_EQ(game.Read("m_productionCountText"), "1");
  EXPECT_TRUE(game.See("m_productionExecuteBtn").Get<Engine::Button>()->IsInteractable());
}

TEST_F(Crafts, AwayFromAWorkbenchNothingCanBeMade) {
  OpenStation();
  Choose("Wood");
  Make();
  game.Tap("buttonClose");
  game.Frames(5);
  // The menu opens the same screen without a workbench. It lists what is being made, but offers
  // neither cancelling nor collecting, and the hint appears only once the product is ready.
  game.Tap("menu");
  game.Frames(5);
  game.Tap("buttonCrafting");
  game.Frames(5);
  EXPECT_TRUE(game.Sees("away from a station"));
  EXPECT_FALSE(game.See("m_productionExecuteBtn").Get<Engine::Button>()->IsInteractable());
  game.Tap("craft view 0");
  game.Frames(5);
  EXPECT_TRUE(game.On("craft list").Sees("row"));
  EXPECT_FALSE(game.Sees("m_cancleBtn"));
  EXPECT_FALSE(game.Sees("m_receiveHintText"));
  game.Pass(40);
  EXPECT_TRUE(game.Sees("m_receiveHintText")) << "the product is ready, but can't be collected here";
  EXPECT_FALSE(game.Sees("m_receiveBtn"));
}

TEST_F(Crafts, AnotherWorkbenchSaysWhereThingsWait) {
  OpenStation();
  Choose("Wood");
  Make();
  game.Tap("buttonClose");
  // The wood was started at the city's workbench and is still listed after the change of world,
  // but this bench can only tell where to fetch it.
  EnterTower(game);
  OpenStation("workbench 3");
  game.Tap("craft view 0");
  game.Frames(5);
  EXPECT_NE(game.Read("none").find("where you started it"), std::string::npos) << game.Read("none");
}

TEST_F(Crafts, TheTowerHasBetterWorkbenches) {
  EnterTower(game);
  OpenStation("workbench 3");
  EXPECT_EQ(game.Read("m_taxText"), "5% workshop fee");
  EXPECT_EQ(game.On("m_commissionGold").Read("text"), "21") << "20 for cloth, and the fee";
  // This is a check too: Choose fails if the recipe isn't in this workbench's list.
  Choose("Gold leaf");
}

TEST_F(EarlyRecipes, AreHiddenOrHarmless) {
  OpenStation();
  // The token is the product of recipe 99, the only one of the three added recipes that may be
  // listed.
  Choose(DesignManager::Item::GetItemDesign(Token)->Name);
  game.Tap("m_productionCountMaxBtn");
  // A material with a count of 0 must not limit production: 4 rounds are possible although a new
  // player has no wood.
  EXPECT_EQ(game.Read("m_productionCountText"), "4");
  game.Tap("craft view 4");
  game.Frames(5);
  game.Tap("craft view 1");
  game.Frames(5);
  auto* list = game.See("recipe list").Get<Tavi::RecycledScrollView>()->Adapter();
  for (int recipe : {Makes, Needs}) EXPECT_FALSE(list->Find(Tavi::ElementId(std::int64_t(recipe)))) << recipe;
  // What is being made is dropped if its product is unknown, as with 999999 in recipe 97. An
  // unknown material, as in recipe 98, does no harm, because production has already begun and the
  // product itself exists.
  EXPECT_FALSE(CraftingStorageModel(*Told(Makes)).Exist(1));
  EXPECT_TRUE(CraftingStorageModel(*Told(Needs)).Exist(1));
  // Sends the request directly, since the hidden recipe can't be chosen on the screen.
  PacketHandlerWorld::Craft::Start(1, Makes, 1).Subscribe([] {}, [](auto&&) {});
  EXPECT_NE(game.WaitForNotice().find("The game will restart"), std::string::npos) << "the server refuses it";
}

TEST_F(CraftsWithOtherTables, WhatIsNewCanBeUsedAtOnce) {
  OpenStation();
  auto* list = game.See("recipe list").Get<Tavi::RecycledScrollView>()->Adapter();
  for (int early : {103, 104, 105}) EXPECT_FALSE(list->Find(Tavi::ElementId(std::int64_t(early)))) << early;
  auto hasPicture = [&](const std::string& panel) {
    return game.On(panel).See("m_iconImage").Get<Tavi::ImageDynamic>()->OverrideSprite() != nullptr;
  };
  // The wait makes sure that the picture of `before` is really there. Without it, a panel that
  // wrongly kept the old picture could pass, because there would have been none to keep. The
  // product is then made and collected, to show that it is usable without a picture.
  auto follows = [&](const std::string& product, const std::string& before, const std::string& panel) {
    Choose(before);
    ASSERT_TRUE(game.WaitUntil([&] { return hasPicture(panel); }, 2)) << before;
    Choose(product);
    game.Pass(0.5);
    EXPECT_FALSE(hasPicture(panel)) << panel << " shows another item";
    Make();
    Collect();
  };
  auto furniture = OnPhone().furniture.size();
  follows("Rope", "Wood", "recipe detail");
  follows("White wallpaper", "Kitchen chair", "material 0");
  // Rope and wallpaper have both been made by now, and together they add one piece of furniture.
  EXPECT_EQ(OnPhone().furniture.size(), furniture + 1);
  EXPECT_EQ(OnPhone(), OnServer(game));
}

TEST(CraftsWithoutLevels, AreRefused) {
  OwnAssets tables;
  // The table keeps its header but has no rows, so no level allows any production. The screen must
  // cope with that and show 0 / 0, and the server must refuse a request that is sent past the
  // screen.
  tables.Write("DesignData/citizen_level_data.csv", "level,exp,unlock_craft_grade,simul_craft_count\n");
  PlayedGame game(std::make_shared<Device>(tables.folder));
  game.EnterCity();
  game.Tap("menu");
  game.Frames(5);
  game.Tap("buttonCrafting");
  game.Frames(5);
  EXPECT_EQ(game.Read("craft count"), "0 / 0");
  PacketHandlerWorld::Craft::Start(1, 1, 1).Subscribe([] {}, [](auto&&) {});
  EXPECT_NE(game.WaitForNotice().find("The game will restart"), std::string::npos);
}

TEST_F(RichCrafts, EachKindOfProductArrivesInItsStorage) {
  constexpr int station = 2, glass = 2, skateboard = 4, overalls = 14, chair = 18, gold = 10;
  auto& models = Models();
  auto make = [&](int recipe, int count = 1) {
    auto done = [&](const Engine::Observable<Engine::Unit>& request) {
      bool isDone = false;
      request.Subscribe([&] { isDone = true; });
      return game.WaitUntil([&] { return isDone; }, 2);
    };
    // The price for hurrying applies to one round, so it has to be multiplied by the count, as the
    // request names the whole sum.
    int hurry = DesignManager::Craft::GetRecipeDesign(recipe)->shortenPriceValue * count;
    using namespace PacketHandlerWorld::Craft;
    // The && keeps the order: each request is sent only after the one before it was answered, and
    // a failure stops the rest.
    ASSERT_TRUE(done(Start(station, recipe, count)) && done(ImmediatelyDone(station, hurry)) && done(Done(station)))
        << recipe;
  };
  // Five rounds of 8 glasses bring the experience for level 3, which the skateboard further down
  // needs.
  for (int i = 0; i < 5; ++i) make(glass, 8);
  EXPECT_GE(models.Citizen().level(), 3) << "or nobody makes a skateboard";
  auto clothes = models.Costumes().Get().size(), furniture = models.Furniture().Get().size();
  make(overalls);
  EXPECT_EQ(models.Costumes().Get().size(), clothes + 1);
  make(chair);
  EXPECT_EQ(models.Furniture().Get().size(), furniture + 1);
  make(skateboard);
  EXPECT_TRUE(models.Vehicles().Contains(1));
  EXPECT_FALSE(models.IsCraftable(station, *DesignManager::Craft::GetRecipeDesign(skateboard))) << "there is only one";
  int before = Count(Gold);
  make(gold, 2);
  EXPECT_EQ(Count(Gold), before) << "hurrying costs what it yields";
}

// Not every server sends serial numbers for furniture.
TEST_F(RichCrafts, FurnitureWithoutASerialNumberCanBePlacedAtOnce) {
  constexpr int station = 2, recipe = 18;
  auto& furniture = Models().Furniture();
  auto before = furniture.Get().size();
  std::int64_t serial = 0;
  game.server.Do([&] {
    auto& world = game.server.World();
    // Replaces the server's own answer: the product goes into the purse, but the reply doesn't say
    // what it was. The handler runs after this block has ended, so it may refer only to things
    // that live on, such as `serial`.
    world.On<Packet::CraftDoneClient>([&](Server::Session& session, auto&) {
      auto& purse = session.Owner()->Of<Server::Purse>();
      int product = DesignManager::Craft::GetRecipeDesign(recipe)->productItemId;
      purse.Give(product);
      serial = purse.SerialOf(product);
      session.Send([](auto& builder) { return Packet::CreateCraftDoneServer(builder); });
    });
    // The next request for the user's data stays unanswered. After the first collection the phone
    // can't learn of its new piece. After the second one the data arrives, and both pieces appear.
    world.orders.ignoreNext = int(Packet::PacketCode::UserInfoClient);
  });
  auto collect = [&] {
    // Puts the product into the phone's model only. The server never started it, but the handler
    // above doesn't look for it.
    Models().Crafts().Add(station, recipe, 1, 1);
    PacketHandlerWorld::Craft::Done(station).Subscribe();
    EXPECT_TRUE(game.WaitUntil([] { return Models().Crafts().count() == 0; }, 2));
    game.Pass(0.5);
  };
  collect();
  EXPECT_EQ(furniture.Get().size(), before);
  EXPECT_TRUE(game.CanTap("menu")) << "the server doesn't tell what was made, but the game goes on";
  collect();
  EXPECT_TRUE(furniture.Get(serial));
  EXPECT_EQ(furniture.Get().size(), before + 2) << "the first piece wasn't lost";
}

TEST_F(RichCrafts, AVehicleThatIsBeingMadeIsNotSold) {
  constexpr int station = 2, glass = 2, skateboardRecipe = 4, skateboard = 1, longboard = 2;
  // Tells whether the request succeeded within two seconds. An error is swallowed, so a refusal
  // simply gives false.
  auto ask = [&](const Engine::Observable<Engine::Unit>& request) {
    bool isDone = false;
    request.Subscribe([&] { isDone = true; }, [](auto&&) {});
    return game.WaitUntil([&] { return isDone; }, 2);
  };
  using namespace PacketHandlerWorld;
  int hurry = DesignManager::Craft::GetRecipeDesign(glass)->shortenPriceValue * 8;
  for (int i = 0; i < 5; ++i)
    ASSERT_TRUE(ask(Craft::Start(station, glass, 8)) && ask(Craft::ImmediatelyDone(station, hurry)) &&
                ask(Craft::Done(station)));
  ASSERT_TRUE(ask(Craft::Start(station, skateboardRecipe, 1)));
  // Buying the longboard works, which shows that the shop is open to this player. The skateboard
  // is then refused because one is in the making, though it hasn't been collected yet.
  EXPECT_TRUE(ask(VehicleShopBuyClient(DesignManager::GetVehicleShopGoods(longboard))));
  EXPECT_FALSE(ask(VehicleShopBuyClient(DesignManager::GetVehicleShopGoods(skateboard))));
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
  // The first game has ended with its scope, and the restarted server lets the time pass without
  // any phone. The next game must find the product completed.
  device->server->Pass(600);
  PlayedGame game(device);
  game.ReturnToCity();
  EXPECT_EQ(ModelManager::Instance().Crafts().CompletedCount(), 1);
}

TEST(CraftsOverTime, MakeRoomWhileTheTablesLackTheirItem) {
  constexpr int rope = 101, wood = 7;
  auto start = [](PlayedGame& game, int recipe) {
    PacketHandlerWorld::Craft::Start(1, recipe, 1).Subscribe([] {}, [](auto&&) {});
    return game.WaitUntil([] { return ModelManager::Instance().Crafts().count() == 1; }, 2);
  };
  OtherTables tables;
  auto device = std::make_shared<Device>(tables.folder);
  {
    PlayedGame game(device);
    game.EnterCity();
    ASSERT_TRUE(start(game, rope));
  }
  // Gives the rope's item another id, so that the stored product is unknown. The line break and
  // the comma make sure that only an id at the start of a row matches.
  tables.ChangeTable("item_data", "\n601008,", "\n601009,");
  device->RestartServer();
  {
    PlayedGame game(device);
    game.ReturnToCity();
    EXPECT_EQ(ModelManager::Instance().Crafts().count(), 0);
    // A new player has room for one product. Starting wood therefore works only if the unknown
    // rope doesn't take up that room.
    EXPECT_TRUE(start(game, wood));
    for (auto* button : {"menu", "buttonCrafting", "craft view 0"}) {
      game.Tap(button);  // fails if a question lies over it
      game.Pass(0.5);
    }
    // Frees the place again before the table is restored, so that the rope is the only product at
    // station 1 when it comes back.
    PacketHandlerWorld::Craft::Cancel(1).Subscribe();
    EXPECT_TRUE(game.WaitUntil([] { return ModelManager::Instance().Crafts().count() == 0; }, 2));
  }
  tables.ChangeTable("item_data", "\n601009,", "\n601008,");
  device->RestartServer();
  PlayedGame game(device);
  game.ReturnToCity();
  // With its old id restored, the rope is there again: it was hidden in the meantime, not deleted.
  auto craft = ModelManager::Instance().Crafts().Get(1);
  ASSERT_TRUE(craft);
  EXPECT_EQ(craft->recipeId, rope);
}

TEST(CraftsOverTime, CanBeCollectedAnywhereIfTheirStationIsGone) {
  constexpr int recipe = 7;
  auto count = [] { return ModelManager::Instance().Crafts().count(); };
  OwnAssets tables;
  auto device = std::make_shared<Device>(tables.folder);
  {
    PlayedGame game(device);
    game.EnterCity();
    PacketHandlerWorld::Craft::Start(1, recipe, 1).Subscribe();
    ASSERT_TRUE(game.WaitUntil([&] { return count() == 1; }, 2));
  }
  // Station 1 becomes station 4 in the table and in the scene alike, so that the two still agree.
  // The wood remains tied to station 1, which no longer exists.
  tables.ChangeTable("craft_station_data", "\n1,", "\n4,");
  tables.Change("Scene/City/Workbench.json", "\"stationId\": 1", "\"stationId\": 4");
  device->RestartServer();
  PlayedGame game(device);
  game.ReturnToCity();
  for (auto* button : {"menu", "buttonCrafting", "craft view 0"}) {
    game.Tap(button);
    game.Pass(0.5);
  }
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("m_receiveBtn"); }, 40));
  // The screen was opened from the menu, where collecting is otherwise impossible. Here it has to
  // work, or the wood would block its place for good.
  game.Tap("m_receiveBtn");
  EXPECT_TRUE(game.WaitUntil([&] { return count() == 0; }, 2));
  EXPECT_EQ(ModelManager::Instance().Items().GetCount(Wood), 4);
}
