#include <gtest/gtest.h>

#include "core/category_log_handler.h"
#include "core/report_client.h"
#include "core/runtime_setting.h"
#include "engine/application.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/log.h"
#include "game/world/world_manager.h"
#include "net/connection_manager.h"
#include "net/schema/character.h"
#include "net/schema/drawing.h"
#include "net/schema/housing.h"
#include "net/schema/types.h"
#include "net/waiting_overlay.h"
#include "server/features/people.h"
#include "server/room.h"
#include "shop/customer.h"
#include "support/game.h"
#include "support/own_assets.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using Engine::Observable;
using Tavi::UISystemType;
using Tavi::UserReport;
using Tavi::UserReportPtr;

namespace {

// Answers at once unless isSlow is set, and with a failure when isUp is false. Both are read at
// the moment of sending, so a test can set them at any time before.
struct Service : Tavi::IReportClient {
  void Configure(const Limits&, bool) override {}
  Observable<bool> Ping(const std::string&, const std::string&) override { return Observable<bool>::Return(true); }
  void TakeScreenshot(int, int) override {}
  Observable<UserReportPtr> CreateReport() override {
    auto report = std::make_shared<UserReport>();
    report->DeviceMetadata = {{"Platform", "Android"}, {"Version", "12"}};
    return Observable<UserReportPtr>::Return(report);
  }
  Observable<bool> Send(UserReportPtr report, std::function<void(float)> progress) override {
    // Kept before the answer is known, so reports whose sending fails are in the list as well.
    sent.push_back(report);
    progress(0.5f);
    auto answer = Observable<bool>::Return(isUp);
    return isSlow ? answer.Delay(1) : answer;
  }
  void Update(bool, bool) override {}

  std::vector<UserReportPtr> sent;
  bool isUp = true, isSlow = false;
};

class Report : public testing::Test {
 protected:
  // The service is declared before the game, so it exists when the game starts, and it is put in
  // place before the city can log anything.
  Report() {
    Tavi::SetReportClient(service);
    game.EnterCity();
  }
  // Logs an unexpected error, and returns whether the game offers to report it.
  bool Breaks(const char* message) {
    Engine::Log::Error(message);
    // A question that is already open counts too, so a test has to close or cover it before it can
    // learn anything from a second call.
    return game.WaitUntil([&] { return game.Shows(UISystemType::PopupYesOrNo); }, 1);
  }
  void OpenForm(const char* message) {
    ASSERT_TRUE(Breaks(message));
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("submit"); }));
    game.Frames(2);
  }
  void Fill(const char* field, const char* text) {
    game.Tap(field);
    game.Type(text);
    game.Frame();
  }
  // The button is always there once the form is open, so tests ask whether it reacts and not
  // whether it is seen.
  bool MaySubmit() { return game.See("submit").Get<Engine::Button>()->IsInteractable(); }

  std::shared_ptr<Service> service = std::make_shared<Service>();
  PlayedGame game;
};

}  // namespace

// The fountain's error comes while the first question is open and is not asked about, so it may
// still be asked about later. The two lamps differ only in their number and count as the same
// error, so the second opens nothing.
TEST_F(Report, OneQuestionAtATime) {
  ASSERT_TRUE(Breaks("lamp 9 is out"));
  Engine::Log::Error("the fountain is dry");
  game.Frames(3);
  game.Tap("buttonNo");
  game.Frames(3);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain)) << "the second error asked too";
  EXPECT_FALSE(Breaks("lamp 10 is out")) << "the player has read this one";
  EXPECT_TRUE(Breaks("the fountain is dry"));
  EXPECT_TRUE(service->sent.empty());
}

