// On the way from the title into the city, something goes wrong: each time one frame later. The player must read what
// has happened, and get into the city by tapping only what the screen offers.
#include <gtest/gtest.h>

#include "core/scene_startup.h"
#include "engine/log.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "server/accounts.h"
#include "server/features/queue.h"
#include "server/room.h"
#include "support/game.h"
#include "ui/ui_ids.h"

namespace {

using Trouble = void (*)(PlayedGame&);

// On the way into the city, there are pauses in which nothing changes. With longer frames, the test tries fewer moments
// of each pause.
constexpr double LongFrame = 0.1;

void ThrowOut(PlayedGame& game) {
  game.server.Do([&] { game.server.World().SendAllToTitle(); });
}
void Restart(PlayedGame&) { Tavi::SceneStartup::RestartGame(); }
void BreakLines(PlayedGame& game) {
  game.server.Do([&] {
    game.server.World().DropConnections();
    game.server.Chat().DropConnections();
  });
}
void SendHome(PlayedGame& game) {
  game.server.Do([&] {
    for (auto& session : game.server.World().Sessions()) Server::Queue::SendHome(*session);
  });
}
void Sleep(PlayedGame& game) { game.Frame(100); }

class WayOn : public testing::Test {
 protected:
  WayOn() { Engine::Log::SetEnabled(false); }
  ~WayOn() override { Engine::Log::SetEnabled(true); }

  bool IsInCity() { return game.Shows(Tavi::UIUserType::CityMain) && !game.Sees("UILoading"); }
  // Taps whatever leads on, until the player is in the city. Unless `wantsTitle`, a player who gets back to the title
  // must have read why.
  bool GetsOn(bool wantsTitle) {
    bool hasRead = false, wasAtTitle = false;
    return game.WaitUntil(
        [&] {
          wasAtTitle |= game.CanTap("buttonStart");
          hasRead |= game.CanTap("buttonOk");
          EXPECT_TRUE(hasRead || wantsTitle || !wasAtTitle) << "at the title without a word";
          for (auto* button : {"buttonOk", "buttonStart", "buttonListen"})
            if (game.CanTap(button)) {
              game.Tap(button);
              return false;
            }
          return IsInCity() && (wasAtTitle || !wantsTitle);
        },
        120);
  }

  PlayedGame game;
};

class AnyMoment : public WayOn, public testing::WithParamInterface<std::pair<const char*, Trouble>> {};

}  // namespace

TEST_P(AnyMoment, ThePlayerGetsOn) {
  auto trouble = GetParam().second;
  game.EnterCity();
  for (int frames = 0;; ++frames) {
    Tavi::SceneStartup::RestartGame();
    game.Frames(5);
    game.ReachTitle();
    game.Tap("buttonStart");
    game.Frames(frames, LongFrame);
    bool isThere = IsInCity();
    trouble(game);
    ASSERT_TRUE(GetsOn(trouble == Restart)) << "after " << frames << " frames";
    if (isThere) break;
  }
}
INSTANTIATE_TEST_SUITE_P(Each, AnyMoment,
                         testing::Values(std::pair("ThrownOut", &ThrowOut), std::pair("Restart", &Restart),
                                         std::pair("BrokenLines", &BreakLines), std::pair("Sleep", &Sleep)),
                         [](auto& info) { return info.param.first; });

// A player who returns to a match that is over is sent back to the city, either on arrival or at any moment before.
TEST_F(WayOn, LeadsFromAMatchThatIsOver) {
  game.EnterCity();
  int user = Game::ModelManager::Instance().GetUserModel().UserIdx;
  for (int frames = 0, hasHeard = false; !hasHeard; ++frames) {
    game.server.Do([&] {
      game.server.Users().Find(user)->home = {{Packet::ServerTypeEnum::ContentsServer, 99},
                                              {Packet::ContentsType::Basketball}};
    });
    Tavi::SceneStartup::RestartGame();
    game.Frames(5);
    game.ReachTitle();
    game.Tap("buttonStart");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UILoadingBasketBall"); }));
    game.Frames(frames, LongFrame);
    hasHeard = game.Shows(Tavi::UISystemType::PopupNotice);
    SendHome(game);
    ASSERT_TRUE(GetsOn(false)) << "after " << frames << " frames";
  }
}

TEST_F(WayOn, LeadsHomeOnlyAfterATapEvenIfThePlayerIsSentThereTwice) {
  game.EnterCity();
  for (int i = 0; i < 2; ++i) {
    SendHome(game);
    ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonOk"); }));
  }
  game.Pass(2);
  ASSERT_TRUE(game.CanTap("buttonOk")) << "the player is still reading";
  EXPECT_TRUE(GetsOn(false));
}
