/*
 * Checks where a log line ends up: on the console, in the log file or in a question to the player.
 * The fixture fixes the clock, puts a recording handler in place of the outer one and offers a
 * reporter that collects its messages. Begin then starts the category handler on top of that, so
 * preferences and old files have to be prepared before it. Questions are read after a frame, while
 * the console and the file are not. The last test lets handlers come and go while another thread
 * logs.
 */
#include "core/category_log_handler.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "core/debugger.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/local_time.h"
#include "engine/preferences.h"
#include "support/test_app.h"
#include "support/test_folder.h"

using namespace Tavi;
using namespace Tavi::Analysis;

namespace {

struct Question : IReporter {
  void ShowPopup(const std::string& message, const std::string&) override { asked += message + ";"; }
  std::string asked;
};

struct LogTest : testing::Test {
  LogTest() {
    std::filesystem::create_directories(folder / "data/Log");
    Engine::Application::Current().SetFolders(folder / "data", folder / "cache");
    // The fixed time makes names and prefixes predictable: the file is named 2026_3_9_7_9_3 and a
    // line begins with 2026_3_9_7_9_3_5, both without leading zeros.
    Engine::LocalTime::SetSource([] { return Engine::LocalTime{2026, 3, 9, 7, 9, 3, 5}; });
    outside = Engine::Log::SetHandler([this](Engine::LogType, const std::string& text) { console += text + ";"; });
  }
  ~LogTest() override {
    // The outer handler is set last, so that no later log line reaches the lambda above, which
    // holds `this`.
    CategoryLogHandler::Instance().UnInitialize();
    Engine::Log::SetHandler(outside);
  }
  void Begin() {
    CategoryLogHandler::Instance().Initialize([] { return true; }, [this] { return &question; });
  }

  TestFolder folder;
  TestApp game;
  Question question;
  std::string console;
  Engine::Log::Handler outside;
};

}  // namespace

TEST_F(LogTest, CategoriesThatAreOffStayOffTheConsole) {
  // 29 is 11101 in binary, so the cleared bit is the one with value 2.
  Engine::Preferences::Current().SetInt("LogCategoryState", 29);  // all but TCP
  Begin();
  Debugger::Warning(LogCategory::TCP, "quiet");
  Debugger::Warning(LogCategory::Web, "loud");
  Debugger::Error(LogCategory::TCP, "broken");
  Engine::Log::Info("[[Nothing]] plain");
  // The TCP error is missing here because its category is off, but it still opens a question and
  // is written to the file. A tag that names no category passes unfiltered.
  EXPECT_EQ(console, "[[Web]] loud;[[Nothing]] plain;");
  game.Frame();
  EXPECT_EQ(question.asked, "[[TCP]] broken;");
  auto text = CategoryLogHandler::Instance().ReadFile();
  // The file begins with the error although the Web warning came before it: that warning went to
  // the console only.
  EXPECT_TRUE(text.starts_with("[2026_3_9_7_9_3_5] [Error] [[TCP]] broken\n")) << text;
  EXPECT_EQ(text.find("quiet"), text.npos);
  Debugger::Error(LogCategory::TCP, "again");
  EXPECT_NE(CategoryLogHandler::Instance().ReadFile().find("again"), text.npos) << "reading doesn't end the writing";
}

TEST_F(LogTest, KnownErrorsOpenNoQuestion) {
  Begin();
  // The messages vary in numbers, host and a leading category, so they can't be recognized by
  // comparing whole texts.
  for (auto* message :
       {"PacketHandler.ScheduleHeartBeat: critical timeout(40)", "TcpClient.Connect: city:7 Network is unreachable",
        "[[Default]] TcpClient.OnReadOtherThread: readBytes is zero", "TcpClient.Write: city:7 disconnected"})
    Engine::Log::Error(message);
  game.Frame();
  EXPECT_EQ(question.asked, "");
}

TEST_F(LogTest, WhatOnlyDevelopersCanMendIsLoggedWithoutAQuestion) {
  Begin();
  Debugger::Error(LogCategory::Default, "Can't find appearance : 2999");
  game.Frame();
  EXPECT_EQ(question.asked, "");
  EXPECT_EQ(console, "[[Default]] Can't find appearance : 2999;");
}

TEST_F(LogTest, FilesAreKeptForAWeek) {
  // At the fixed time of March 9, 7:09:03, the first file is eight days and a second old and goes.
  // The second is six days and some hours old and stays. A name without a date is left alone.
  for (auto* name : {"2026_3_1_7_9_2_zundLogs.txt", "2026_3_3_0_0_0_zundLogs.txt", "notes_of_mine.txt"})
    Engine::WriteFile(folder / "data/Log" / name, "x");
  Begin();
  auto exists = [&](const char* name) { return std::filesystem::exists(folder / "data/Log" / name); };
  EXPECT_FALSE(exists("2026_3_1_7_9_2_zundLogs.txt"));
  EXPECT_TRUE(exists("2026_3_3_0_0_0_zundLogs.txt"));
  EXPECT_TRUE(exists("notes_of_mine.txt"));
  EXPECT_TRUE(exists("2026_3_9_7_9_3_zundLogs.txt"));
}

TEST_F(LogTest, WithoutAFolderItStillLogsAndAsks) {
  std::filesystem::remove_all(folder / "data");
  // With a file where the data folder should be, no log file can be created.
  Engine::WriteFile(folder / "data", "no folder");
  Begin();
  Debugger::Error(LogCategory::Web, "broken");
  game.Frame();
  EXPECT_EQ(question.asked, "[[Web]] broken;");
}

// The local server's thread logs while a game ends, and another game may have begun meanwhile.
TEST(LogOfManyGames, EndsWithEachOfThem) {
  TestFolder folder;
  std::atomic<int> heard = 0;
  auto outside = Engine::Log::SetHandler([&](auto, auto&) { ++heard; });
  std::atomic<bool> isOver = false;
  std::thread other([&] {
    while (!isOver) Engine::Log::Error("from elsewhere");
  });
  std::vector<std::unique_ptr<TestApp>> games;
  for (int i = 0; i < 300; ++i) {
    games.push_back(std::make_unique<TestApp>());
    Engine::Application::Current().SetFolders(folder / "data", folder / "cache");
    CategoryLogHandler::Instance().Initialize([] { return true; }, [] { return nullptr; });
    // From the third game on one of three ends each round, at i = 2 the newest, at 3 the oldest,
    // at 4 the middle one, so handlers are removed in another order than they were added.
    if (games.size() == 3) games.erase(games.begin() + i % 3);
  }
  games.clear();
  int before = heard;
  while (heard == before) std::this_thread::yield();  // until the original handler is called again
  // The thread has to be joined before `heard` goes out of scope, because the handler it calls
  // counts there.
  isOver = true;
  other.join();
  Engine::Log::SetHandler(outside);
}
