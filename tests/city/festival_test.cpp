/*
 * Plays city sessions in which staying earns festival points, and reads the counts from the event
 * screen after collecting, after a server restart and after a sleep with lost connections. A last
 * test walks into the gates of two games. Players act through taps and keys, while the server's
 * clock and connections are changed inside server.Do. Since screens open and close over several
 * frames, the tests wait for them before reading.
 */
#include <gtest/gtest.h>

#include <optional>

#include "engine/canvas/button.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "server/clock.h"
#include "server/room.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using Tavi::UIUserType;

TEST(Festival, StayingIsRewarded) {
  // Shared by both sessions, so what the first one leaves on the device is there for the second.
  auto device = std::make_shared<Device>();
  std::optional<PlayedGame> started(device);
  // A failed ASSERT in here leaves only the lambda, not the test.
  auto open = [&] {
    started->Tap("festival");
    ASSERT_TRUE(started->WaitUntil([&] { return started->Shows(UIUserType::CBTEvent); }));
    started->Frames(2);
  };
  // Names the second session as well, because emplace builds it in the optional's own storage.
  auto& game = *started;
  game.EnterCity();
  open();
  EXPECT_EQ(game.Read("points of the day"), "0/300");
  auto mayCollect = [&] { return game.See("collect").Get<Engine::Button>()->IsInteractable(); };
  EXPECT_FALSE(mayCollect());
  // 400 frames of half a second are 200 seconds in the city, which earn 10 points.
  for (int i = 0; i < 400; ++i) game.Frame(0.5);
  EXPECT_EQ(game.Read("points of the day"), "10/300");
  EXPECT_EQ(game.Read("points for games") + " " + game.Read("points for time"), "0 10");
  EXPECT_TRUE(mayCollect());
  // The second tap must not pay again: the count below is 10, not 20.
  for (int tap = 0; tap < 2; ++tap) game.Tap("collect");
  ASSERT_TRUE(game.WaitUntil([&] { return !mayCollect(); }, 5));
  game.Frames(2);
  EXPECT_EQ(game.Read("tokens count"), "10");
  game.Tap("to play");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }, 5));
  game.Frames(2);
  EXPECT_TRUE(game.Sees("guide"));
  EXPECT_FALSE(game.Sees("to the court")) << "they share a place";

  // The old session has to end before the server restarts, and the new one starts on the same
  // device. The player then taps start without signing in again.
  started.reset();
  device->RestartServer();
  started.emplace(device);
  game.ReachTitle();
  game.Tap("buttonStart");
  ASSERT_TRUE(game.WaitForCity());
  open();
  EXPECT_EQ(game.Read("points of the day") + " " + game.Read("tokens count"), "10/300 10") << "as it was left";
  EXPECT_EQ(game.Read("points for games") + " " + game.Read("points for time"), "0 10");
}

TEST(Festival, KnowsThePointsAfterThePhoneHasSlept) {
  PlayedGame game;
  game.server.Do([&] {
    // Milliseconds since 1970: 20,000 days and 15 hours, and 15:00 UTC is midnight in Seoul. The
    // LL suffix keeps the product from overflowing an int. The test begins 700 seconds before that
    // midnight, so the sleep of 1000 seconds below runs past it.
    constexpr std::int64_t midnightInSeoul = (20'000LL * 24 + 15) * 3'600'000;
    game.server.Time().SetDate(midnightInSeoul - 700'000);
    game.server.World().orders.patience = 2000;
  });
  game.EnterCity();
  auto points = [&] {
    game.Tap("festival");
    EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CBTEvent); }));
    game.Frames(2);
    return game.Read("points of the day");
  };
  EXPECT_EQ(points(), "0/300");
  game.server.Do([&] { game.server.World().DropConnections(); });
  // One single frame of 1000 seconds stands for the sleep, with the event screen still open.
  game.Frame(1000);
  game.Pass(10);
  // Read before the screen is closed, to compare what it shows after waking with what a newly
  // opened one shows.
  auto known = game.Read("points of the day");
  game.PressBackKey();
  game.Frames(2);
  EXPECT_EQ(known, points()) << "as it reads when it is opened again";
}

TEST(ContentsGates, ShowTheirGameWithoutStoppingThePlayer) {
  PlayedGame game;
  game.EnterCity();
  auto& player = game.See("Player");
  auto stand = [&](const Engine::Vector3& place) {
    player.Get<Game::CharacterObjectDefault>()->GetMovement()->MoveSimpleByPosition(place);
  };
  // A place away from the gates. Returning there must close the popup before the next gate is
  // tried.
  auto before = player.Position();
  struct {
    const char *gate, *name;
    bool hasRanking;
  } gates[] = {{"Gate_Racing", "Race track", false}, {"Gate_Basketball", "Basketball court", true}};
  for (auto [gate, name, hasRanking] : gates) {
    stand(game.See(gate).Position());
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::ContentsEnterPopup); }, 5));
    game.Frames(3);
    EXPECT_EQ(game.Read("m_textContentsEnter"), name);
    EXPECT_EQ(game.Sees("m_textRanking"), hasRanking);
    auto start = player.Position();
    game.HoldKey('w');
    game.Pass(0.3);
    EXPECT_GT((player.Position() - start).Length(), 0.5f);
    // Released before the player is put back, so that they do not walk on from there.
    game.ReleaseKey('w');
    stand(before);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }, 5));
  }
}
