#pragma once
#include <memory>

#include "engine/physics/placement.h"

namespace Engine {

class TriangleMesh;

// A collider's shape around its own origin, with the scale applied. Capsules stand along the y axis.
struct Shape {
  enum class Kind { Box, Sphere, Capsule, Mesh };

  Kind kind = Kind::Box;
  Vector3 halfSize;
  float radius = 0;
  float halfSegment = 0;  // of a capsule: from its middle to the centre of either round end
  std::shared_ptr<const TriangleMesh> mesh;

  static Shape Box(const Vector3& size);
  static Shape Sphere(float radius);
  // The height includes both round ends. If it is less than the diameter, the result is a sphere.
  static Shape Capsule(float radius, float height);
  static Shape Mesh(std::shared_ptr<const TriangleMesh> mesh);
};

Bounds BoundsOf(const Shape& shape, const Placement& at);

// A sphere or a capsule: all points within `radius` of the line from `from` to `to`.
struct Capsule {
  Vector3 from, to;
  float radius = 0;

  Capsule() = default;
  Capsule(const Vector3& from, const Vector3& to, float radius) : from(from), to(to), radius(radius) {}
  Capsule(const Shape& shape, const Placement& at);

  Capsule MovedBy(const Vector3& v) const { return {from + v, to + v, radius}; }
  Capsule LocalTo(const Placement& at) const { return {at.ToLocal(from), at.ToLocal(to), radius}; }
  Bounds GetBounds() const { return Grown(Around(from, to), radius); }
};

}  // namespace Engine
