// From the city's gate through a race, and back.
#include "support/race.h"

#include <gtest/gtest.h>

#include "flow/world/world_manager.h"

using namespace Game;
using Engine::Vector3;
using Packet::ServerTypeEnum;
using Tavi::UIUserType;

TEST(Race, LeadsFromTheGateOnceAroundAndBack) {
  PlayedRace game;
  game.EnterRace();
  ASSERT_TRUE(game.Race());
  EXPECT_EQ(game.Race()->GetCharacters().size(), 5u);
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::RacingMain); }, 2));

  ASSERT_TRUE(game.DriveUntil([&] { return game.Car().StopWatch.IsPaused(); }, 100));
  float record = game.Car().StopWatch.DeltaTime();
  EXPECT_NEAR(record, 75, 6);
  EXPECT_TRUE(game.DriveUntil([&] { return game.Sees("UIChattingGMNotice"); }, 1));
  EXPECT_TRUE(game.Read("textMessage").ends_with(". Guest1001")) << game.Read("textMessage");

  ASSERT_TRUE(game.DriveUntil([&] { return game.CanTap("buttonOk"); }, 8)) << "while it rolls out";
  EXPECT_EQ(game.Car().StopWatch.DeltaTime(), record);
  game.Tap("buttonOk");
  ASSERT_TRUE(game.WaitForCity());
  EXPECT_LT((game.See("Player").Position() - game.See("Gate_Racing").Position()).Length(), 5);
}
