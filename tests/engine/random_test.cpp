/*
 * Checks that a seed fixes the sequence, in a generator of its own as in the app's current one,
 * and that ranges and the unit circle keep their bounds.
 */
#include "engine/random.h"

#include <gtest/gtest.h>

#include <climits>
#include <set>

#include "support/test_app.h"

using Engine::Random;

TEST(Random, TheSameSeedGivesTheSameNumbersEverywhere) {
  Random random(1234567);
  for (std::uint32_t expected : {1503580183u, 745795716u, 2285812965u}) EXPECT_EQ(random.Next(), expected);
  TestApp app;
  Random::Current().SetSeed(1234567);
  EXPECT_EQ(Random::Current().Next(), 1503580183u);
}

TEST(Random, StaysWithinItsBounds) {
  Random random(7);
  std::set<int> seen;
  float lowest = 1, highest = 0;
  for (int i = 0; i < 20000; ++i) {
    seen.insert(random.Range(-2, 3));
    float value = random.Range(-3.f, 5.f);
    ASSERT_TRUE(value >= -3 && value <= 5);
    lowest = std::min(lowest, value);
    highest = std::max(highest, value);
    ASSERT_LE(random.InsideUnitCircle().Length(), 1.000001f);
  }
  // Whole numbers leave out the upper bound, so 3 never comes, while the check for fractions lets
  // 5 pass.
  EXPECT_EQ(seen, (std::set{-2, -1, 0, 1, 2}));
  EXPECT_TRUE(lowest < -2.99f && highest > 4.99f);
  EXPECT_EQ(random.Range(4, 4), 4);
  EXPECT_EQ(random.Range(INT_MAX - 1, INT_MAX), INT_MAX - 1);
  // The width of this range doesn't fit into an int.
  EXPECT_LT(random.Range(INT_MIN, INT_MAX), INT_MAX);
}
