#pragma once
#include <array>

#include "engine/physics/shape.h"

namespace Engine {

// The gap between a capsule and another body. If they overlap, the distance is negative, and the normal shows the
// shortest way out.
struct Gap {
  float distance = INFINITY;
  Vector3 normal;  // from the other body towards the capsule
  Vector3 point;   // on the surface of the other body
};

Gap GapToBox(const Capsule& capsule, const Vector3& halfSize);  // the box lies at the origin
Gap GapToCapsule(const Capsule& capsule, const Capsule& other);
Gap GapToTriangle(const Capsule& capsule, const std::array<Vector3, 3>& corners);
// Triangles of a mesh that are farther away than `reach` may be ignored.
Gap GapToShape(const Capsule& capsule, const Shape& shape, const Placement& at, float reach);

}  // namespace Engine
