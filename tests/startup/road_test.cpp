/*
 * Plays a whole game in each test, driven by taps, keys and passing time, and judges it by what
 * appears in the scene. The sign-in, the walk and the waiting run against the game's own test
 * server, whose orders one test delays.
 */
#include <gtest/gtest.h>

#include "core/sound_manager.h"
#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/scene_object.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "server/room.h"
#include "support/game.h"

using namespace Game;

TEST(Road, AGuestReachesTheCityAndWalks) {
  PlayedGame game;
  game.EnterCity();
  ASSERT_TRUE(game.WaitUntil([] { return WorldManager::Instance().ServerTime.CurrentTime() > 1e9; }));
  EXPECT_TRUE(Tavi::SoundManager::Instance().Source().IsPlaying()) << "the city has music";
  auto& player = game.See("Player");
  EXPECT_TRUE(player.Get<Engine::Animator>()->Controller()) << "for motions besides walking";
  auto start = player.Position();
  game.HoldKey('w');
  game.Pass(1);
  game.ReleaseKey('w');
  // One second of walking must cover between 4.5 and 5.5 units, in whatever direction the key
  // leads.
  EXPECT_NEAR((player.Position() - start).Length(), 5, 0.5);
}

TEST(Road, TheWaitingSpinnerOnlyShowsWhenTheServerIsSlow) {
  PlayedGame game;
  auto spins = [&] { return game.On("UIWaiting").Sees("spinner"); };
  game.ReachTitle();
  game.SignIn();
  ASSERT_TRUE(game.WaitUntil([&] {
    // Checked at each poll, so a spinner that shows only briefly before the button appears also
    // fails the test.
    EXPECT_FALSE(spins());
    return game.CanTap("buttonListen");
  }));
  ASSERT_TRUE(game.WaitForCity());
  game.server.Do([&] { game.server.World().orders.delay = 1; });
  game.Tap("menu");
  game.Pass(0.5);
  game.Tap("buttonHouse");
  game.Pass(0.2);
  game.Tap("buttonYes");
  game.Pass(0.7);
  EXPECT_TRUE(spins());
}

TEST(Road, FriendsWaveOnTheTitleScreen) {
  PlayedGame game;
  game.ReachTitle();
  game.Pass(1);
  auto friends = game.See("friends").Children();
  EXPECT_EQ(friends.size(), 4u);
  for (auto* one : friends) {
    auto heightOf = [&](const char* joint) { return one->Find(joint)->Position().y; };
    // The higher hand counts, so a friend may wave with either one.
    EXPECT_GT(std::max(heightOf("Bip001 L Hand"), heightOf("Bip001 R Hand")), heightOf("Bip001 Head"));
  }
}
