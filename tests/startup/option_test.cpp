/*
 * Changes options on their screen and checks what becomes of them, in the running game and after a
 * new start. The fixture owns the device and each test plays one or more games on it, so whatever
 * a second game finds must have been kept there. A change of language leads back to the title,
 * where the text of buttonStart tells which language is in use. A full device may delay the saving
 * but must not undo a choice.
 */
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/input/played_events.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "game/startup/account_manager.h"
#include "game/startup/save_data_config.h"
#include "support/full_disk.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using namespace Game;
using Tavi::UIUserType;

namespace {

class Options : public testing::Test {
 protected:
  // Goes through the city and its menu to the options. The game is a parameter because the tests
  // create their games themselves, some of them two in a row.
  static void Open(PlayedGame& game) {
    game.EnterCity();
    game.Tap("menu");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::MainMenu); }));
    game.Frame();
    game.Tap("buttonOption");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::Option); }));
    game.Frames(2);
  }
  static void TapAll(PlayedGame& game, std::initializer_list<const char*> names) {
    for (auto* name : names) {
      game.Tap(name);
      game.Frames(2);
    }
  }

  std::shared_ptr<Device> device = std::make_shared<Device>();
};

}  // namespace

TEST_F(Options, AreKeptOnTheDevice) {
  {
    // The block ends the first game before the second begins, so the values below come from the
    // device and not from memory.
    PlayedGame game(device);
    Open(game);
    EXPECT_EQ(SaveDataConfig::Content()->UserNameVisibility, Tavi::UserNameVisibilityType::ShowAll);
    TapAll(game, {"namesMine", "tabGraphic", "high", "toggleLowFrameRate", "toggleSoftShadow"});
  }
  PlayedGame game(device);
  game.ReachTitle();
  auto& config = *SaveDataConfig::Content();
  EXPECT_EQ(config.UserNameVisibility, Tavi::UserNameVisibilityType::ShowMineOnly);
  EXPECT_EQ(config.GraphicResolution, SaveDataConfig::GraphicResolutionType::High);
  EXPECT_FALSE(config.GraphicLowFrameRate);
  EXPECT_TRUE(config.GraphicSoftShadow);
  // This one was never tapped, and so has to stay off.
  EXPECT_FALSE(config.GraphicBloom);
}

TEST_F(Options, TheLanguageChangesWithARestart) {
  PlayedGame game(device);
  Open(game);
  game.Tap("toggleEnglish");
  game.Frames(5);
  // Tapping the language that is already in use must not restart the game.
  EXPECT_TRUE(game.Shows(UIUserType::Option)) << "it is English already";
  game.Tap("toggleKorean");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonStart"); }));
  EXPECT_EQ(game.Read("buttonStart"), "터치하여 시작");
}

TEST_F(Options, WaitForRoomOnAFullDevice) {
  const std::string warning = "This device is full. Please make some room first.";
  Engine::Log::SetEnabled(false);
  {
    PlayedGame game(device);
    Open(game);
    // Held by a pointer so that the test can make room in the middle of the block, while the first
    // game is still running.
    auto full = std::make_unique<FullDisk>();
    TapAll(game, {"tabGraphic", "toggleBloom"});
    EXPECT_EQ(game.On("UIChattingGMNotice").Read("textMessage"), warning);
    TapAll(game, {"toggleSoftShadow", "tabGame", "toggleKorean"});
    // A graphic option that can't be saved is only mentioned in the small notice above, but for
    // the language the player gets a popup to confirm before the restart.
    EXPECT_EQ(game.WaitForNotice(), "Notice: " + warning);
    game.Tap("buttonOk");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonStart"); }));
    EXPECT_EQ(game.Read("buttonStart"), "터치하여 시작");
    EXPECT_TRUE(SaveDataConfig::Content()->GraphicBloom) << "though the game has started anew";
    // There is room again before the first game ends. The second game then has to find all three
    // choices that were made while the disk was full.
    full = nullptr;
  }
  Engine::Log::SetEnabled(true);
  PlayedGame game(device);
  game.ReachTitle();
  EXPECT_EQ(game.Read("buttonStart"), "터치하여 시작");
  EXPECT_TRUE(SaveDataConfig::Content()->GraphicBloom);
  EXPECT_TRUE(SaveDataConfig::Content()->GraphicSoftShadow);
}

TEST_F(Options, QuickTapsChangeTheLanguageOnce) {
  PlayedGame game(device);
  Open(game);
  // The places are read before the first touch, as the toggles may be gone once the language
  // changes.
  std::vector<Engine::Vector2> points;
  for (auto* toggle : {"toggleKorean", "toggleEnglish", "toggleKorean"})
    points.push_back(game.See(toggle).Rect()->WorldRect().Center());
  // All six events are sent without a frame between them, like taps that are faster than the game.
  // Only the first toggle may count, so the title is Korean.
  for (auto point : points)
    for (auto kind : {Engine::WindowEventKind::TouchDown, Engine::WindowEventKind::TouchUp})
      Engine::Played::Touch(kind, point);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonStart"); }));
  EXPECT_EQ(game.Read("buttonStart"), "터치하여 시작");
}

TEST_F(Options, TheAccountCanBeCopiedAndLeft) {
  PlayedGame game(device);
  Open(game);
  int user = AccountManager::Instance().UserIdx;
  TapAll(game, {"tabAccount", "m_uidCopyButton"});
  EXPECT_EQ(Engine::Application::Current().Clipboard(), std::to_string(user));
  EXPECT_TRUE(game.Sees("m_copiedToastPanel"));
  // The message about the copy has to vanish by itself.
  game.Pass(3.5);
  EXPECT_FALSE(game.Sees("m_copiedToastPanel"));
  // The first round answers no and must keep the account. Only the second, with yes, empties
  // GuestId, and the next start then offers the choice of a guest account.
  TapAll(game, {"m_logoutButton", "buttonNo"});
  EXPECT_NE(AccountManager::Instance().GuestId, "") << "nobody loses an account by one tap";
  TapAll(game, {"m_logoutButton", "buttonYes"});
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonStart"); }));
  game.Tap("buttonStart");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Sees("buttonGuest"); })) << "it asks again who plays";
  EXPECT_EQ(AccountManager::Instance().GuestId, "");
}
