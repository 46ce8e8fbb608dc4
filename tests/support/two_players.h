#pragma once
#include <gtest/gtest.h>

#include <utility>

#include "support/game.h"

namespace Game {
class CharacterObjectDefault;
}

// Two phones in one city, where time passes for both. What a player does happens in their own game; who asks the game's
// own classes says first whose: `ann.app.MakeCurrent()`.
class TwoPlayers : public testing::Test {
 protected:
  TwoPlayers();

  // Frames pass for both until the condition holds; false after `seconds` of the game's.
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

  // One of them as the other sees them; none while they don't. Makes the viewer's game the current one.
  Game::CharacterObjectDefault* Ann() { return See(annIndex, bob); }
  Game::CharacterObjectDefault* Bob() { return See(bobIndex, ann); }

  PlayedGame ann;
  PlayedGame bob{std::make_shared<Device>(ann.device->server)};

 private:
  void Frame();
  static Game::CharacterObjectDefault* See(int userIndex, PlayedGame& by);

  int annIndex, bobIndex;
};
