#include "engine/main_queue.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

using namespace Engine;

TEST(MainQueue, RunsInPostingOrderAndGoesOnAfterAFailure) {
  MainQueue queue;
  std::string seen;
  queue.Post([&] {
    seen += "a";
    queue.Post([&] { seen += "later"; });
  });
  queue.Post([] { throw std::runtime_error("expected by this test"); });
  queue.Post([&] { seen += "b"; });
  // What is posted meanwhile may have to wait for the next frame, on a slow machine.
  while (!queue.IsEmpty()) queue.Run();
  EXPECT_EQ(seen, "ablater");
}

TEST(MainQueue, EndlessWorkDoesNotBlockTheFrame) {
  MainQueue queue;
  int count = 0;
  std::function<void()> again = [&] {
    ++count;
    queue.Post(again);
  };
  again();
  queue.Run();
  EXPECT_GT(count, 1);
  EXPECT_FALSE(queue.IsEmpty());
}
