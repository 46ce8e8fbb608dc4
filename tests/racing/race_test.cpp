// A race from the city's gate to the goal, and back.
#include "support/race.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <map>
#include <thread>
#include <utility>

#include "engine/application.h"
#include "engine/bodies/rigid_body.h"
#include "engine/canvas/image.h"
#include "engine/rect_transform.h"
#include "game/lobby/panel_matching_mode.h"
#include "game/world/world_manager.h"
#include "ui/ui_ids.h"

using Tavi::UIUserType;

// The order of the swipes matters here, since each one is judged by the boost state that the one
// before it left.
TEST(Race, ASwipeDownBoostsAndASwipeUpStops) {
  PlayedRace game;
  game.EnterRace();
  constexpr float enough = 10;
  auto& driving = game.Car().Driving();
  // A boost needs nitro, and drifting is what fills the gauge, so the car drives by itself until
  // more than 10 is there and the drift is over.
  ASSERT_TRUE(game.DriveUntil([&] { return driving.NitroGauge > enough && !driving.IsDrifting(); }, 40));
  EXPECT_NEAR(game.See("nitro").Rect()->AnchorMax().x, driving.NitroShare(), 0.01f);
  // This is the brightness of a pure white barrier seen through the box: a * g + (1 - a) * 1,
  // which is 1 - a * (1 - g). A black box with an alpha of 0.5 would give 0.5 and pass.
  auto box = game.See("swipe area").Get<Engine::Image>()->GetColor();
  EXPECT_LT(1 - box.a * (1 - box.g), 0.55f) << "its white text is also read in front of white barriers";
  // Sideways and upward swipes must leave a boost that is off as it is. Once the downward one has
  // turned it on, a sideways swipe must not end it, but an upward one must.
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
  EXPECT_NE(game.Read("textRecord"), "") << "from its first picture on";
  EXPECT_FALSE(game.Sees("finish"));

  // The paused stopwatch is the sign that the goal was reached. The limit of 100 seconds leaves
  // room beyond the 81 that the record may be at most.
  ASSERT_TRUE(game.DriveUntil([&] { return game.Car().StopWatch.IsPaused(); }, 100));
  float record = game.Car().StopWatch.DeltaTime();
  EXPECT_NEAR(record, 75, 6);
  EXPECT_TRUE(game.DriveUntil([&] { return game.Sees("finish"); }, 0.1));
  EXPECT_TRUE(game.DriveUntil([&] { return game.Sees("UIChattingGMNotice"); }, 1));
  // The rank in front of the dot is left open, because this test doesn't depend on who wins.
  EXPECT_NE(game.Read("textMessage").find(". Guest1001"), std::string::npos) << game.Read("textMessage");

  ASSERT_TRUE(game.DriveUntil([&] { return game.CanTap("buttonOk"); }, 16)) << "while it rolls out";
  // Looking once a second shows whether the notice closes at some point, which a single look after
  // ten seconds would also tell, but not when.
  for (int second = 0; second < 10; ++second) {
    game.Drive(1);
    EXPECT_TRUE(game.Sees("UIChattingGMNotice")) << "it ends on the result";
  }
  // The start gate is what sets the watch going, so a finished car is put right on it. The exact
  // comparison below fails if the watch runs on for even one frame.
  game.Car().Movement().MoveSimpleByPosition(game.See("GateStart").Position());
  game.Pass(0.5);
  EXPECT_EQ(game.Car().StopWatch.DeltaTime(), record) << "also over the start again";
  game.Tap("buttonOk");
  ASSERT_TRUE(game.WaitForCity());
  EXPECT_LT((game.See("Player").Position() - game.See("Gate_Racing").Position()).Length(), 5);
}

