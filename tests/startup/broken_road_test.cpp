/*
 * Breaks one thing at a time, such as the service, the download, content files, connections or
 * saved data, and plays the game to see what the player is told and where it leads. Most tests arm
 * the trouble on the test server, drive the game until a notice appears, and compare its text.
 * Tests whose files must be damaged before the game starts build their own device and game instead
 * of using the fixture.
 */
#include <gtest/gtest.h>

#include "core/runtime_setting.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/input/played_events.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "game/startup/account_manager.h"
#include "net/connection_manager.h"
#include "net/schema/packet.h"
#include "server/http_server.h"
#include "server/room.h"
#include "support/damaged_content.h"
#include "support/match.h"
#include "support/own_assets.h"
#include "ui/ui_ids.h"

using Tavi::UIUserType;

namespace {

// Whatever breaks, the player must read what has happened, and be able to go on.
class BrokenRoad : public testing::Test {
 protected:
  // Keeps the errors that are provoked here out of the log. `game` is a member, so it is already
  // built when this runs, and it is destroyed only after the destructor has turned the log on
  // again.
  BrokenRoad() { Engine::Log::SetEnabled(false); }
  ~BrokenRoad() override { Engine::Log::SetEnabled(true); }

  void ExpectTitleAfterOk() {
    game.Tap("buttonOk");
    EXPECT_TRUE(game.WaitUntil([&] { return !game.Sees("buttonOk"); }));
    game.ReachTitle();
    EXPECT_TRUE(game.Sees("buttonStart"));
  }
  void LoseConnections() {
    game.server.Do([&] { game.server.World().DropConnections(); });
  }
  bool IsInWorld() { return Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World); }

  PlayedGame game;
};

}  // namespace

TEST_F(BrokenRoad, WithoutAServerTheGameStartsAgain) {
  Tavi::LiveSetting::Instance()->SetServiceUrl("http://127.0.0.1:1/service");
  EXPECT_EQ(game.WaitForNotice(), "Can't sign in: Please try once more. The game will restart. (51)");
  // The address must be right again before the tap on OK, because the restarted game needs the
  // service to reach the title.
  Tavi::LiveSetting::Instance()->SetServiceUrl(game.server.Url() + "/service");
  ExpectTitleAfterOk();
}

TEST_F(BrokenRoad, MaintenanceEndsTheGame) {
  game.server.Do([&] { game.server.service.isMaintained = true; });
  EXPECT_EQ(game.WaitForNotice(), "Maintenance: We're tidying up the city. Please come back a little later.");
  game.Tap("buttonOk");
  game.Frames(2);
  EXPECT_TRUE(Engine::Application::Current().IsQuitting());
}

TEST_F(BrokenRoad, AnOldAppIsSentToTheStore) {
  game.server.Do([&] { game.server.service.needsUpdate = true; });
  EXPECT_EQ(game.WaitForNotice(), "A new version is out: Please update the app to keep playing.");
  game.Tap("buttonOk");
  game.Frames(2);
  EXPECT_EQ(Engine::Application::Current().OpenedUrls().size(), 1u);
  EXPECT_TRUE(game.Sees("buttonOk")) << "for who comes back without the new version";
}

TEST_F(BrokenRoad, ABrokenDownloadGoesOnAfterARestart) {
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonYes"); }));
  // Armed only when the question is on screen, so that the next answer to be cut short is the
  // download and not an earlier request.
  game.server.Http().BreakNextAfter(100);
  game.Tap("buttonYes");
  EXPECT_EQ(game.WaitForNotice(), "Download stopped: The game will restart and go on from where it stopped.");
  ExpectTitleAfterOk();
}

TEST(BrokenTable, IsNamed) {
  DamagedContent content("DesignData/vehicle_data.csv", "id,speed\n1,2\n");
  PlayedGame game(content.device);
  game.ReachTitle();
  auto notice = game.WaitForNotice();
  EXPECT_TRUE(notice.starts_with("Something's wrong with the data: The game will restart.")) << notice;
  EXPECT_NE(notice.find("vehicle_data: "), std::string::npos) << notice;
}

