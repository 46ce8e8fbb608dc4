/*
 * Plays whole matches through the same game and server that players use, once by commands and once
 * by touches on the screen. Along the way it checks that positions stay finite, that nobody hangs
 * in a state, and that the game and the referee agree on who has the ball. Other tests damage
 * sounds, motions or the bots' trees and expect the match to go on. The referee lives on the
 * server, so its state is read inside server.Do.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "engine/camera.h"
#include "engine/input/played_events.h"
#include "engine/rect_transform.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "server/features/basketball.h"
#include "server/features/basketball_referee.h"
#include "server/room.h"
#include "support/damaged_content.h"
#include "support/match.h"
#include "support/other_tables.h"

using Machine = Game::BasketBallCharacterStateMachine;
using Server::BasketballReferee;

namespace {

// The player who has the ball, as the referee knows it.
int HolderByReferee(PlayedMatch& game) {
  // Stays Nobody if no session has a referee, or if the referee sees no holder.
  int holder = BasketballReferee::Nobody;
  game.server.Do([&] {
    for (auto& session : game.server.World().Sessions())
      if (auto* referee = game.server.Get<Server::Courts>().RefereeOf(*session)) holder = referee->Holder();
  });
  return holder;
}

}  // namespace

// The player runs about and always passes the ball on, while bots play the others. The server answers `delay` seconds
// late, which must not stop the match. Nor must other tables, and sounds and motions that are damaged.
struct Course {
  // A course runs for this many seconds, and longer if nobody has scored by then.
  double delay, seconds;
  bool hasOtherAssets = false;
};
class Play : public testing::TestWithParam<Course> {};
TEST_P(Play, GoesOnByItself) {
  // A player who isn't free may stay in one state for 3 s: one entered at 10 and still running at
  // 13.25 counts as stuck.
  constexpr double longest = 3;
  OtherTables assets;
  // The broken files are written for every course, but only a device that reads this folder meets
  // them.
  for (auto* file :
       {"Sound/Match/GoalIn.wav", "Player/Animation/BasketBall/hoop_2.fbx", "Player/Animation/BasketBall/_Hoop.json"})
    assets.Write(file, "half a fi");
  auto device = GetParam().hasOtherAssets ? std::make_shared<Device>(assets.folder) : std::make_shared<Device>();
  PlayedMatch game(2, device);
  ASSERT_TRUE(game.Match());
  // The delay starts once the match has been found, so it affects the play and not the way into
  // it.
  game.server.Do([&] { game.server.World().orders.delay = GetParam().delay; });
  game.WaitForPlay();
  auto& match = *game.Match();
  auto& ball = *match.WorldInfo()->Ball;
  // The state that a player is in, and since when. A new state starts the count again.
  struct Busy {
    Machine::StateMachineState* with = nullptr;
    double since = 0;
  };
  std::map<Machine*, Busy> busy;
  double now = 0;
  int holders = 0, disagreements = 0;
  Machine* last = nullptr;
  auto look = [&] {
    // The time is counted in calls of this function, 0.25 s for each.
    now += 0.25;
    match.Pass(*match.GetMatchPlayer());
    bool isCalm = true;
    for (auto* player : match.GetPlayers()) {
      ASSERT_TRUE(std::isfinite(player->Position().x + player->Position().y + player->Position().z));
      auto& doing = busy[player];
      if (doing.with != player->CurrentState()) doing = {player->CurrentState(), now};
      isCalm &= player->Is(Game::BasketBallCharacterStateType::Idle);
      // A player who may no longer dribble has to pass or shoot.
      bool isFree =
          player->Is(Game::BasketBallCharacterStateType::Idle) && player->Pose != Packet::BasketballPose::Pivot;
      // Time is not held against anybody while the bots are switched off, as nobody is then
      // expected to act.
      bool isStuck = match.isAiPlayerEnabled && !isFree && now - doing.since > longest;
      EXPECT_FALSE(isStuck) << player->UserIndex() << " in " << int(player->CurrentState()->Type());
    }
    ASSERT_TRUE(std::isfinite(ball.Object().Position().SquaredLength()));
    auto* holder = ball.LastOwnedCharacter.Get();
    // A change to no owner counts too, so this is the number of changes and not of different
    // players.
    if (holder != last) ++holders;
    last = holder;
    // The two sides are compared while all players are idle and the ball is held. During a pass or
    // a shot, one side may rightly know more than the other.
    if (isCalm && match.isAiPlayerEnabled && holder && ball.IsOwned(*holder))
      disagreements += HolderByReferee(game) != holder->UserIndex();
  };
  auto points = [&] { return match.ScoreHome().Value() + match.ScoreAway().Value(); };
  while (!match.isEnd && now < 600 && (now < GetParam().seconds || points() == 0)) game.RunAbout(1, look);
  // The loop goes on past the course's seconds until there is a point, and gives up after 600 s.
  EXPECT_GT(points(), 0);
  EXPECT_GT(holders, 5);
  EXPECT_LE(disagreements, 8) << "the referee hears of it a moment later";
}
// A long match with prompt answers, a short one with answers 0.2 s late, and a short one with the
// broken files.
INSTANTIATE_TEST_SUITE_P(Match, Play, testing::Values(Course{0, 600}, Course{0.2, 60}, Course{0, 60, true}));

TEST(DamagedBots, StandStillInAMatch) {
  // Each tree is damaged in a match of its own, so that a failure names the one that stops the
  // game.
  for (auto* tree : {"Player/Bots/Center.json", "Player/Bots/Cut.json"}) {
    DamagedContent content(tree);
    PlayedMatch game(2, content.device);
    ASSERT_TRUE(game.Match()) << tree;
    game.WaitForPlay();
    EXPECT_TRUE(game.Match()->isAiPlayerEnabled) << tree;
  }
}

// This player only uses what the screen shows: runs after the ball or takes it to the basket, and presses whichever
// button is there.
TEST(Thumbs, PlayAMatchToItsEnd) {
  using enum Engine::WindowEventKind;
  // Each round holds a direction for 0.5 s and then presses at most one button.
  PlayedMatch game;
  ASSERT_TRUE(game.Match());
  game.WaitForPlay();
  auto& match = *game.Match();
  std::map<std::string, int> uses;
  auto press = [&](const std::string& button, double seconds) {
    if (!game.CanTap(button)) return false;
    // The place is noted before the touch, because the button may move or vanish while it is held,
    // and the finger has to be lifted where it came down.
    auto place = game.See(button).Rect()->WorldRect().Center();
    Engine::Played::Touch(TouchDown, place);
    game.Pass(seconds);
    Engine::Played::Touch(TouchUp, place);
    ++uses[button];
    return true;
  };
  // Chooses the key by the larger part of the way to the ball, as the camera sees it: 3 to the
  // right and 1 back gives 'd'. With the ball in hand it is 'w'.
  auto way = [&] {
    auto& mine = *match.GetMatchPlayer();
    auto& ball = *match.WorldInfo()->Ball;
    if (ball.IsOwned(mine)) return 'w';
    auto& eye = Engine::Camera::Main()->Object();
    auto to = ball.Object().Position() - mine.Position();
    float right = Dot(to, eye.Right()), ahead = Dot(to, eye.Forward());
    if (std::abs(right) > std::abs(ahead)) return right > 0 ? 'd' : 'a';
    return ahead > 0 ? 'w' : 's';
  };
  constexpr int longestMatch = 600;
  for (int i = 0; i < longestMatch && !match.isEnd; ++i) {
    char key = way();
    game.HoldKey(key);
    game.Pass(0.5);
    game.ReleaseKey(key);
    // Every fourth round tries to pass first. If there is nothing to pass, or in the other rounds,
    // the first button in the list that can be tapped is used, so the order is a ranking.
    bool passes = i % 4 == 0 && press("buttonPass", 0.1);
    if (!passes)
      for (auto* button : {"buttonShoot", "buttonSteal", "buttonBlock", "buttonRebound", "buttonCatchLooseBallDiving",
                           "buttonPassRequest"})
        if (press(button, 0.5)) break;
  }
  // Enough uses of each show that the buttons really come up during play.
  for (auto* button : {"buttonShoot", "buttonPass", "buttonSteal"}) EXPECT_GT(uses[button], 3) << button;
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonExit"); }, 30)) << "the result, and a way out";
  game.Tap("buttonExit");
  EXPECT_TRUE(game.WaitUntil([&] { return !game.Match() && game.Sees("stick area"); }));
}
