// Each button that costs or yields something is tapped twice in one frame, while the answer gets lost and the
// connection breaks. It must still count only once. And if the server ignores the first tap, the next one must count.
#include <gtest/gtest.h>

#include "engine/input/played_events.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "net/schema/packet.h"
#include "server/room.h"
#include "shop/belongings.h"
#include "shop/customer.h"

namespace {

constexpr int Gold = 101, Cloth = 601003, Token = 601901;

// One case for both tests. `prepare` goes as far as the screen where `button` can be tapped, and
// must not make the deal itself. `change` lists the differences to check by item. If it is empty,
// only the agreement of phone and server is checked.
struct Deal {
  const char* name;
  std::function<void(PlayedGame&)> prepare;
  const char* button;
  std::map<int, int> change;
};

void TapOneByOne(PlayedGame& game, const std::vector<const char*>& buttons) {
  for (auto* button : buttons) {
    game.Tap(button);
    game.Pass(0.5);
  }
}

// Starts the cloth and then opens the view of what is being made, where the buttons for hurrying
// and collecting are.
void MakeCloth(PlayedGame& game) {
  Use(game, game.On("workbench").See("way to the workbench"), 1.5f);
  TapOneByOne(game, {"m_productionExecuteBtn", "craft view 0"});
}

void AtHome(PlayedGame& game, std::initializer_list<const char*> buttons) {
  TapOneByOne(game, {"menu", "buttonHouse", "buttonYes"});
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("m_buttonHousingExpand"); }));
  TapOneByOne(game, buttons);
}

// The last tap here still belongs to the preparation. The test's own tap on the same name is the
// one that pays.
void ChooseFurniture(PlayedGame& game) {
  AtHome(game, {"m_buttonFurnitureEdit", "tab shop", "main 3", "furniture 733002", "m_buttonBuy"});
}

void Furnish(PlayedGame& game) { AtHome(game, {"m_buttonFurnitureEdit", "furniture 712001", "buttonBack"}); }

void Enlarge(PlayedGame& game) {
  AtHome(game, {"m_buttonHousingExpand"});
  game.TapAt(game.See("grid").ToWorld({0, 44 * 3}).XY());
  TapOneByOne(game, {"m_buttonBuyGold"});
}

class Hurry : public testing::TestWithParam<Deal> {
 protected:
  Hurry() { game.EnterCity(); }

  void TapTwiceAtOnce(const std::string& button) {
    // The place is looked up once, before the first touch. Down, up, down and up are all delivered
    // before the next frame, so the game can't hide or disable the button between the two taps by
    // drawing a new screen.
    auto point = Engine::Played::FindTappable(button)->Rect()->WorldRect().Center();
    for (int time = 0; time < 2; ++time)
      for (auto kind : {Engine::WindowEventKind::TouchDown, Engine::WindowEventKind::TouchUp})
        Engine::Played::Touch(kind, point);
    game.Frame();
  }

  PlayedGame game;
};

}  // namespace

TEST_P(Hurry, PaysOnce) {
  auto& [name, prepare, button, change] = GetParam();
  prepare(game);
  auto before = OnPhone();
  auto& world = game.server.World();
  game.server.Do([&] {
    for (auto& session : world.Sessions()) session->LoseNext();
  });
  Engine::Log::SetEnabled(false);
  TapTwiceAtOnce(button);
  // The connection may break only after the server has made the deal. Otherwise the request itself
  // could be lost, and the test would no longer be about a lost answer.
  EXPECT_TRUE(game.WaitUntil([&] { return OnServer(game) != before; }, 3));
  game.server.Do([&] { world.SetReachable(false); });
  game.Pass(3);
  game.server.Do([&] { world.SetReachable(true); });
  EXPECT_TRUE(game.WaitUntil([&] { return OnPhone() == OnServer(game); }, 5));
  // Leaves time for a second request to arrive. If the game repeated the deal after reconnecting,
  // the counts below would show it.
  game.Pass(1);
  Engine::Log::SetEnabled(true);
  auto after = OnPhone();
  EXPECT_EQ(after, OnServer(game));
  // A missing item reads as 0, so new clothes count as a change from 0 to 1, just as gold may
  // change by -1520.
  for (auto [item, count] : change) EXPECT_EQ(after.owned[item] - before.owned[item], count) << item;
}

