// Where a player says with how many others to drive.
#include <gtest/gtest.h>

#include "basketball_ai/lobby/panel_matching_mode.h"
#include "data/model/contents_models.h"
#include "data/model/model_manager.h"
#include "data/model/user_model.h"
#include "engine/rect_transform.h"
#include "flow/world/world_manager.h"
#include "support/race.h"

using namespace Game;
using Mode = TypeDesign::MatchingMode;
using Tavi::UIUserType;

static Packet::ContentsType Contents() {
  return ModelManager::Instance().GetUserModel().ContentsStorageModel->Current().first;
}

TEST(RaceLobby, LooksForAsManyAsAreChosenUntilThePlayerHasHadEnough) {
  PlayedRace game;
  game.EnterCity();
  game.GoToLobby();
  auto& mode = *game.See("panelMatchingMode").Get<PanelMatchingMode>();
  EXPECT_EQ(mode.SelectedMode, Mode::Solo_1);
  EXPECT_EQ(Contents(), Packet::ContentsType::Racing);
  game.Tap("mode button");
  game.Frames(5);
  auto rows = game.See("modes").GetAllInTree<MatchingModeElementUI>(true);
  ASSERT_EQ(rows.size(), 6u);
  game.TapAt(rows.back()->Object().Rect()->WorldRect().Center());
  EXPECT_EQ(mode.SelectedMode, Mode::Solo_6);
  EXPECT_FALSE(game.Sees("modes"));

  auto& worlds = WorldManager::Instance();
  for (int time = 0; time < 2; ++time) {
    game.Tap("buttonPlay");
    game.Pass(1);
    EXPECT_TRUE(game.Shows(UIUserType::MatchingWaiting));
    EXPECT_TRUE(worlds.IsChangingWorld());
    game.Tap("buttonCancel");
    EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::TeamLobby); }, 2));
    EXPECT_FALSE(worlds.IsChangingWorld());
  }
  game.Tap("buttonBack");
  EXPECT_EQ(Contents(), Packet::ContentsType::Main);
  auto start = game.See("Player").Position();
  game.Pass(0.5);
  game.HoldKey('s');
  game.Pass(0.5);
  EXPECT_GT((game.See("Player").Position() - start).Length(), 1) << "and walks on";
}
