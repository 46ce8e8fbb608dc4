#pragma once
#include "game/basketball/match/world_object_basketball.h"
#include "support/two_players.h"

// Two who ask for a match within moments are in the same one.
class SharedMatch : public TwoPlayers {
 protected:
  explicit SharedMatch(bool untilPlayRuns = true);
  // Makes this player's game the current one.
  static Game::WorldObjectBasketBall* MatchOf(PlayedGame& game);
  static bool IsPlaying(PlayedGame& game);
  // For whoever has the ball now.
  void EndAttack();
};