TEST_P(Hurry, CanTryAgainAfterSilence) {
  using enum Packet::PacketCode;
  struct Request {
    Packet::PacketCode code;
    // Empty if the button can still be tapped after the silence.
    std::vector<const char*> again = {};  // the buttons that lead to the same one once more
  };
  const std::map<std::string, Request> requests{
      {"BuysClothes", {CostumeShoppingBasketBuyClient}},
      {"BuysAHaircut", {BeautyShopBuyClient}},
      {"BuysAVehicle", {VehicleShopBuyClient}},
      {"MakesCloth", {CraftStartClient}},
      {"HurriesCloth", {CraftImmediatelyDoneClient}},
      {"CollectsCloth", {CraftDoneClient}},
      {"CollectsAQuestsReward", {BeginningQuestRewardClient}},
      {"CollectsTokens", {BetaEventPointGetClient}},
      {"BuysMoreRoom", {InventorySlotUpgradeClient}},
      {"BuysFurniture", {HouseFurnitureBuyClient}},
      {"SavesFurniture", {HouseInteriorSettingClient, {"m_buttonFurnitureEdit", "buttonBack"}}},
      {"Enlarges", {HouseCellBuyClient, {"m_buttonBuyGold"}}},
  };
  auto& [name, prepare, button, ignored] = GetParam();
  // The names here must match those of the deals below, because at() throws for an unknown one.
  auto& request = requests.at(name);
  prepare(game);
  auto before = OnPhone();
  game.server.Do([&] { game.server.World().orders.ignoreNext = int(request.code); });
  Engine::Log::SetEnabled(false);
  game.Tap(button);
  // Long enough for the game to stop waiting for an answer. Until then it may rightly hold back a
  // second tap.
  game.Pass(21);
  EXPECT_EQ(OnPhone(), before);
  TapOneByOne(game, request.again);
  game.Tap(button);
  game.Pass(1);
  Engine::Log::SetEnabled(true);
  auto after = OnPhone();
  EXPECT_EQ(after, OnServer(game));
  // Phone and server would also agree if the second tap had done nothing, so something must have
  // changed as well.
  EXPECT_NE(after, before);
}

// Each deal runs through both tests and lends them its name. A new one also needs its request in
// the map above.
INSTANTIATE_TEST_SUITE_P(Who, Hurry,
                         testing::Values(Deal{"BuysClothes",
                                              [](auto& game) {
                                                EnterTower(game);
                                                Use(game, game.On("sports").See("mannequin"));
                                                TapOneByOne(game, {"buttonBasket"});
                                              },
                                              "buttonBuy",
                                              {{Gold, -1520}, {303026, 1}, {304018, 1}, {307017, 1}}},
                                         Deal{"BuysAHaircut",
                                              [](auto& game) {
                                                EnterTower(game);
                                                Use(game, game.On("beauty shop").See("way to the seat"), 0.8f);
                                                game.Pass(1);
                                                // The first buttonBuy is part of the way there, and
                                                // the 400 gold are paid only by the test's tap.
                                                TapOneByOne(game, {"buttonYes", "2003", "buttonBuy"});
                                              },
                                              "buttonBuy",
                                              {{Gold, -400}}},
                                         Deal{"BuysAVehicle",
                                              [](auto& game) {
                                                EnterTower(game);
                                                Use(game, game.See("vehicle shop"), 1.6f);
                                                TapOneByOne(game, {"buttonBuy"});
                                              },
                                              "buttonBuy",
                                              {{Gold, -2000}, {1, 1}}},
                                         Deal{"MakesCloth",
                                              [](auto& game) {
                                                Use(game, game.On("workbench").See("way to the workbench"), 1.5f);
                                              },
                                              "m_productionExecuteBtn",
                                              {{Gold, -20}}},
                                         Deal{"HurriesCloth", MakeCloth, "m_immediatelyCompleteBtn", {{Gold, -5}}},
                                         Deal{"CollectsCloth",
                                              [](auto& game) {
                                                MakeCloth(game);
                                                // The cloth has to be finished first, since the
                                                // button for collecting appears only then.
                                                game.Pass(31);
                                              },
                                              "m_receiveBtn",
                                              {{Cloth, 4}}},
                                         Deal{"CollectsAQuestsReward",
                                              [](auto& game) {
                                                // Using the costume shop fulfils the quest, so that
                                                // its reward can be claimed.
                                                game.UseShop(Game::TypeDesign::QuestMissionParam::CostumeShop);
                                                TapOneByOne(game, {"quests"});
                                              },
                                              "claim",
                                              {{Gold, 1000}}},
                                         Deal{"CollectsTokens",
                                              [](auto& game) {
                                                // The tokens can be collected only after some time
                                                // in the game.
                                                game.Pass(181);
                                                TapOneByOne(game, {"festival"});
                                              },
                                              "collect",
                                              {{Token, 10}}},
                                         Deal{"BuysMoreRoom",
                                              [](auto& game) {
                                                TapOneByOne(game, {"bag", "view 2", "expand"});
                                              },
                                              "m_expandButton",
                                              {{Gold, -500}}},
                                         Deal{"BuysFurniture", ChooseFurniture, "m_buttonBuy", {{Gold, -120}}},
                                         Deal{"SavesFurniture", Furnish, "buttonYes", {}},
                                         Deal{"Enlarges", Enlarge, "buttonYes", {{Gold, -200}}}),
                         [](auto& info) { return info.param.name; });
