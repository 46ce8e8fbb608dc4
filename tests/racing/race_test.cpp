// From the city's gate through a race, and back.
#include "support/race.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <thread>

#include "engine/application.h"
#include "game/lobby/panel_matching_mode.h"
#include "ui/ui_ids.h"

using Tavi::UIUserType;

TEST(Race, ASwipeDownBoostsAndASwipeUpStops) {
  PlayedRace game;
  game.EnterRace();
  constexpr float enough = 10;
  auto& driving = game.Car().Driving();
  ASSERT_TRUE(game.DriveUntil([&] { return driving.NitroGauge > enough && !driving.IsDrifting(); }, 40));
  struct {
    Engine::Vector2 way;
    bool isOn;
  } swipes[] = {{{80, 0}, false}, {{0, 60}, false}, {{0, -60}, true}, {{80, 0}, true}, {{0, 60}, false}};
  for (auto& swipe : swipes) {
    game.Swipe(swipe.way);
    EXPECT_EQ(driving.BoostOn, swipe.isOn) << swipe.way.x << ", " << swipe.way.y;
  }
}

TEST(Race, LeadsFromTheGateOnceAroundAndBack) {
  PlayedRace game;
  game.EnterRace();
  ASSERT_TRUE(game.Race());
  EXPECT_EQ(game.Race()->GetCharacters().size(), 5u);
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::RacingMain); }, 2));
  EXPECT_FALSE(game.Sees("finish"));

  ASSERT_TRUE(game.DriveUntil([&] { return game.Car().StopWatch.IsPaused(); }, 100));
  float record = game.Car().StopWatch.DeltaTime();
  EXPECT_NEAR(record, 75, 6);
  EXPECT_TRUE(game.DriveUntil([&] { return game.Sees("finish"); }, 0.1));
  EXPECT_TRUE(game.DriveUntil([&] { return game.Sees("UIChattingGMNotice"); }, 1));
  EXPECT_NE(game.Read("textMessage").find(". Guest1001"), std::string::npos) << game.Read("textMessage");

  ASSERT_TRUE(game.DriveUntil([&] { return game.CanTap("buttonOk"); }, 8)) << "while it rolls out";
  game.Car().Movement().MoveSimpleByPosition(game.See("GateStart").Position());
  game.Pass(0.5);
  EXPECT_EQ(game.Car().StopWatch.DeltaTime(), record) << "also over the start again";
  game.Tap("buttonOk");
  ASSERT_TRUE(game.WaitForCity());
  EXPECT_LT((game.See("Player").Position() - game.See("Gate_Racing").Position()).Length(), 5);
}

// The first race is lost closely: who is late in the bends has somebody to catch. Whoever drives well gets nearer, and
// wins with drift and boost.
TEST(Race, IsWonByWhoHasLearntToDrift) {
  // How many metres the best of the others is ahead at the goal. No two races are alike.
  auto behind = [](const RaceSkill& skill) {
    PlayedRace game;
    game.skill = skill;
    game.EnterRace();
    return game.Finish();
  };
  constexpr float closely = 250, clearly = 25;
  float first = behind({.reactionSec = 0.35f, .foresight = 0.65f, .tolerance = 5, .drifts = false});
  float good = behind({.reactionSec = 0.15f, .foresight = 0.9f, .tolerance = 2, .drifts = false});
  float best = behind({.reactionSec = 0.15f, .foresight = 0.9f, .tolerance = 2});
  EXPECT_GT(first, 0);
  EXPECT_LT(first, closely);
  EXPECT_GT(good, best + clearly);
  EXPECT_LT(best, -clearly);
  EXPECT_GT(best, -closely);
}

// One of them reads Korean.
TEST(Race, LeadsTwoFriendsFromTheGateToTheirPlacesAndBack) {
  PlayedRace ann, bob(std::make_shared<Device>(ann.device->server));
  Engine::Application::Current().SetCulture("ko");
  const auto both = {&ann, &bob};
  auto drive = [&](double seconds, auto isDone) {
    for (double passed = 0; passed < seconds; passed += PlayedRace::Step) {
      bool areDone = true;
      for (auto* one : both) {
        one->Drive(PlayedRace::Step);
        areDone &= isDone(one);
      }
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      if (areDone) return true;
    }
    return false;
  };
  for (auto* one : both) {
    one->EnterCity();
    one->GoToLobby();
    one->See("panelMatchingMode").Get<Game::PanelMatchingMode>()->SelectMode(Game::TypeDesign::MatchingMode::Solo_2);
  }
  EXPECT_EQ(ann.Read("textMatchName") + bob.Read("textMatchName"), "Racing레이싱");
  for (auto* one : both) one->Tap("buttonPlay");
  ASSERT_TRUE(drive(60, [](auto* one) { return one->Sees("UIRacingMain"); }));

  std::map<PlayedRace*, std::string> results;
  ASSERT_TRUE(drive(120, [&](auto* one) {
    if (one->Sees("UIChattingGMNotice")) results[one] = one->Read("textMessage");
    return one->CanTap("buttonOk");
  }));
  auto [first, second] =
      std::minmax(results[&ann], results[&bob], [](auto& a, auto& b) { return a.size() < b.size(); });
  EXPECT_TRUE(first.starts_with("<b><#FFC845>1. Guest")) << first;
  EXPECT_NE(second.find("\n<b><#FFC845>2. Guest"), std::string::npos) << second;

  for (auto* one : both) one->Tap("buttonOk");
  ASSERT_TRUE(drive(30, [](auto* one) { return one->Shows(UIUserType::CityMain); }));
  for (auto* one : both) EXPECT_LT((one->See("Player").Position() - one->See("Gate_Racing").Position()).Length(), 5);
}
