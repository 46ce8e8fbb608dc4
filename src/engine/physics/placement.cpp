/*
 * Cuts a ray down to its stretch inside an axis-aligned box by intersecting the spans between the
 * three pairs of parallel planes.
 */
#include "engine/physics/placement.h"

namespace Engine {

RaySpan Clip(const Ray& ray, float length, const Bounds& bounds) {
  RaySpan span{0, length};
  for (int axis = 0; axis < 3; ++axis) {
    float at = ray.origin[axis], speed = ray.direction[axis];
    if (std::fabs(speed) < 1e-12f) {
      // Parallel to these two planes and not between them, so the ray misses.
      if (at < bounds.min[axis] || at > bounds.max[axis]) return {0, -1};
      continue;
    }
    float near = (bounds.min[axis] - at) / speed, far = (bounds.max[axis] - at) / speed;
    if (near > far) std::swap(near, far);
    span.from = std::max(span.from, near);
    span.to = std::min(span.to, far);
  }
  return span;
}

}  // namespace Engine
