// From the city's gate through a race, and back.
#include "support/race.h"

#include <gtest/gtest.h>

#include "character/racing/racing_car.h"

using Tavi::UIUserType;

TEST(Race, ASwipeDownBoostsAndASwipeUpStops) {
  PlayedRace game;
  game.EnterRace();
  constexpr float enough = 10;
  auto& driving = game.Car().Driving();
  ASSERT_TRUE(game.DriveUntil([&] { return driving.NitroGauge > enough && !driving.IsDrifting(); }, 40));
  struct {
    Engine::Vector2 way;
    bool isOn;
  } swipes[] = {{{80, 0}, false}, {{0, 60}, false}, {{0, -60}, true}, {{80, 0}, true}, {{0, 60}, false}};
  for (auto& swipe : swipes) {
    game.Swipe(swipe.way);
    EXPECT_EQ(driving.BoostOn, swipe.isOn) << swipe.way.x << ", " << swipe.way.y;
  }
}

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

// The first race is lost closely: who is late in the bends, and neither drifts nor boosts, has somebody to catch.
TEST(Race, IsWonByWhoHasLearntIt) {
  struct {
    const char* who;
    RaceSkill skill;
    float least, most;  // metres that the best of the others is ahead
  } cases[] = {
      {"a newcomer", {.reactionSec = 0.35f, .foresight = 0.65f, .tolerance = 5, .drifts = false}, 10, 200},
      {"in the third race", {.reactionSec = 0.1f}, -200, -1},
  };
  for (auto& driver : cases) {
    PlayedRace game;
    game.skill = driver.skill;
    game.EnterRace();
    auto& car = game.Car();
    auto mayBoost = [&] { return car.Driving().NitroGauge > 10 && car.Driving().CurrentSteer() == 0; };
    auto isOver = [&] { return car.StopWatch.IsPaused(); };
    while (!isOver() && car.StopWatch.DeltaTime() < 100) {
      game.DriveUntil([&] { return isOver() || (driver.skill.drifts && mayBoost()); }, 10);
      if (!isOver() && driver.skill.drifts && mayBoost()) game.Swipe({0, -60});
    }
    float best = -1e9f, own = RoadPlace::Of(car.Object()).along;
    for (auto* other : game.Race()->GetCharacters()) best = std::max(best, RoadPlace::Of(other->Object()).along - own);
    EXPECT_GT(best, driver.least) << driver.who;
    EXPECT_LT(best, driver.most) << driver.who;
  }
}
