/*
 * Follows a player who is being guided through the city: by a line to a place chosen on the map,
 * by first quests, by an area's tutorial and by the welcome for newcomers. The fixture enters the
 * city, and its helpers put the player somewhere and then let a few frames run, because guide and
 * screens react to the new position in later frames. The tests read the result from the screens
 * and from the guide's line in the world.
 */
#include <gtest/gtest.h>

#include "engine/rect_transform.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_base.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/quest/navigation_manager.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using namespace Game;
using Tavi::UIUserType;

namespace {

struct Guidance : testing::Test {
  Guidance() {
    game.EnterCity();
    game.Frames(2);
  }
  // A failed wait ends only this helper, and the test goes on.
  void Open(const char* button, UIUserType screen) {
    game.Tap(button);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(screen); }, 5)) << button;
    game.Frames(2);
  }
  void Stand(const Engine::Vector3& at) {
    WorldManager::Instance().CurrentWorld()->GetPlayer()->GetMovement()->MoveSimpleByPosition(at);
    game.Frames(4);
  }
  // Where the guide's line begins and ends.
  std::pair<Engine::Vector3, Engine::Vector3> Line() {
    // The far end is the point one unit along the way's own z axis, so the way's scale decides how
    // long the line is.
    auto& guide = game.See("navigation guide");
    return {guide.Position(), guide.Find("way")->ToWorld({0, 0, 1})};
  }

  PlayedGame game;
};

}  // namespace

TEST_F(Guidance, TheMapLeadsToAPlace) {
  Stand({0, 0, -23});  // where the map says "Fountain square"
  Open("menu", UIUserType::MainMenu);
  Open("buttonNavigation", UIUserType::Navigation);
  auto arrow = game.See("transformMyPosition").Rect()->WorldRect();
  EXPECT_FALSE(arrow.Overlaps(game.See("place 1").Rect()->WorldRect())) << "its name has stepped aside";
  Open("place 3", UIUserType::NavigationPopup);
  EXPECT_EQ(game.Read("textName"), "Shop tower");
  game.Tap("button");
  Stand({0, 0, 12});
  EXPECT_TRUE(game.Shows(UIUserType::CityMain));
  EXPECT_TRUE(game.Sees("guide"));
  // From z 12 the line begins one metre ahead, at 13, and ends 20 metres from the player, at 32.
  auto [from, to] = Line();
  EXPECT_NEAR(from.z, 13, 0.1);
  EXPECT_NEAR(to.z, 32, 0.1) << "no further than one can see";
  EXPECT_NEAR(game.See("navigation guide").Find("tip")->Position().z, to.z, 0.1) << "its arrow points from there";
  Stand({0, 0, 41});
  EXPECT_FALSE(game.Sees("guide") || game.Sees("navigation guide")) << "the player has arrived";
}

TEST_F(Guidance, FirstQuestsGiveTheirRewards) {
  // Reads the count anew at each call, so it can be waited on.
  auto gold = [] { return ModelManager::Instance().Items().GetCount(101); };
  Open("quests", UIUserType::BeginningQuest);
  EXPECT_FALSE(game.Sees("claim"));
  int before = gold();
  // Using the shop fulfils one of the two quests, after which its reward can be claimed.
  game.UseShop(TypeDesign::QuestMissionParam::BeautyShop);
  game.Frames(2);
  game.Tap("claim");
  ASSERT_TRUE(game.WaitUntil([&] { return gold() == before + 500; }, 5));
  game.Frames(2);
  EXPECT_FALSE(game.Sees("claim"));
  EXPECT_EQ(game.Read("panelCompleteMission count done"), "1/2");

  game.Tap("go there");
  Stand({0, 0, 30});
  EXPECT_TRUE(game.Shows(UIUserType::CityMain));
  // The end lies 16 metres from z 30, within the 20 that the line can show, so it marks the
  // destination itself.
  EXPECT_NEAR(Line().second.z, 46, 0.1) << "shops lie behind the tower's gate";
  // A tap on the guide's button ends the guidance.
  game.Tap("guide");
  game.Frame();
  EXPECT_FALSE(game.Sees("guide"));
}

TEST_F(Guidance, AnAreaShowsItsTutorialOnce) {
  EXPECT_FALSE(game.Sees("tutorial again"));
  Stand({-66, 0, 0});
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::Tutorial); }, 5));
  // The back key must leave the tutorial open on its first page, where there is no previous
  // button.
  game.PressBackKey();
  game.Frames(2);
  EXPECT_FALSE(game.Sees("buttonPrev"));
  // Each tap turns one page, and the tap on the third closes the tutorial.
  for (const char* words :
       {"Dribble towards the hoop.", "Shoot when nobody is guarding you.", "Pass to a teammate who's open."}) {
    EXPECT_EQ(game.Read("textDescription"), words);
    game.Tap("buttonNext");
    game.Frames(2);
  }
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }, 5));
  game.Frames(2);
  Open("tutorial again", UIUserType::Tutorial);
  game.Tap("buttonClose");
  game.Frames(2);
  EXPECT_TRUE(game.Shows(UIUserType::CityMain));
  // Outside the area, the button that reopens the tutorial goes away.
  Stand({-50, 0, 0});
  EXPECT_FALSE(game.Sees("tutorial again"));
}

TEST(Welcome, IsForNewcomers) {
  auto device = std::make_shared<Device>();
  // The order matters: the first round creates the player on the shared device, and the second
  // comes back as that player.
  for (bool isNew : {true, false}) {
    PlayedGame game(device);
    game.ReachTitle();
    isNew ? game.SignIn() : game.Tap("buttonStart");
    auto isWelcomed = [&] { return game.Sees("buttonListen"); };
    ASSERT_TRUE(game.WaitUntil([&] { return isWelcomed() || game.Shows(UIUserType::CityMain); }));
    // Gives a late welcome time to appear, so that the check for a returning player does not pass
    // too early.
    game.Pass(1);
    EXPECT_EQ(isWelcomed(), isNew);
    EXPECT_TRUE(game.WaitForCity());
  }
}
