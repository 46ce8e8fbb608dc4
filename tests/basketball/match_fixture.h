#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <stdexcept>

#include "game/basketball/ball/ball_state_machine.h"
#include "server/room.h"
#include "support/match.h"

// A match that begins with the introduction of its players.
class Match : public testing::Test {
 protected:
  using Player = Game::BasketBallCharacterStateMachine;

  // Sends a packet from the server to everybody on the court.
  template <class F>
  void Tell(const F& build) {
    game.server.Do([&] {
      for (auto& session : game.server.World().Sessions()) session->Send(build);
    });
  }
  void SetReachable(bool value) {
    game.server.Do([&] { game.server.World().SetReachable(value); });
  }

 private:
  static Game::WorldObjectBasketBall& Begun() {
    if (!PlayedMatch::Match()) throw std::runtime_error("the match hasn't begun");
    return *PlayedMatch::Match();
  }
  Player& FindOther(bool isMate) const {
    auto players = match.GetPlayers();
    return **std::ranges::find_if(players, [&](auto* each) { return each != &mine && each->IsMyTeam(mine) == isMate; });
  }

 protected:
  PlayedMatch game;
  Game::WorldObjectBasketBall& match = Begun();
  Game::BasketBallBallStateMachine& ball = *match.WorldInfo()->Ball;
  Player &mine = *match.GetMatchPlayer(), &mate = FindOther(true), &opponent = FindOther(false);
};

// Play has begun, but the bots stand still.
class CalmMatch : public Match {
 protected:
  CalmMatch() {
    game.WaitForPlay();
    match.isAiPlayerEnabled = false;
  }
};
