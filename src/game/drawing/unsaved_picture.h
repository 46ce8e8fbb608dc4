#pragma once
#include <vector>

#include "rules/drawing/drawing_message.h"

namespace Game {

// What the player has drawn and not yet saved. It stays on the device, whatever becomes of the line, the battery or the
// game, and is drawn again on the next board that begins from the same place of the gallery, or from none: change by
// change, so that it can be undone, and whoever watches sees it, too.
struct UnsavedPicture {
  int randomSeed = 0;
  std::vector<DrawingMessage> changes;

  void Keep(int imageIndex) const;
  static void Forget(int imageIndex);
  // Without changes when there is none.
  static UnsavedPicture Load(int imageIndex);
};

}  // namespace Game