TEST(BrokenWorld, LeadsBackToTheTitle) {
  // The game is declared after the content it runs on, so in each round it is destroyed first.
  for (auto file : {"Scene/City/City.scene.json", "Scene/City/City_Env.scene.json", "Player/UserName.json"}) {
    DamagedContent content(file);
    PlayedGame game(content.device);
    game.ReachTitle();
    game.SignIn();
    EXPECT_NE(game.WaitForNotice().find("(103)"), std::string::npos) << file;
    game.Tap("buttonOk");
    game.Frames(5);
    game.ReachTitle();
    EXPECT_TRUE(game.Sees("buttonStart")) << file;
  }
}

// The files are damaged in different ways: a misspelt class, text in place of a number, a file cut
// short, a missing field, a missing comma. The log must name the three that are checked for while
// the server is populated. Then the city must open with three buildings missing and the others in
// place.
TEST(BrokenAssets, LeaveTheCityOpen) {
  OwnAssets assets;
  assets.Change("Building/1/1.json", "\"BoxCollider\"", "\"BoxColider\"");
  assets.Change("Building/6/6.json", "[4.9, 4.6,", "[4.9, \"4.6\",");
  assets.Write("Building/7/7.json", "half a fi");
  assets.Change("Scene/City/Seats.json", ", \"rotation\": [0, 220, 0]", "");
  assets.Change("Scene/City/ResidentFloors.json", "[714003, -5", "[714003 -5");
  assets.Change("LifeStyle/Drawing/Pictures/house.json", "[0, 46]", "[0, \"46\"]");
  std::string log;
  auto before = Engine::Log::SetHandler([&](auto, auto& line) { log += line + "\n"; });
  auto device = std::make_shared<Device>(assets.folder);
  device->server->Populate();
  // The handler writes to the local `log`, so the former one is put back as soon as the lines are
  // collected.
  Engine::Log::SetHandler(before);
  for (auto file : {"Seats.json", "ResidentFloors.json", "house.json"})
    EXPECT_NE(log.find(file), log.npos) << file << " isn't named:\n" << log;

  Engine::Log::SetEnabled(false);
  PlayedGame game(device);
  game.EnterCity();
  EXPECT_TRUE(game.Shows(UIUserType::CityMain));
  EXPECT_TRUE(game.Sees("corner shop")) << "only the broken buildings are missing";
  for (auto building : {"cottage", "café", "studio"}) EXPECT_FALSE(game.Sees(building)) << building;
  Engine::Log::SetEnabled(true);
}

TEST_F(BrokenRoad, ARefusedPlayerMayTryAgain) {
  constexpr int serverFull = 2;
  game.server.Do([&] { game.server.service.loginResult = serverFull; });
  game.ReachTitle();
  game.SignIn();
  EXPECT_EQ(game.WaitForNotice(), "Notice: Server is full! Please try again later.");
  // Set before the tap, because OK itself starts the next attempt.
  game.server.Do([&] { game.server.service.loginResult = 1; });
  game.Tap("buttonOk");
  EXPECT_TRUE(game.WaitForCity()) << "it tries again by itself";
}

TEST_F(BrokenRoad, AnUnknownAnswerRestartsTheGame) {
  game.server.Do([&] { game.server.service.loginResult = 77; });
  game.ReachTitle();
  game.SignIn();
  EXPECT_EQ(game.WaitForNotice().find("Can't sign in"), 0u);
  ExpectTitleAfterOk();
}

// Puts a finger on the stick and never lifts it, then cuts the connection. Two changes are
// expected, the loss and the new connection. The position is taken after that, so the last check
// proves that the held finger still moves the player, by more than 4 units in one second.
TEST_F(BrokenRoad, ALostConnectionIsRestoredUnnoticed) {
  game.EnterCity();
  int notices = 0;
  auto counting = Tavi::ConnectionManager::Instance().Changed.Observe().Subscribe([&] { ++notices; });
  auto stick = game.See("stick area").Rect()->WorldRect().Center();
  Engine::Played::Touch(Engine::WindowEventKind::TouchDown, stick);
  Engine::Played::Touch(Engine::WindowEventKind::TouchMove, stick + Engine::Vector2{0, 100});
  game.Pass(0.1);
  LoseConnections();
  EXPECT_TRUE(game.WaitUntil([&] { return notices == 2; })) << "one at once, one for the new connection";
  EXPECT_TRUE(IsInWorld());
  EXPECT_TRUE(game.Shows(UIUserType::CityMain));
  auto place = game.See("Player").Position();
  game.Pass(1);
  EXPECT_GT((game.See("Player").Position() - place).Length(), 4) << "with the finger still on the stick";
}