// The screen writes the same error each time that it shows itself.
TEST(ReportOfATypingError, LetsPlayersLeaveTheWorkbench) {
  OwnAssets assets;
  // The changed text asks for a second value where there was only a first, which makes an error
  // each time it is filled in. The table must be changed before the device is made from the
  // folder.
  assets.ChangeTable("ui_string", "Level {0}", "Level {1}");
  PlayedGame game(std::make_shared<Device>(assets.folder));
  game.EnterCity();
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UISystemType::PopupYesOrNo); }, 2));
  // Having answered once, the player must be able to open the workbench and leave it, although the
  // error is written again.
  game.Tap("buttonNo");
  ASSERT_TRUE(game.WaitForCity());
  Use(game, game.On("workbench").See("way to the workbench"), 1.5f);
  ASSERT_TRUE(game.Shows(Tavi::UIUserType::Craft));
  game.PressBackKey();
  game.Pass(0.5);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain));
}

TEST_F(Report, NoQuestionCoversAnotherPopup) {
  auto& screens = Tavi::UIManager::Instance();
  std::string answers;
  screens.ShowPopupYesOrNo("Buy", "it?").Subscribe([&](bool yes) { answers += yes ? "yes" : "no"; });
  game.Frames(2);
  // The question seen here is the one about buying, which is open already. The text checked next
  // proves that no report has taken its place.
  EXPECT_TRUE(Breaks("first"));
  EXPECT_EQ(game.Read("textContent"), "it?");
  screens.ShowPopupNotice("Lost", "Come back later").Subscribe();
  game.Frames(2);
  EXPECT_FALSE(Breaks("second")) << "the question beneath can't come up again";
  EXPECT_TRUE(game.Shows(UISystemType::PopupNotice));
  // Neither popup was answered by the way, so the question about buying is still waiting for its
  // player.
  EXPECT_EQ(answers, "");
}

// The notice comes when the loading screen beneath the question has already gone.
TEST_F(Report, NoQuestionCoversTheNoticeThatAWorldCannotBeEntered) {
  auto& worlds = Game::WorldManager::Instance();
  worlds.ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UILoading"); }));
  // The question has to be open above the loading screen before the change of worlds fails.
  ASSERT_TRUE(Breaks("first"));
  worlds.ShowChangeError();
  game.Frames(2);
  EXPECT_TRUE(game.CanTap("buttonOk"));
}

// Closing and opening the rooms at once cuts the connections but lets the game come back. The
// second round checks that a connection that was made anew can be lost just as quietly.
TEST_F(Report, LostConnectionsOpenNoQuestion) {
  for (int i = 0; i < 2; ++i) {
    game.server.Do([&] {
      for (auto* room : {&game.server.World(), &game.server.Chat()}) {
        room->SetReachable(false);
        room->SetReachable(true);
      }
    });
    game.Pass(3);
    EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain));
    EXPECT_TRUE(Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World));
  }
}

TEST_F(Report, NewClothesAndRefusedRequestsOpenNoQuestion) {
  // No costume has this number, as the error that is looked for in the log below confirms.
  constexpr int unknown = 399'999;
  game.server.Populate();
  game.Pass(1);
  game.server.Do([&] {
    for (auto& person : game.server.Get<Server::People>().All())
      for (auto& session : game.server.World().Sessions())
        session->Send([&](Tavi::PacketBuilder& builder) {
          std::vector<int> costumes{unknown};
          return Packet::CreateCharacterStyleChangeServerNotifyDirect(builder, person->userIndex, &costumes);
        });
    // Refuses each stroke with an answer of false, unlike a server that stays silent.
    game.server.World().On<Packet::PictureDrawingClient>([](auto& session, auto&) {
      session.Send([](auto& builder) { return Packet::CreatePictureDrawingServer(builder, false); });
    });
  });
  game.Pass(1);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain));
  for (auto* button : {"menu", "buttonLifeStyle", "buttonDrawing", "buttonNew"}) {
    game.Tap(button);
    game.Pass(1);
  }
  // Draws a line, which makes the game send the stroke that gets refused.
  game.Drag({600, 400}, {700, 460});
  game.Pass(1);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::Drawing));
  auto log = Tavi::Analysis::CategoryLogHandler::Instance().ReadFile();
  for (auto* error : {"costume_data lacks 399999", "PictureDrawingServer response error!"})
    EXPECT_NE(log.find(error), log.npos) << "developers still learn of it";
}

