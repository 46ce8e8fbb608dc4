#pragma once
#include "game/basketball/match/world_object_basketball.h"
#include "support/two_players.h"

// Two players in the same match, since they have searched for one at the same time.
class SharedMatch : public TwoPlayers {
 protected:
  explicit SharedMatch(bool untilPlayRuns = true);
  // Makes this player's game the current one.
  static Game::WorldObjectBasketBall* MatchOf(PlayedGame& game);
  static bool IsPlaying(PlayedGame& game);
  // Lets the attack clock run out, so that a new play begins.
  void EndAttack();
};
