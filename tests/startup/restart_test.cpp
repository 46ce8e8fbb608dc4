#include <gtest/gtest.h>
#include <malloc.h>

#include "core/scene_startup.h"
#include "engine/log.h"
#include "support/game.h"

// This also finds subscriptions, handles and textures that a scene doesn't release.
TEST(Restart, AHundredRestartsLeakNoMemory) {
  Engine::Log::SetEnabled(false);
  PlayedGame game;
  auto restart = [&](int count) {
    for (int i = 0; i < count; ++i) {
      Tavi::SceneStartup::RestartGame();
      game.Frames(2);
      game.ReachTitle();
    }
    return std::int64_t(::mallinfo2().uordblks);
  };
  game.ReachTitle();
  auto before = restart(10), after = restart(100);
  EXPECT_LT(after - before, 20'000);
  Engine::Log::SetEnabled(true);
}
