#pragma once
#include "game/basketball/match/world_object_basketball.h"
#include "support/game.h"

// A basketball match. The constructor goes there from the city, until the player's character is on the court.
class PlayedMatch : public PlayedGame {
 public:
  // The same seed leads to the same match.
  explicit PlayedMatch(unsigned seed = 2, std::shared_ptr<Device> device = std::make_shared<Device>());
  static Game::WorldObjectBasketBall* Match();
  // Waits until the players have been introduced, and play begins.
  void WaitForPlay();
  // Runs in squares, and calls `look` every quarter of a second.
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
