#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "basketball/ball/ball_state_machine.h"
#include "server/features/basketball.h"
#include "server/features/basketball_referee.h"
#include "server/room.h"
#include "support/match.h"

using Machine = Game::BasketBallCharacterStateMachine;
using Server::BasketballReferee;

namespace {

// Whom the referee believes to have the ball.
int HolderByReferee(PlayedMatch& game) {
  int holder = BasketballReferee::Nobody;
  game.server.Do([&] {
    for (auto& session : game.server.World().Sessions())
      if (auto* referee = game.server.Get<Server::Courts>().RefereeOf(*session)) holder = referee->Holder();
  });
  return holder;
}

}  // namespace

// The player runs about and passes on what comes; everybody else plays. Late answers only make them wait.
class Play : public testing::TestWithParam<double> {};
TEST_P(Play, GoesOnByItself) {
  constexpr double longest = 3, seconds = 45;
  PlayedMatch game;
  ASSERT_TRUE(game.Match());
  game.server.Do([&] { game.server.World().orders.delay = GetParam(); });
  game.WaitForPlay();
  auto& match = *game.Match();
  auto& ball = *match.WorldInfo()->Ball;
  struct Busy {
    Machine::StateMachineState* with = nullptr;
    double since = 0;
  };
  std::map<Machine*, Busy> busy;
  double now = 0;
  int holders = 0, disagreements = 0;
  Machine* last = nullptr;
  game.RunAbout(seconds, [&] {
    now += 0.25;
    match.Pass(*match.GetMatchPlayer());
    bool isCalm = true;
    for (auto* player : match.GetPlayers()) {
      ASSERT_TRUE(std::isfinite(player->Position().x + player->Position().y + player->Position().z));
      auto& doing = busy[player];
      if (doing.with != player->CurrentState()) doing = {player->CurrentState(), now};
      isCalm &= player->Is(Game::BasketBallCharacterStateType::Idle);
      bool isStuck = match.isAiPlayerEnabled && !player->Is(Game::BasketBallCharacterStateType::Idle) &&
                     now - doing.since > longest;
      EXPECT_FALSE(isStuck) << player->UserIndex() << " in " << int(player->CurrentState()->Type());
    }
    ASSERT_TRUE(std::isfinite(ball.Object().Position().SquaredLength()));
    auto* holder = ball.LastOwnedCharacter.Get();
    if (holder != last) ++holders;
    last = holder;
    if (isCalm && match.isAiPlayerEnabled && holder && ball.IsOwned(*holder))
      disagreements += HolderByReferee(game) != holder->UserIndex();
  });
  EXPECT_GT(holders, 5);
  EXPECT_LE(disagreements, 2) << "the referee hears of it a moment later";
}
INSTANTIATE_TEST_SUITE_P(Delay, Play, testing::Values(0, 0.2));
