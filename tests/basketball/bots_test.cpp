/*
 * Checks how bots act on the court, either by updating a small behaviour tree by hand or by
 * switching on the match's own bots. Each test places the players, gives the ball to somebody,
 * lets game time pass and then looks at the input of the bots' controllers. Where the players must
 * first be in place, the bots are switched on only after that.
 */
#include <map>
#include <utility>

#include "basketball/match_fixture.h"
#include "game/basketball/bots/behaviour_tree.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"

using State = Game::BasketBallCharacterStateType;

TEST_F(CalmMatch, ABotThatGetsTheBallBackStartsItsPauseAgain) {
  Game::BehaviourTree thoughts(R"({"is": "Repeat", "children": [{"is": "Priority", "children": [{
      "is": "IsOwnBall", "children": [{"is": "Sequencer", "children": [
          {"is": "WaitRange", "durationMin": 1, "durationMax": 1}, {"is": "Shoot"}]}]}]}]})",
                               "test", mine);
  // Gives the ball to the holder, then updates the tree once a frame at 60 frames a second. The
  // result tells whether the bot is shooting at the end.
  auto think = [&](Game::BasketBallCharacterStateMachine& holder, double seconds) {
    ball.Own(holder, false);
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
      game.Frame();
      thoughts.Update();
    }
    return mine.IsShooting(true);
  };
  // The pause lasts 1 second. After 0.5 seconds the opponent gets the ball, so the next 0.8
  // seconds must not be enough, though 0.5 + 0.8 is more than 1. Another 0.4 makes 1.2 seconds in
  // one stretch, and the shot comes.
  EXPECT_FALSE(think(mine, 0.5));
  EXPECT_FALSE(think(opponent, 1));
  EXPECT_FALSE(think(mine, 0.8));
  EXPECT_TRUE(think(mine, 0.4));
}

TEST_F(CalmMatch, ABotThatChangesItsGoalKeepsRunning) {
  auto& bot = opponent;
  Game::BehaviourTree thoughts(R"({"is": "Priority", "children": [
      {"is": "IsOwnBall", "children": [{"is": "MoveToGoalPost"}]}, {"is": "MoveToBall"}]})",
                               "test", bot);
  bot.Movement().MoveSimpleByPosition({0, 0, 10});
  mine.Movement().MoveSimpleByPosition({6, 0, 10});
  // The first holder leads to MoveToBall, the second to MoveToGoalPost. There is one update for
  // each holder, so the new goal must give input in the same update that drops the old one.
  for (auto* holder : {&mine, &bot}) {
    ball.Own(*holder, false);
    thoughts.Update();
    EXPECT_TRUE(bot.GetController()->HasInput()) << (holder == &bot);
  }
}

// Also if that player isn't in the area that the bot checks first.
TEST_F(CalmMatch, BotsKeepRunningToThePlayerTheyGuard) {
  constexpr double thought = 5.0 / 60;
  game.Pass(thought);
  for (auto* player : match.GetPlayers())
    player->Movement().MoveSimpleByPosition({0, 0, player->IsMyTeam(mine) ? 1.f : 13.f});
  ball.Own(mine, false);
  match.isAiPlayerEnabled = true;
  for (int i = 0; i < 6; ++i) {
    game.Pass(thought);
    for (auto* player : match.GetPlayers())
      EXPECT_TRUE(player->IsMyTeam(mine) || player->GetController()->HasInput()) << i;
  }
}

TEST_F(CalmMatch, DefendersStayWithTheBallWhenAllAreGuarded) {
  game.Pass(2);
  float x[2] = {-0.75f, -0.75f};
  for (auto* player : match.GetPlayers()) {
    bool defends = !player->IsMyTeam(mine);
    // Each team has its own x, which grows by 0.75 with each player: -0.75, 0, 0.75. So each
    // defender stands 1.4 in front of an attacker with the same x.
    player->Movement().MoveSimpleByPosition({std::exchange(x[defends], x[defends] + 0.75f), 0, defends ? 9.4f : 8});
    player->LookAt(match.WorldInfo()->RimCenterPosPlane);
  }
  ball.Own(mine, false);
  match.isAiPlayerEnabled = true;
  game.Pass(0.1);
  for (auto* player : match.GetPlayers())
    EXPECT_FALSE(!player->IsMyTeam(mine) && player->GetController()->HasInput()) << int(player->ContentsPosition());
}

// Even if nobody is free for a pass.
TEST_F(CalmMatch, ABotWithTheBallStaysUnderTheHoop) {
  auto rim = match.WorldInfo()->RimCenterPosPlane;
  for (auto* bot : match.GetPlayers()) {
    if (bot->IsMyTeam(mine)) continue;
    match.isAiPlayerEnabled = false;
    game.Pass(2);
    // This moves the bot and this phone's player too, so those two get their real places only
    // afterwards.
    for (auto* other : match.GetPlayers()) other->Movement().MoveSimpleByPosition({0, 0, 13});
    bot->Movement().MoveSimpleByPosition(rim);
    mine.Movement().MoveSimpleByPosition(rim + Engine::Vector3{1, 0, 0});
    ball.Own(*bot, false);
    match.isAiPlayerEnabled = true;
    // The loop ends once the bot shoots or loses the ball, as input is only wrong while it stands
    // idle with the ball.
    for (int i = 0; i < 90 && ball.IsOwned(*bot) && bot->Is(State::Idle); ++i) {
      EXPECT_FALSE(bot->GetController()->HasInput()) << i;
      game.Frame();
    }
  }
}

TEST_F(CalmMatch, AttackersWithoutTheBallKeepMoving) {
  constexpr double untilInPlace = 4, attack = 16, moment = 0.1;
  std::map<Player*, int> steps;
  match.isAiPlayerEnabled = true;
  for (double now = 0; now < attack; now += moment) {
    // The teammates count as attackers only while this player has the ball, so it comes back
    // whenever it is lost.
    if (!ball.IsOwned(mine)) ball.Own(mine, false);
    game.Pass(moment);
    if (now < untilInPlace) continue;
    // Adding 0 also creates an entry, so a teammate who never moves is still counted and fails the
    // check below.
    for (auto* player : match.GetPlayers())
      if (player != &mine && player->IsMyTeam(mine)) steps[player] += player->GetController()->HasInput();
  }
  EXPECT_EQ(steps.size(), 2u);
  for (auto& [player, count] : steps) EXPECT_GT(count, 10) << int(player->ContentsPosition());
}
