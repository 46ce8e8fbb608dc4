#include "engine/world/effects.h"

#include <gtest/gtest.h>

#include "engine/scene_object.h"
#include "support/test_app.h"

using namespace Engine;

TEST(Effects, ATrailGrowsFadesAndClears) {
  TestApp app;
  auto& ball = SceneObject::Create("ball");
  auto& trail = ball.Add<Trail>();
  for (int i = 0; i < 120; ++i) {
    ball.SetPosition({float(i), 0, 0});
    app.Frame();
  }
  EXPECT_NEAR(trail.PointCount(), 31, 1) << "half a second of frames";
  trail.Clear();
  trail.emitting = false;
  app.Frame();
  EXPECT_EQ(trail.PointCount(), 0);
}

TEST(Effects, ABurstPlaysAgainAtEachActivation) {
  TestApp app;
  auto& object = SceneObject::Create("burst");
  auto& burst = object.Add<Burst>();
  EXPECT_TRUE(burst.IsPlaying());
  app.Pass(1);
  EXPECT_FALSE(burst.IsPlaying());
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_TRUE(burst.IsPlaying());
}
