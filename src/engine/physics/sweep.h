#pragma once
#include <array>
#include <optional>

#include "engine/physics/shape.h"

namespace Engine {

// Less than a tenth of a millimetre deep is touching, and touching is no overlap.
inline constexpr float TouchDepth = 1e-4f;

struct SweepHit {
  float distance = 0;  // 0 when they overlap at the start
  Vector3 normal;      // from the thing hit towards the moving one
  Vector3 point;       // on the thing hit; of a moving box, only against spheres and capsules
};

// Two meshes never overlap: they have no inside.
bool Overlap(const Shape& a, const Placement& atA, const Shape& b, const Placement& atB);

// What a box or a sphere meets first on a shape when it moves along `direction`, of unit length.
std::optional<SweepHit> SweepBox(const Vector3& halfSize, const Placement& box, const Vector3& direction, float length,
                                 const Shape& shape, const Placement& at);
std::optional<SweepHit> SweepSphere(const Vector3& center, float radius, const Vector3& direction, float length,
                                    const Shape& shape, const Placement& at);

}  // namespace Engine
