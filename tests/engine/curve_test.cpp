#include "engine/curve.h"

#include <gtest/gtest.h>

#include "engine/spring.h"

using namespace Engine;

TEST(Curve, RunsThroughItsKeys) {
  Curve straight({{0, 0, 1, 1}, {2, 2, 1, 1}}), flat({{1, 10}, {3, 20}}), step({{0, 1}, {1, 1}, {1, 5}, {2, 5}}),
      steep({{0, 0, 0, 4}, {2, 0, -4, 0}});
  struct {
    const Curve& curve;
    float time, value;
  } cases[] = {
      {straight, 0.5f, 0.5f},
      {straight, 1.7f, 1.7f},
      {straight, -1, 0},
      {straight, 9, 2},  // after the last key, its value stays
      {flat, 1, 10},
      {flat, 1.5f, 11.5625f},
      {flat, 2, 15},
      {flat, 3, 20},
      {step, 0.999f, 1},
      {step, 1, 5},   // two keys at one time: a jump
      {steep, 1, 2},  // half of the width, an eighth of each slope
      {Curve(), 0.25f, 0.15625f},
      {Curve(), 2, 1},
  };
  for (auto& c : cases) EXPECT_NEAR(c.curve.Evaluate(c.time), c.value, 1e-6) << c.time;
}

TEST(Curve, GradientMixesItsColours) {
  Gradient gradient;
  gradient.keys.resize(2);
  gradient.keys[0] = {{}, 0.5f, Color(1, 0, 0, 1)};
  gradient.keys[1] = {{}, 1.f, Color(0, 0, 1, 0)};
  EXPECT_EQ(gradient.Evaluate(0), Color(1, 0, 0, 1));
  EXPECT_EQ(gradient.Evaluate(0.75f), Color(0.5f, 0, 0.5f, 0.5f));
  EXPECT_EQ(gradient.Evaluate(2), Color(0, 0, 1, 0));
}

TEST(Spring, FollowsAndStopsAtTheTarget) {
  // A step of half the smooth time makes the formula's x 1, and its decay 1 / 2.715.
  float velocity = 0;
  EXPECT_NEAR(SpringTowards(10, 0, velocity, 0.1f, 0.05f), 20 / 2.715f, 1e-5);
  EXPECT_NEAR(velocity, -200 / 2.715f, 1e-4);

  float position = 10;
  for (int i = 0; i < 200; ++i) {
    float next = SpringTowards(position, 0, velocity, 0.1f, 1 / 60.f);
    ASSERT_TRUE(next >= 0 && next <= position);
    position = next;
  }
  EXPECT_NEAR(position, 0, 1e-4);
  velocity = 1000;  // too fast to stop by itself
  EXPECT_EQ(SpringTowards(-1, 0, velocity, 0.1f, 0.05f), 0);
  EXPECT_EQ(velocity, 0);
}
