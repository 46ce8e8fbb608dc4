/*
 * Checks the ranking as a player meets it: on the board in the city, in the list that the board
 * opens, and in the popup of the basketball gate. The fixture places the player before the board,
 * so that the list's button is in reach. Scores are added on the server through Do, and the tests
 * then wait until the screen or the client's own ranking data shows them. The last test needs no
 * server data and fills one row of the board by hand.
 */
#include "server/features/ranking.h"

#include <gtest/gtest.h>

#include "engine/canvas/image.h"
#include "engine/random.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/ranking/ranking_panels.h"
#include "game/ranking/ranking_requests.h"
#include "game/world/world_manager.h"
#include "server/accounts.h"
#include "server/room.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using namespace Game;

namespace {

class RankingTest : public testing::Test {
 protected:
  RankingTest() {
    game.EnterCity();
    auto& board = game.See("way to the ranking");
    // The point lies 1.5 ahead of the board, on the side that it faces.
    Game::Player()->GetMovement()->MoveSimpleByPosition(board.Position() + board.Forward() * 1.5f);
    // The camera has to look against the board's own direction: a board turned to 90 needs a
    // camera at 270. The cast throws if the live camera is of another type.
    dynamic_cast<Engine::OrbitCamera&>(*Engine::CameraRig::Current().Live()).xAxis = board.Rotation().Euler().y + 180;
  }

  // Looks for the part within one row, as the parts have the same names in every row.
  std::string Read(const std::string& row, const char* part) {
    return game.See(row).Find(part)->Get<Engine::Text>()->GetText();
  }

  PlayedGame game;
};

}  // namespace

TEST_F(RankingTest, TheBoardOpensTheWholeList) {
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("icon"); }, 1));
  EXPECT_TRUE(game.See("imageIcon").Get<Engine::Image>()->GetSprite()) << "one knows at once what the button is for";
  game.Pass(0.5);
  game.Tap("icon");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("ranked player"); }, 2));
  EXPECT_EQ(Read("ranked player", "nickname"), "Mina") << "who has played most";
  // A newcomer has no score, and gets the same text as a row without a model.
  EXPECT_EQ(Read("my ranking", "nickname"), "None yet");
  game.Tap("buttonClose");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::CityMain); }, 1));
}

TEST_F(RankingTest, OpeningTheListTwiceOnASlowConnectionIsNoError) {
  game.server.Do([&] { game.server.World().orders.delay = 2; });
  // The first round closes the list before its answer, the second leaves it open. The second tap
  // comes about 0.7 seconds after the first, well within the delay of 2, so two requests are under
  // way at once.
  for (bool closes : {true, false}) {
    game.Pass(0.7);
    game.Tap("icon");
    game.Frames(5);
    EXPECT_FALSE(game.On("my ranking").Sees("medal bronze")) << "before the answer";
    if (closes) game.Tap("buttonClose");
  }
  EXPECT_TRUE(game.WaitUntil([&] { return game.Sees("ranked player"); }, 3));
  // Leaves time for the later answer, too. A complaint about either of them would then lie on top.
  game.Pass(2);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::ContentsRanking)) << "without a question on top";
}

TEST_F(RankingTest, ThePlayersNewScoreIsShownEachTime) {
  // The waits aren't checked here: if one runs out, the score that is read comes out wrong.
  auto look = [&](int points) {
    game.server.Do([&] { Server::AddRankingScore(game.server, *game.server.Users().Find(1001), points); });
    game.WaitUntil([&] { return game.CanTap("icon"); }, 2);
    game.Pass(0.5);
    game.Tap("icon");
    game.WaitUntil([&] { return game.Sees("ranked player"); }, 2);
    game.Frames(3);
    auto score = Read("my ranking", "score");
    game.Tap("buttonClose");
    game.Frames(3);
    return score;
  };
  // Points add up: 2 are shown with two digits, and 3 more make 5.
  EXPECT_EQ(look(2), " 02") << "below the list, too";
  EXPECT_EQ(look(3), " 05");
}

TEST_F(RankingTest, TheBoardShowsNewScoresWithoutBeingOpened) {
  // Each score begins with a space, so the five can be joined without a separator.
  auto scores = [&] {
    std::string all;
    for (int i = 1; i <= 5; ++i) all += Read("place " + std::to_string(i), "score");
    return all;
  };
  ASSERT_TRUE(game.WaitUntil([&] { return scores().starts_with(" 400 320"); }, 2));
  // A fixed seed makes the chance by which others play the same in each run.
  game.server.Do([] { Engine::Random::Current().SetSeed(2); });
  EXPECT_TRUE(game.WaitUntil([&] { return !scores().starts_with(" 400 320 256 204 163"); }, 1500))
      << "sooner or later one of the five plays again";
}

// The player arrives right at the gate, and can open its popup at once. By then, the ranking must be known.
TEST_F(RankingTest, TheGateShowsTheNewPlaceToAPlayerWhoReturns) {
  using enum Packet::ServerTypeEnum;
  auto go = [&](Packet::ServerTypeEnum world, int index, Tavi::UIUserType arrives) {
    WorldManager::Instance().ChangeWorld(world, index);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(arrives) && !game.Sees("UILoading"); }));
    game.Pass(0.5);
  };
  // Sets the point to which the player comes back from the tower.
  WorldManager::Instance().SetLastPlayerPoint(game.See("Gate_Basketball").Position(), 90);
  // 330 lies between the 400 and the 320 at the top of the board, which makes it second place.
  game.server.Do([&] { Server::AddRankingScore(game.server, *game.server.Users().Find(1001), 330); });
  for (int time = 0; time < 2; ++time) {
    go(ZundTowerServer, -1, Tavi::UIUserType::ZundTowerMain);
    go(WorldServer, 0, Tavi::UIUserType::CityMain);
  }
  auto& mine = RankingOf(Packet::RankingContentsType::Baskeball)->MyRanking();
  ASSERT_TRUE(mine);
  EXPECT_EQ(mine->Ranking, 2);
  game.Tap("enter");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::ContentsEnterPopup); }, 2));
  game.Frames(3);
  EXPECT_EQ(game.Read("m_textRanking") + game.Read("m_textRankingScore"), " 2 330");
}

TEST_F(RankingTest, RowsShowPlaceNameAndScore) {
  auto& row = game.See("place 1");
  auto& panel = *row.Get<PanelUserRanking>();
  // Joins the visible children in their order. One without a text, such as a background or a
  // medal, gives its name, so the result also tells which pictures are on.
  auto shown = [&] {
    std::string all;
    for (auto* child : row.Children())
      if (child->IsActive()) {
        auto* text = child->Get<Engine::Text>();
        all += (all.empty() ? "" : "|") + (text ? text->GetText() : child->Name());
      }
    return all;
  };
  ContentsRankingUserInfoModel mine(12, "me", 5), second(2, "<b>Theo", 1234567), nobody(4, "", 0);
  mine.IsMine = true;
  panel.Set(&mine);
  EXPECT_EQ(shown(), "back own|12|me| 05");
  // Second place has a medal instead of its number. The opening bracket in the name gets a closing
  // one right behind it, so that a nickname can't bring in a tag.
  panel.Set(&second);
  EXPECT_EQ(shown(), "back second|medal silver|<>b>Theo| 1,234,567");
  panel.Set(&nobody);
  EXPECT_EQ(shown(), "back other|4||");
  // The same panel is filled again each time, so anything left from an earlier player would show
  // up here.
  panel.Set(nullptr);
  EXPECT_EQ(shown(), "back other||None yet|");
}
