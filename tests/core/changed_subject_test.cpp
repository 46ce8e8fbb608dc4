/*
 * Checks when subscribers of a ChangedSubject are called: once at subscribing, and then at most
 * once a frame however often OnNext was called. OnNext itself calls nobody; the notice comes while
 * a later part of the frame runs, so the tests count before and after game.Frame(). The last test
 * is about the frame wait of routines and how its failure reaches a subscriber.
 */
#include "core/changed_subject.h"

#include <gtest/gtest.h>

#include "engine/routine.h"
#include "engine/ticks.h"
#include "support/test_app.h"

using Tavi::ChangedSubject;

TEST(ChangedSubject, ManyChangesInAFrameAreOneNotice) {
  TestApp game;
  ChangedSubject changed;
  changed.OnNext();
  int first = 0, second = 0;
  auto one = changed.Observe().Subscribe([&] { ++first; });
  auto two = changed.Observe().Subscribe([&] { ++second; });
  EXPECT_EQ(first, 1);
  game.Frame();
  EXPECT_EQ(first, 1) << "what changed before the subscription is drawn by its first notice";

  for (int i = 0; i < 10; ++i) changed.OnNext();
  EXPECT_EQ(first, 1);
  game.Frame();
  EXPECT_EQ(first, 2);
  game.Frame();
  EXPECT_EQ(first, 2);

  one.Dispose();
  changed.OnNext();
  game.Frame();
  EXPECT_EQ(first, 2);
  // One notice at subscribing, one for the ten changes and one for the change after `one` was
  // disposed.
  EXPECT_EQ(second, 3);
}

TEST(ChangedSubject, AChangeAfterTheLateUpdateComesWithTheNext) {
  TestApp game;
  ChangedSubject changed;
  int notices = 0;
  auto seen = changed.Observe().Subscribe([&] { ++notices; });
  // EndOfFrame comes after the notices of this frame, so the change has to be kept for the next
  // one rather than lost. First() limits it to a single change.
  auto late = Engine::EveryTick(Engine::Tick::EndOfFrame).First().Subscribe([&] { changed.OnNext(); });
  game.Frame();
  EXPECT_EQ(notices, 1);
  game.Frame();
  EXPECT_EQ(notices, 2);
}

TEST(ChangedSubject, AChangeDuringTheFirstNoticeCausesNoOther) {
  TestApp game;
  ChangedSubject changed;
  int notices = 0;
  auto seen = changed.Observe().Subscribe([&] {
    // The first notice comes from within Subscribe. A change made there counts as already seen,
    // while the OnNext below, outside a notice, must work as usual.
    if (++notices == 1) changed.OnNext();
  });
  game.Frames(3);
  EXPECT_EQ(notices, 1);
  changed.OnNext();
  game.Frames(3);
  EXPECT_EQ(notices, 2);
}

TEST(ChangedSubject, AWaitOfNoFramesFails) {
  TestApp game;
  // The count is a parameter because a coroutine copies its parameters into its own frame, whereas
  // captures stay in the lambda object.
  auto waiting = [](int count) -> Engine::Routine { co_await Engine::Frames(count); };
  std::string error;
  auto run = Engine::ToObservable([&] { return waiting(0); })
                 .Subscribe([] { FAIL(); },
                            [&](std::exception_ptr failure) {
                              try {
                                std::rethrow_exception(failure);
                              } catch (const std::exception& e) {
                                error = e.what();
                              }
                            });
  game.Frames(2);
  EXPECT_EQ(error, "Cannot wait for less that 1 frame");
}
