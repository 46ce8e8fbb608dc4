#pragma once
#include <cstdint>

#include "engine/physics/shape.h"

namespace Engine {

struct ColliderSettings {
  Shape shape{};
  Placement at{};
  int layer = 0;  // 0 to 31
  bool isTrigger = false;
  bool enabled = true;
  void* owner = nullptr;  // the component behind it
  uint32_t group = 0;     // the character or vehicle it belongs to; 0: none
};

// Made and changed through `PhysicsWorld`, which keeps its grid in step; read it freely. Only `owner` and `group` may
// be written directly.
struct Collider : ColliderSettings {
  uint32_t id = 0;  // in creation order
  Bounds bounds;

  struct Cells {
    int minX = 0, minZ = 0, maxX = -1, maxZ = -1;

    bool operator==(const Cells&) const = default;
  };
  // The grid's own notes.
  Cells cells;
  bool isWide = false;
  mutable uint32_t lastVisit = 0;
  // The triggers' note: something about it has changed since the last physics step.
  bool hasMoved = false;
};

}  // namespace Engine