TEST_F(Report, NewFurnitureOnAnothersFloorOpensNoQuestion) {
  constexpr int cafe = 2;
  // The shift puts the building above the lower 16 bits and the 1 goes into them: 2 << 16 is
  // 131072, and with the 1 it becomes 131073.
  Game::WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::BuildingServer, cafe << 16 | 1);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::BuildingMain); }));
  game.server.Do([&] {
    // Again a number that the tables don't have, this time for a piece of furniture.
    std::vector<Packet::FurniturePosInfo> unknown{{799'999, 1, 0, 0, 0, 0}};
    for (auto& session : game.server.World().Sessions())
      session->Send([&](Tavi::PacketBuilder& builder) {
        return Packet::CreateBuildingChangeWarpRequestServerNotifyDirect(builder, nullptr, nullptr, &unknown);
      });
  });
  game.Pass(1);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::BuildingMain));
}

// Waiting for a connection may last longer than the world in which it began.
TEST_F(Report, WaitingFromOneWorldToTheNextOpensNoQuestion) {
  Tavi::WaitingOverlay waiting;
  // Kept only to be compared. The new world brings its own manager, and a different address shows
  // that the change has happened.
  auto before = &Tavi::UIManager::Instance();
  Game::WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
  ASSERT_TRUE(game.WaitUntil([&] {
    return &Tavi::UIManager::Instance() != before && game.Shows(Tavi::UIUserType::CityMain) && !game.Sees("UILoading");
  }));
  // The waiting began under the old manager and ends under the new one, which must not be logged
  // as an error that asks for a report.
  waiting.Back();
  game.Pass(1);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain));
}

TEST(ReportAtTheStart, AFailedSignInOnlyShowsItsNotice) {
  PlayedGame game;
  game.ReachTitle();
  // Set only at the title, so the start and the download have succeeded and the sign-in is the
  // first to find nobody there.
  Tavi::LiveSetting::Instance()->SetServiceUrl("http://127.0.0.1:1/service");
  game.SignIn();
  EXPECT_EQ(game.WaitForNotice(), "Can't sign in: Please try once more. The game will restart. (54)");
  // Gives a question about the same failure the time to appear, if there were one, before the
  // notice is checked again.
  game.Frames(10);
  EXPECT_TRUE(game.Shows(UISystemType::PopupNotice));
}

TEST(ReportAtTheStart, AQuestionDuringTheDownloadLetsPlayersIn) {
  PlayedGame game;
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonYes"); }));
  game.Tap("buttonYes");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::Download); }));
  Engine::Log::Error("the fountain is dry");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UISystemType::PopupYesOrNo); }));
  // The download goes on beneath the open question until the title is there. The answer must then
  // leave the title free to be tapped.
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonStart"); }));
  game.Tap("buttonNo");
  game.Frames(2);
  EXPECT_TRUE(game.CanTap("buttonStart"));
}

TEST(ReportAtTheStart, ItsCategoriesAreInThePlayersLanguage) {
  PlayedGame game;
  // The language is set before the title is reached, so that the game starts with it and the form
  // is filled with Korean names.
  Engine::Application::Current().SetCulture("ko");
  game.ReachTitle();
  Engine::Log::Error("the fountain is dry");
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonYes"); }));
  game.Tap("buttonYes");
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("category"); }));
  EXPECT_EQ(game.On("category").Read("text"), "버그");
  game.Tap("category");
  game.Frame();
  EXPECT_TRUE(game.CanTap("다른 플레이어"));
}

