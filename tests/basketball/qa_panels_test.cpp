// The panels that testers can lay over the game.
#include "game/basketball/qa/qa_panels.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/application.h"
#include "engine/template.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/character/character_object_base.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/world/world_manager.h"
#include "support/match.h"
#include "ui/ui_ids.h"

using namespace Game;

// The panels are made from the content's own template, so the names of the buttons below have to
// match those in the JSON file.
static Engine::SceneObject& ShowPanels() {
  return Engine::Template::Read(Engine::Application::Current().ContentFolder() / "UI/QA.json")->Instantiate();
}
// Calls the button's click directly, without a touch, and searches below "QA" so that a button of
// the same name elsewhere isn't taken.
static void Click(PlayedGame& game, const std::string& button) {
  game.On("QA").See(button).Get<Engine::Button>()->Click();
}

TEST(QaPanels, GivePresentsAndLeadThroughTheCity) {
  PlayedGame game;
  game.EnterCity();
  ShowPanels();
  game.Frame();
  auto count = [](int item) { return ModelManager::Instance().Items().GetCount(item); };
  auto gold = count(101);
  for (int i : {1, 2}) {
    Click(game, "m_increaseGoldButton");
    // The present doesn't have to arrive in the same frame, so the test waits for it. The second
    // round expects 200 more than at the start, not 100 more than before.
    EXPECT_TRUE(game.WaitUntil([&] { return count(101) == gold + i * 100; }));
  }
  auto& player = game.See("Player");
  for (auto [button, point] : {std::pair("m_buttonBasketBall", "shortcut to the court"),
                               {"m_buttonCamp", "shortcut to the camp"},
                               {"m_buttonCoast", "shortcut to the coast"},
                               {"m_buttonRacing", "shortcut to the races"},
                               {"m_buttonSportShop", "shortcut to the sports shop"},
                               {"m_buttonConcert", "shortcut to the concert"}}) {
    Click(game, button);
    // A second passes before the place is measured: a player who was put into a wall or above the
    // ground would have been pushed away or have fallen by then.
    game.Pass(1);
    EXPECT_LT((player.Position() - game.See(point).Position()).Length(), 0.1f) << point << ": somebody can stand there";
  }
  Click(game, "square");
  EXPECT_LT((player.Position() - Engine::Vector3{0, 0, -10.5f}).Length(), 0.1f);

  // Presents other than gold and gems restart the game.
  Engine::Ref<Engine::SceneObject> old(player);
  Click(game, "m_increaseRawMeterialsButton");
  // The reference becomes empty when the old player is destroyed, which shows that the restart has
  // begun. Without this wait, the old world could be taken for the new one. The variable player
  // must not be used from here on.
  ASSERT_TRUE(game.WaitUntil([&] { return !old; }));
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonStart"); }));
  game.Tap("buttonStart");
  ASSERT_TRUE(game.WaitForCity());
  // The presents have to be there after the restart too, so they are more than a number on the old
  // screen.
  EXPECT_GE(count(601001), 20);
}

TEST(QaPanels, ShortcutsOnlyWorkInTheCity) {
  PlayedMatch game;
  ASSERT_TRUE(game.Match());
  game.WaitForPlay();
  ShowPanels();
  game.Frame();
  auto& player = game.See("Player");
  for (auto* button : {"m_buttonCamp", "square"}) {
    // The place is read anew for each button and compared without a frame in between, so the
    // player's own movement can't blur the result.
    auto place = player.Position();
    Click(game, button);
    EXPECT_EQ((player.Position() - place).Length(), 0) << button;
  }
  Click(game, "buttonGmTimeOver");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::BasketBallEffectTimeOver); }));
}

TEST(QaPanels, DebugLinesShowWhereAPassIsAimed) {
  PlayedMatch game;
  ASSERT_TRUE(game.Match());
  game.WaitForPlay();
  QAManager::Instance().DebugDraw.Set(true);
  game.HoldKey('a');
  game.Pass(0.2);
  game.Tap("buttonPass");
  game.ReleaseKey('a');
  ASSERT_TRUE(game.Sees("debug ray"));
  // The direction has length 1, so more than 0.9 in x means within about 26 degrees of sideways,
  // which is where the held key points.
  EXPECT_GT(std::abs(game.See("debug ray").Forward().x), 0.9f);
  game.Pass(1.1);
  EXPECT_FALSE(game.Sees("debug ray"));
}

TEST(QaPanels, ASwitchAndItsToggleFollowEachOther) {
  PlayedGame game;
  auto& panels = Engine::SceneObject::Create("panels");
  auto& toggle = panels.Add<Tavi::ToggleCustom>();
  auto& property = QAManager::Instance().BasketBallNavigationForcely;
  // The property is set before the two are joined, which shows that the toggle takes over the
  // present value. After that, a change is tried from each side.
  property.Set(true);
  PanelQA::SetToggle(toggle, property);
  EXPECT_TRUE(toggle.isOn());
  toggle.SetIsOn(false);
  EXPECT_FALSE(property.Value());
  property.Set(true);
  EXPECT_TRUE(toggle.isOn());
}
