/*
 * Checks the drawing of lots, first with given random numbers, where each result is exact, then
 * with the seeded generator, where only the frequencies count. The last test covers a stack that
 * can also lose elements from its old end.
 */
#include "core/probability.h"

#include <gtest/gtest.h>

#include "core/dequeuable_stack.h"
#include "engine/random.h"
#include "support/test_app.h"

using namespace Tavi;

namespace {

TEST(Probability, Decides) {
  struct Case {
    float probability, random;
    bool result;
  };
  // The random number has to be below the probability, so 0.5 against 0.5 fails. Next to 1 this is
  // relaxed: 0.9999999 succeeds even with a random 1.
  for (auto [probability, random, result] : {Case{0, 0, false},
                                             {1, 0, true},
                                             {1, 1, true},
                                             {0.9999999f, 1, true},
                                             {0.5f, 0.5f, false},
                                             {0.5f, 0.4999f, true},
                                             {1e-30f, 0, true},
                                             {1.5f, 1, true},
                                             {-0.1f, 0, false}})
    EXPECT_EQ(ProbabilityFloat::IsTrue(probability, random), result) << probability << " " << random;
}

TEST(Probability, StackPicksByRunningSum) {
  ProbabilityFloatStack<char> stack;
  EXPECT_THROW(stack.Generate(0.5f), std::logic_error);
  stack.Add(0, 'z');
  stack.Add(0.25f, 'a');
  stack.Add(0.75f, 'b');
  // The range of 'a' ends before 0.25 and that of 'b' before 1. A random 1 lies behind both and
  // falls back to 'a', not to 'z', which has no chance.
  for (auto [random, tag] : {std::pair{0.f, 'a'}, {0.1f, 'a'}, {0.25f, 'b'}, {0.5f, 'b'}, {1.f, 'a'}})
    EXPECT_EQ(stack.Generate(random), tag) << random;

  ProbabilityFloatStack<char> never;
  never.Add(0, 'x');
  never.Add(0, 'y');
  // If nothing has a chance, the first entry is the answer.
  EXPECT_EQ(never.Generate(0.5f), 'x');
}

TEST(Probability, DrawsAsOftenAsItSays) {
  TestApp app;
  Engine::Random::Current().SetSeed(1);
  ProbabilityFloatStack<int> stack;
  for (int i = 0; i < 4; ++i) stack.Add(0.25f, i);
  int yes = 0, counts[4] = {};
  for (int i = 0; i < 10000; ++i) {
    yes += ProbabilityFloat{0.3f}.Generate();
    ++counts[stack.Generate()];
  }
  // The standard deviation is about 46 here, so 300 leaves ample room.
  EXPECT_NEAR(yes, 3000, 300);
  for (int count : counts) EXPECT_NEAR(count, 2500, 300);
}

TEST(DequeuableStack, DropsItsOldest) {
  DequeuableStack<int> stack;
  for (int i = 0; i < 12; ++i) stack.Push(i);
  // Zero and negative numbers remove nothing; the next call removes 12 - 10 = 2.
  stack.CutoutOld(0);
  stack.CutoutOld(-1);
  stack.CutoutOld(stack.Count() - 10);
  EXPECT_EQ(std::vector<int>(stack.begin(), stack.end()), (std::vector<int>{2, 3, 4, 5, 6, 7, 8, 9, 10, 11}));
  EXPECT_EQ(stack.Pop(), 11);
  EXPECT_EQ(stack.Dequeue(), 2);
  // Eight are left. Asking for nine removes them all before it throws, so Pop finds nothing.
  EXPECT_THROW(stack.CutoutOld(9), std::out_of_range);
  EXPECT_THROW(stack.Pop(), std::out_of_range);
}

}  // namespace