TEST_F(Report, TellsWhatHappened) {
  OpenForm("the fountain is dry");
  // The button has to stay locked until both fields have a text, so it is checked after each of
  // them.
  EXPECT_FALSE(MaySubmit());
  Fill("summary", "No water");
  EXPECT_FALSE(MaySubmit());
  Fill("description", "I only looked at it");
  EXPECT_TRUE(MaySubmit());
  game.Tap("submit");
  game.Frames(3);
  ASSERT_EQ(service->sent.size(), 1u);
  auto& report = *service->sent[0];
  EXPECT_EQ(report.Summary, "No water");
  // Two entries of the metadata are joined by a dot, the names as well as the values: Platform and
  // Version become Platform.Version, with Android.12 as its value.
  EXPECT_EQ(report.Dimensions.front(), std::pair(std::string("Platform.Version"), std::string("Android.12")));
  std::string names;
  for (auto& [name, value] : report.Fields) names += name + " ";
  EXPECT_EQ(names, "Category Description ServiceMode Message BuildNumber CallStack ");
  // Message is the fourth of the names listed above, hence index 3.
  EXPECT_EQ(report.Fields[3].second, "the fountain is dry");
  EXPECT_NE(report.Attachments.at(0).content.find("the fountain is dry"), std::string::npos) << "the log";
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain));
}

TEST_F(Report, AFailedSendIsShown) {
  service->isUp = false;
  OpenForm("no wind");
  Fill("summary", "a");
  Fill("description", "b");
  game.Tap("submit");
  game.Frames(2);
  EXPECT_TRUE(game.Sees("failed"));
  // The message about the failure goes away by itself, and the player is back in the city without
  // another tap.
  game.Pass(11);
  EXPECT_FALSE(game.Sees("failed"));
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain));
}

TEST_F(Report, ANoticeThatComesDuringSendingLeadsBackToTheCity) {
  service->isSlow = true;
  OpenForm("the fountain is dry");
  Fill("summary", "No water");
  Fill("description", "I only looked at it");
  game.Tap("submit");
  game.Frames(2);
  Tavi::UIManager::Instance().ShowPopupNotice("", "The market opens").Subscribe();
  // The answer takes 1, so the sending ends while the notice still covers the form. Closing the
  // notice must not bring the form back.
  game.Pass(2);
  game.Tap("buttonOk");
  game.Frames(2);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain)) << "the form's screen stays, and the player can't walk";
}

TEST_F(Report, TheConsoleComesUpWithErrors) {
  auto* console = Tavi::Analysis::CategoryLogHandler::Instance().RuntimeLogger();
  ASSERT_TRUE(console);
  console->EnqueueLog(Engine::LogType::Warning, "a warning");
  // The condition never holds, so this lets the whole 1.5 go by. A warning alone must not open the
  // console in that time.
  game.WaitUntil([] { return false; }, 1.5);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain));
  console->EnqueueLog(Engine::LogType::Error, "PacketHandler.ScheduleHeartBeat: critical timeout");
  console->EnqueueLog(Engine::LogType::Error, "an error");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UISystemType::RuntimeDebugLogger); }, 2));

  Tavi::UIManager::Instance().ShowPopupNotice("", "lies over it").Subscribe();
  // These arrive while a notice covers the console, and must be added to it all the same.
  for (auto* text : {"another", "the last"}) console->EnqueueLog(Engine::LogType::Error, text);
  game.Pass(1.5);
  game.Tap("buttonOk");
  game.Frames(2);
  std::vector<std::string> lines;
  for (auto* line : game.See("m_pivot").GetAllInTree<Engine::Text>()) lines.push_back(line->GetText());
  // The warning from before the console opened is kept, and the order is that of arrival. The line
  // about the heartbeat is left out although it was logged as an error.
  EXPECT_EQ(lines, (std::vector<std::string>{"a warning", "an error", "another", "the last"}));
  game.Tap("m_reportButton");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Sees("submit"); }));
}
