#pragma once
#include <array>

#include "engine/physics/shape.h"

namespace Engine {

// The gap between a capsule and the surface of something else: negative inside, with the shortest way out.
struct Gap {
  float distance = INFINITY;
  Vector3 normal;  // from the other thing towards the capsule
  Vector3 point;   // on the other thing
};

Gap GapToBox(const Capsule& capsule, const Vector3& halfSize);  // the box lies at the origin
Gap GapToCapsule(const Capsule& capsule, const Capsule& other);
Gap GapToTriangle(const Capsule& capsule, const std::array<Vector3, 3>& corners);
// Triangles farther away than `reach` may be left out.
Gap GapToShape(const Capsule& capsule, const Shape& shape, const Placement& at, float reach);

}  // namespace Engine
