#pragma once
#include <optional>

#include "engine/physics/shape.h"

namespace Engine {

struct SurfaceHit {
  float distance = 0;
  Vector3 normal;
  int triangle = -1;  // only set for meshes; the weights belong to its second and third corner
  float weight1 = 0, weight2 = 0;
};

// Where a ray with a unit direction enters a shape. It hits neither a solid that contains its origin, nor the back of a
// triangle.
std::optional<SurfaceHit> HitByRay(const Shape& shape, const Placement& at, const Ray& ray, float length);

}  // namespace Engine
