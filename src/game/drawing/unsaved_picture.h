#pragma once
#include <vector>

#include "rules/drawing/drawing_message.h"

namespace Game {

// What the player has drawn and not yet saved. It is kept on the device, in case the connection, the battery or the
// game fails. The next board that begins with the same gallery picture, or with none, repeats it change by change, so
// that it can be undone and is also seen by those who watch.
struct UnsavedPicture {
  int randomSeed = 0;
  std::vector<DrawingMessage> changes;

  void Keep(int imageIndex) const;
  static void Forget(int imageIndex);
  // Without changes if nothing is kept.
  static UnsavedPicture Load(int imageIndex);
};

}  // namespace Game