TEST(Race, ADriverWhoTurnsBackAtTheStartHasntFinishedAtTheGoalAndGainsNoTime) {
  constexpr float near = 15, speed = 30;
  PlayedRace game;
  game.EnterRace();
  auto& car = dynamic_cast<Game::CharacterMovementRacingCar&>(game.Car().Movement());
  // Drives through a gate in one second: from 15 m before it, at 30 m/s, to about 15 m behind it.
  // A way of 1 follows the gate's forward direction and -1 goes against it, with the nose turned
  // to match.
  auto pass = [&](const char* name, float way) {
    auto& gate = game.See(name);
    auto forward = gate.Forward() * way;
    car.MoveSimpleByPosition(gate.Position() - forward * near);
    car.SetRotation(Engine::Quaternion::LookRotation(forward));
    car.Rigidbody().SetVelocity(forward * speed);
    game.Pass(1);
  };
  auto& watch = game.Car().StopWatch;
  pass("GateStart", 1);
  // After the first proper start the driver goes back over the start line, so the goal must not
  // count in either direction. Crossing the start forwards again makes the goal count once more,
  // which the pass after the loop proves.
  for (auto [name, way] : {std::pair{"GateStart", -1.f}, {"GateEnd", -1.f}, {"GateEnd", 1.f}, {"GateStart", 1.f}}) {
    pass(name, way);
    EXPECT_FALSE(watch.IsPaused()) << name << " " << way;
  }
  // The start line is reached half a second into the first pass, and four more passes follow, so
  // the watch shows about 4.5 seconds. Had the second start set it back, it would show about 0.5.
  EXPECT_GT(watch.DeltaTime(), 4);
  pass("GateEnd", 1);
  EXPECT_TRUE(watch.IsPaused());

  // A restart must take away the speed as well as the old time: the next start shows about half a
  // second, where a watch that went on would show more than 5.
  game.Car().TestRestart();
  EXPECT_EQ(car.Rigidbody().Velocity(), Engine::Vector3());
  pass("GateStart", 1);
  EXPECT_FALSE(watch.IsPaused());
  EXPECT_LT(watch.DeltaTime(), 2);
}

TEST(Race, SoundsItsFanfareOnceWithTheGo) {
  constexpr double untilAllDrive = 15;
  PlayedRace game;
  game.EnterCity();
  for (int race = 0; race < 2; ++race) {
    Game::WorldManager::Instance().ChangeWorldForMatch(Packet::ContentsType::Racing, -1,
                                                       int(Game::TypeDesign::MatchingMode::Solo_1));
    int fanfares = 0;
    bool wasHeard = false;
    // The condition returns false on purpose, so the wait lasts the whole 15 seconds and a second
    // fanfare later on would be counted, too. Its result therefore says nothing and is dropped.
    game.WaitUntil(
        [&] {
          bool isHeard = PlayedRace::Hears("Ready");
          // Counts the moments at which the sound begins, not the frames in which it is heard. At
          // such a moment the go must be visible and the player's car must exist.
          if (isHeard && !wasHeard) {
            ++fanfares;
            EXPECT_TRUE(game.Sees("go") && game.Race()->GetPlayer());
          }
          wasHeard = isHeard;
          return false;
        },
        untilAllDrive);
    EXPECT_EQ(fanfares, 1);
    Game::WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
    ASSERT_TRUE(game.WaitForCity());
  }
}

TEST(Race, TheWaitingScreenDoesntStayIfTheRaceHasBegunBeforeItOpens) {
  PlayedRace game;
  game.EnterRace();
  // EnterRace has already led into the race, so this call comes later than it would in an ordinary
  // start. The race's own screen must still be the one shown half a second later.
  game.Race()->InitPost();
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::RacingMain); }, 0.5));
}

// Newcomers don't win, but finish with others in sight. Players who drive well get closer, and mostly win once they use
// drifts and boosts.
TEST(Race, IsWonByDriversWhoDrift) {
  // How many metres the others are ahead when the player reaches the goal.
  auto finish = [](const RaceSkill& skill) {
    // A new game for each call keeps one race from influencing the next. The skill is set before
    // the race is entered.
    PlayedRace game;
    game.skill = skill;
    game.EnterRace();
    // ASSERT_TRUE would return without a value, which a lambda that returns one doesn't allow, so
    // a race that isn't finished is reported and the distances are still read.
    EXPECT_TRUE(game.Finish());
    return game.Others();
  };
  constexpr float inSight = 150;
  auto first = finish({.reactionSec = 0.35f, .foresight = 0.65f, .tolerance = 5, .drifts = false});
  // The distances are read with the driver furthest ahead first. A positive front means that
  // somebody beat the player, a negative one that the player won, and the back belongs to the last
  // of the others.
  EXPECT_GT(first.front(), 0);
  EXPECT_LT(first.back(), inSight);
  EXPECT_GT(finish({.reactionSec = 0.15f, .foresight = 0.9f, .tolerance = 2, .drifts = false}).front(), 0);
  // Each race is driven a little differently, since a driver who repeats a lost race loses it again.
  bool hasWon = false;
  // The tolerance goes up from 2 in steps of 0.2, and the first win ends the loop. Drifts are left
  // at their default, unlike in the two races above.
  for (float tolerance = 2; tolerance < 2.8f && !hasWon; tolerance += 0.2f)
    hasWon = finish({.reactionSec = 0.15f, .foresight = 0.9f, .tolerance = tolerance}).front() < 0;
  EXPECT_TRUE(hasWon);
}

