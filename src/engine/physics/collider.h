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
  void* owner = nullptr;  // the component that created it
  uint32_t group = 0;     // colliders of one character share a group, and don't block each other; 0: none
};

// Anybody may read a collider, but only `PhysicsWorld` creates and changes it, to keep its grid up to date. `owner` and
// `group` are exceptions, and may be written directly.
struct Collider : ColliderSettings {
  uint32_t id = 0;  // in creation order
  Bounds bounds;

  struct Cells {
    int minX = 0, minZ = 0, maxX = -1, maxZ = -1;

    bool operator==(const Cells&) const = default;
  };
  // Kept by `ColliderGrid`.
  Cells cells;
  bool isWide = false;
  mutable uint32_t lastVisit = 0;
  // Kept by `Triggers`: whether the collider has changed since the last physics step.
  bool hasMoved = false;
};

}  // namespace Engine
