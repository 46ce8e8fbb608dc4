#pragma once
#include <vector>

#include "rules/drawing/drawing_message.h"

namespace Game {

// The changes that the player has drawn and not yet saved. They are kept on the device, in case the connection, the
// battery or the game fails. The next drawing that begins with the same gallery picture, or with none, repeats them one
// by one. So the player can undo them, and those who watch see them, too.
struct UnsavedPicture {
  int randomSeed = 0;
  std::vector<DrawingMessage> changes;

  void Keep(int imageIndex) const;
  static void Forget(int imageIndex);
  // Without changes if nothing is kept.
  static UnsavedPicture Load(int imageIndex);
};

}  // namespace Game