namespace {

struct RaceOfFriends : testing::Test {
  // Both go through the city's gate, and choose a race of two. Bob reads Korean.
  RaceOfFriends() {
    // The members are built before this body runs, Ann's game first and then Bob's, so the current
    // application is his. The loop below makes that change, so the language has to be set before
    // it.
    Engine::Application::Current().SetCulture("ko");
    for (auto* one : both) {
      one->EnterCity();
      one->GoToLobby();
      one->See("panelMatchingMode").Get<Game::PanelMatchingMode>()->SelectMode(Game::TypeDesign::MatchingMode::Solo_2);
    }
  }
  // Drives until the condition holds for both.
  template <class F>
  bool Drive(double seconds, F isDone) {
    // Both phones move by the same step in turn, and the condition must hold for both within one
    // round.
    for (double passed = 0; passed < seconds; passed += PlayedRace::Step) {
      bool areDone = true;
      for (auto* one : both) {
        one->Drive(PlayedRace::Step);
        // The operator &= doesn't skip its right side, so the condition is asked for both phones
        // in each round. Conditions that also collect something, like the one that stores the
        // results, rely on this.
        areDone &= isDone(one);
      }
      // The phones' time is counted in steps, but this is real time, which lets other threads get
      // on with their work between the rounds.
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      if (areDone) return true;
    }
    return false;
  }
  // The screen is checked first, so that Race() is followed only once the racing screen is there.
  static bool HasStarted(PlayedRace* one) { return one->Sees("UIRacingMain") && one->Race()->GetPlayer(); }

  // Bob's device joins the server of Ann's, so she has to be declared before him. He is also
  // destroyed first, while her device still exists.
  PlayedRace ann, bob{std::make_shared<Device>(ann.device->server)};
  const std::array<PlayedRace*, 2> both{&ann, &bob};
};

}  // namespace

TEST_F(RaceOfFriends, LeadsFromTheGateToTheirPlacesAndBack) {
  EXPECT_EQ(ann.Read("textMatchName") + bob.Read("textMatchName"), "Racing레이싱");
  for (auto* one : both) one->Tap("buttonPlay");
  ASSERT_TRUE(Drive(60, HasStarted));
  EXPECT_EQ(ann.Read("textDrivingState") + bob.Read("textDrivingState"), "GripGrip");

  std::map<PlayedRace*, std::string> results;
  ASSERT_TRUE(Drive(120, [&](auto* one) {
    // The text is stored anew in each round while the notice is visible, so what remains is what
    // it said last.
    if (one->Sees("UIChattingGMNotice")) results[one] = one->Read("textMessage");
    return one->CanTap("buttonOk");
  }));
  EXPECT_TRUE(bob.Read("textSteer").starts_with("스티어: ")) << bob.Read("textSteer");
  auto& annReads = results[&ann];
  auto& bobReads = results[&bob];
  // Twelve characters are just "1. Guest1001". A text without "1. " makes substr throw, which
  // fails the test as well.
  auto winner = [](const std::string& result) { return result.substr(result.find("1. "), 12); };
  EXPECT_EQ(winner(annReads), winner(bobReads));
  // Who wins is open, so both texts are searched together: between them they must mark a first
  // place and, on a line of its own, a second one.
  EXPECT_NE((annReads + bobReads).find("<b><#FFC845>1. Guest"), std::string::npos) << annReads << bobReads;
  EXPECT_NE((annReads + bobReads).find("\n<b><#FFC845>2. Guest"), std::string::npos) << annReads << bobReads;

  for (auto* one : both) one->Tap("buttonOk");
  ASSERT_TRUE(Drive(30, [](auto* one) { return one->Shows(UIUserType::CityMain); }));
  for (auto* one : both) EXPECT_LT((one->See("Player").Position() - one->See("Gate_Racing").Position()).Length(), 5);
}

TEST_F(RaceOfFriends, DoesntWaitLongForASlowPhoneWhichStillGetsItsRace) {
  for (auto* one : both) one->Tap("buttonPlay");
  // Bob has tapped, too, but his phone gets no frames while Ann's race begins and she drives on
  // for eight seconds. Only then do both advance together again.
  ASSERT_TRUE(ann.DriveUntil([&] { return HasStarted(&ann); }, 60));
  ann.Drive(8);
  ASSERT_TRUE(Drive(30, HasStarted));
  auto others = bob.Others();
  ASSERT_EQ(others.size(), 1u);
  EXPECT_GT(others.front(), 200) << "under way";
  // The condition never holds, so this simply drives both for five seconds.
  Drive(5, [](auto*) { return false; });
  // Car() looks in the current application, so Bob's has to be made current before his car is
  // asked for.
  bob.app.MakeCurrent();
  EXPECT_GT(bob.Car().Movement().Velocity.Length(), 25);
}
