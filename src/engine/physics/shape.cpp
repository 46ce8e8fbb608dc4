/*
 * Builds shapes from full sizes, which are stored as halves without their sign, and encloses
 * placed shapes in axis-aligned bounds.
 */
#include "engine/physics/shape.h"

#include "engine/physics/triangle_mesh.h"

namespace Engine {

Shape Shape::Box(const Vector3& size) {
  Shape shape;
  shape.halfSize = Abs(size) * 0.5f;
  return shape;
}

Shape Shape::Sphere(float radius) {
  Shape shape;
  shape.kind = Kind::Sphere;
  shape.radius = std::fabs(radius);
  return shape;
}

Shape Shape::Capsule(float radius, float height) {
  Shape shape;
  shape.kind = Kind::Capsule;
  shape.radius = std::fabs(radius);
  // A radius of 0.5 and a height of 2 give 1 - 0.5 = 0.5. A height of 0.6 would give -0.2, which
  // becomes 0, a sphere.
  shape.halfSegment = std::max(0.f, std::fabs(height) / 2 - shape.radius);
  return shape;
}

Shape Shape::Mesh(std::shared_ptr<const TriangleMesh> mesh) {
  Shape shape;
  shape.kind = Kind::Mesh;
  shape.mesh = std::move(mesh);
  return shape;
}

static Bounds BoundsOfBox(const Vector3& center, const Vector3& halfSize, const Placement& at) {
  // Adds up how far each turned half axis reaches along the world axes. A cube of half size 1,
  // turned by 45 degrees around y, reaches 1.41 along x and z, but still 1 along y.
  Vector3 reach = Abs(at.axes[0]) * halfSize.x + Abs(at.axes[1]) * halfSize.y + Abs(at.axes[2]) * halfSize.z;
  Vector3 middle = at.ToWorld(center);
  return {middle - reach, middle + reach};
}

Bounds BoundsOf(const Shape& shape, const Placement& at) {
  if (shape.kind == Shape::Kind::Box) return BoundsOfBox({}, shape.halfSize, at);
  if (shape.kind != Shape::Kind::Mesh) return Capsule(shape, at).GetBounds();
  const Bounds& local = shape.mesh->GetBounds();
  return BoundsOfBox(local.Center(), local.Size() * 0.5f, at);
}

Capsule::Capsule(const Shape& shape, const Placement& at) : radius(shape.radius) {
  Vector3 half = at.axes[1] * shape.halfSegment;
  from = at.position - half;
  to = at.position + half;
}

}  // namespace Engine
