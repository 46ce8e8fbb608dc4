#pragma once
#include <array>
#include <optional>

#include "engine/physics/shape.h"

namespace Engine {

// Bodies that overlap by less than this, in metres, only touch, which doesn't count as an overlap.
inline constexpr float TouchDepth = 1e-4f;

struct SweepHit {
  float distance = 0;  // 0 if the two overlap at the start
  Vector3 normal;      // from the body that was hit towards the moving one
  Vector3 point;       // on the body that was hit; not set if a box hits a box or a mesh
};

// Two meshes never overlap: they have no inside.
bool Overlap(const Shape& a, const Placement& atA, const Shape& b, const Placement& atB);

// Where a box or a sphere first hits a shape when it moves along `direction`, a unit vector.
std::optional<SweepHit> SweepBox(const Vector3& halfSize, const Placement& box, const Vector3& direction, float length,
                                 const Shape& shape, const Placement& at);
std::optional<SweepHit> SweepSphere(const Vector3& center, float radius, const Vector3& direction, float length,
                                    const Shape& shape, const Placement& at);

}  // namespace Engine
