#pragma once
#include "game/basketball/match/world_object_basketball.h"
#include "support/game.h"

// A basketball match: the player has come through the city's gate, and everybody stands on the court.
class PlayedMatch : public PlayedGame {
 public:
  // The same match each time.
  explicit PlayedMatch(unsigned seed = 2);
  static Game::WorldObjectBasketBall* Match();
  // Play has begun.
  void WaitForPlay();
  // Here and there, with a look at the match now and then.
  template <class F>
  void RunAbout(double seconds, const F& look) {
    constexpr double step = 0.25;
    constexpr char keys[] = {'w', 'a', 's', 'd'};
    int steps = int(seconds / step);
    for (int i = 0; i < steps; ++i) {
      char key = keys[i / 3 % 4];
      HoldKey(key);
      Pass(step);
      ReleaseKey(key);
      look();
    }
  }
};
