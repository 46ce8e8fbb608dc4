#include "core/timers.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "support/test_app.h"

using namespace Tavi;

TEST(Timers, APausedTimerKeepsItsRemainder) {
  TestApp game;
  game.Pass(2);
  Timer timer(false);
  EXPECT_TRUE(timer.IsExpired());
  EXPECT_NEAR(timer.RemainingSec(), -2, 0.05);

  timer.SetRemainingTimeSec(10);
  game.Pass(3);
  timer.Pause();
  game.Pass(5);
  timer.Pause();
  EXPECT_NEAR(timer.RemainingSec(), 7, 0.05);
  timer.SetRemainingTimeSec(4);
  game.Pass(1);
  timer.Resume();
  timer.Resume();
  EXPECT_NEAR(timer.RemainingSec(), 4, 0.05);
  game.Pass(5);
  EXPECT_TRUE(timer.IsExpired());
  EXPECT_EQ(timer.RemainingSecClamp(), 0);
}

TEST(Timers, OnlyRealTimeGoesOnWhileTheGameStandsStill) {
  TestApp game;
  Timer real(true), scaled(false);
  real.SetRemainingTimeSec(1);
  scaled.SetRemainingTimeSec(1);
  Engine::Clock::Current().SetTimeScale(0);
  game.Pass(2);
  EXPECT_TRUE(real.IsExpired());
  EXPECT_FALSE(scaled.IsExpired());
}

TEST(Timers, AStopWatchStartsAgainFromZero) {
  TestApp game;
  StopWatch watch(false);
  StopWatchPhysics steps;
  watch.Start();
  steps.Start();
  watch.Add(-0.3f);
  game.Pass(1);
  EXPECT_NEAR(watch.DeltaTime(), 1.3, 0.05);
  EXPECT_NEAR(steps.DeltaTime(), 1, 0.05);
  watch.Pause();
  game.Pass(1);
  EXPECT_NEAR(watch.DeltaTime(), 1.3, 0.05);
  watch.Start();
  EXPECT_FALSE(watch.IsPaused());
  EXPECT_EQ(watch.DeltaTime(), 0);
}
