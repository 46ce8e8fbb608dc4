// From the city's gate through a race, and back.
#include "support/race.h"

#include <gtest/gtest.h>

#include "engine/input/played_events.h"
#include "engine/rect_transform.h"

using Tavi::UIUserType;

// A third finger, over the area above the brake.
static void Swipe(PlayedRace& game, Engine::Vector2 way) {
  using Kind = Engine::WindowEventKind;
  constexpr int finger = 2, steps = 4;
  auto from = game.See("swipe area").Rect()->WorldRect().Center();
  Engine::Played::Touch(Kind::TouchDown, from, finger);
  for (int i = 1; i <= steps; ++i) {
    Engine::Played::Touch(Kind::TouchMove, from + way * (float(i) / steps), finger);
    game.Drive(1.0 / 60);
  }
  Engine::Played::Touch(Kind::TouchUp, from + way, finger);
  game.Drive(0.1);
}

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
    Swipe(game, swipe.way);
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
