#pragma once

namespace Tavi {

// A point of a picture or grid.
struct Vector2Int {
  int x = 0, y = 0;

  bool operator==(const Vector2Int&) const = default;
};

}  // namespace Tavi
