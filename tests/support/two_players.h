#pragma once
#include <gtest/gtest.h>

#include <utility>

#include "support/game.h"

namespace Game {
class CharacterObjectDefault;
}

// Two phones in the same city. `Until` and `Pass` run both games. Before a test uses the game's own classes, it chooses
// the player whose game it means: `ann.app.MakeCurrent()`.
class TwoPlayers : public testing::Test {
 protected:
  TwoPlayers();

  // Runs frames of both games until the condition holds. Returns false after `seconds` of game time.
  template <class F>
  bool Until(F condition, double seconds = 10) {
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
      Frame();
      if (condition()) return true;
    }
    return false;
  }
  void Pass(double seconds) {
    Until([] { return false; }, seconds);
  }

  // One player's character in the other player's game, which becomes the current one. Null while the character isn't
  // shown there.
  Game::CharacterObjectDefault* Ann() { return See(annIndex, bob); }
  Game::CharacterObjectDefault* Bob() { return See(bobIndex, ann); }

  PlayedGame ann;
  PlayedGame bob{std::make_shared<Device>(ann.device->server)};

 private:
  void Frame();
  static Game::CharacterObjectDefault* See(int userIndex, PlayedGame& by);

  int annIndex, bobIndex;
};