TEST_F(BrokenRoad, AChatThatDoesNotAnswerInTimeIsConnectedAgain) {
  // Given before the player enters, so that it meets the first attempt to verify the chat. The
  // city opens without the chat, which is verified on a later attempt.
  game.server.Do([&] { game.server.Chat().orders.ignoreNext = int(Packet::PacketCode::UserChatConnectVerifyClient); });
  game.EnterCity();
  auto isHeard = [] { return Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::Chatting); };
  EXPECT_FALSE(isHeard());
  EXPECT_TRUE(game.WaitUntil(isHeard, 15));
}

TEST_F(BrokenRoad, AConnectionThatStaysLostLeadsToTheTitle) {
  game.EnterCity();
  // Must come before the loss, or the game could reconnect first.
  game.server.Do([&] { game.server.World().orders.refusesReconnection = true; });
  LoseConnections();
  EXPECT_EQ(game.WaitForNotice(), "Signed out: Please sign in again to go on.");
  game.server.Do([&] { game.server.World().orders.refusesReconnection = false; });
  ExpectTitleAfterOk();
}

// Both rounds share the device but not the game, so what the second one knows about the player
// comes from the device or its server. It taps the start button without signing in, and must end
// up as the same user.
TEST(SecondStart, SignsInByItself) {
  auto device = std::make_shared<Device>();
  int user = 0;
  for (bool first : {true, false}) {
    PlayedGame game(device);
    game.ReachTitle();
    first ? game.SignIn() : game.Tap("buttonStart");
    ASSERT_TRUE(game.WaitForCity());
    int now = Game::AccountManager::Instance().UserIdx;
    if (first) user = now;
    EXPECT_EQ(now, user);
  }
}

// The inner block ends the first game in the middle of the match, while the copied pointer keeps
// the device alive for the second. The first wait checks for null, as there is no match until it
// has loaded; the second relies on that.
TEST(SecondStart, LeadsBackIntoAMatchAgainstBots) {
  std::shared_ptr<Device> device;
  {
    PlayedMatch match;
    match.WaitForPlay();
    device = match.device;
  }
  PlayedGame game(device);
  game.ReachTitle();
  game.Tap("buttonStart");
  ASSERT_TRUE(game.WaitUntil([] { return PlayedMatch::Match() && PlayedMatch::Match()->GetMatchPlayer(); }, 60));
  ASSERT_TRUE(game.WaitUntil([] { return PlayedMatch::Match()->isAiPlayerEnabled; }, 60));
  EXPECT_FALSE(game.Sees("UILoading"));
}

TEST(SecondStart, SurvivesDamagedFiles) {
  auto device = std::make_shared<Device>();
  // This temporary game ends with the statement, so its files are written and no longer in use
  // when they are overwritten.
  PlayedGame(device).EnterCity();
  int damaged = 0;
  for (auto& file : std::filesystem::recursive_directory_iterator(device->folder / "data"))
    if (file.is_regular_file()) {
      Engine::WriteFile(file.path(), "half a fi");
      ++damaged;
    }
  // Without any saved file, the rest would pass without testing anything.
  EXPECT_GT(damaged, 0);
  Engine::Log::SetEnabled(false);
  PlayedGame game(device);
  game.EnterCity();
  EXPECT_TRUE(game.Shows(UIUserType::CityMain));
  Engine::Log::SetEnabled(true);
}

TEST(SlowConnection, SingleBytesAreEnough) {
  PlayedGame game;
  // The world server's packets now arrive split at every byte, even within a number, so the client
  // has to gather the pieces before it reads.
  game.server.Do([&] { game.server.World().orders.pieceSize = 1; });
  game.EnterCity();
  EXPECT_TRUE(game.Shows(UIUserType::CityMain));
}
