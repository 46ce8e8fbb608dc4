/*
 * Finds where a ray enters a collider's shape. The ray is turned into the shape's own space, where
 * a test for each kind of shape finds distance and normal. Only the normal has to be turned back,
 * since rotations keep distances. The tests of solids ignore the length limit and leave it to the
 * final check, while the test of meshes also uses it to skip parts of the tree.
 */
#include "engine/physics/ray_test.h"

#include "engine/physics/triangle_mesh.h"

namespace Engine {

namespace {

// The functions below work in the shape's own space.
using MaybeHit = std::optional<SurfaceHit>;

// The ray is inside the box from its last entry between two opposite faces to its first exit. With
// a half size of 1, a ray from x = -5 along +x enters at (-1 + 5) / 1 = 4 and leaves at 6.
MaybeHit HitBox(const Vector3& half, const Ray& ray) {
  float enter = -INFINITY, leave = INFINITY;
  int side = 0;
  for (int axis = 0; axis < 3; ++axis) {
    float at = ray.origin[axis], speed = ray.direction[axis];
    if (std::fabs(speed) < 1e-12f) {
      if (std::fabs(at) > half[axis]) return {};
      continue;
    }
    float toward = std::copysign(half[axis], speed);
    float near = (-toward - at) / speed, far = (toward - at) / speed;
    if (near > enter) {
      enter = near;
      side = axis;
    }
    leave = std::min(leave, far);
  }
  // A negative entry means that the ray starts inside the box or has it behind.
  if (enter > leave || enter < 0) return {};
  SurfaceHit hit{enter, {}};
  hit.normal[side] = ray.direction[side] > 0 ? -1 : 1;
  return hit;
}

MaybeHit HitSphere(const Vector3& center, float radius, const Ray& ray) {
  Vector3 away = ray.origin - center;
  float along = Dot(away, ray.direction);
  // Uses the ray's distance from the centre rather than a difference of large squares, which would be inexact for
  // spheres far away.
  float room = radius * radius - (away - ray.direction * along).SquaredLength();
  if (room < 0 || along > 0 || away.SquaredLength() <= radius * radius) return {};
  // From x = -5 along +x towards a unit sphere at the origin, `along` is -5 and `room` is 1, so
  // the hit is at 5 - 1 = 4.
  float distance = -along - std::sqrt(room);
  return SurfaceHit{distance, (away + ray.direction * distance) / radius};
}

// The side of a capsule, without its round ends.
MaybeHit HitTube(float halfSegment, float radius, const Ray& ray) {
  const auto& [o, d] = ray;
  float flat = d.x * d.x + d.z * d.z;
  if (flat < 1e-12f) return {};
  float closest = -(o.x * d.x + o.z * d.z) / flat;
  float x = o.x + d.x * closest, z = o.z + d.z * closest, room = radius * radius - x * x - z * z;
  if (room < 0) return {};
  // `room` is measured across the axis, where the ray covers only sqrt(flat) per unit of its
  // length.
  float distance = closest - std::sqrt(room / flat);
  Vector3 point = ray.At(distance);
  if (distance < 0 || std::fabs(point.y) > halfSegment) return {};
  return SurfaceHit{distance, Vector3{point.x, 0, point.z} / radius};
}

MaybeHit HitCapsule(float halfSegment, float radius, const Ray& ray) {
  Vector3 core{0, std::clamp(ray.origin.y, -halfSegment, halfSegment), 0};
  // Without this check, a ray that starts in the middle of a long capsule and points up would hit
  // the top sphere from below.
  if ((ray.origin - core).SquaredLength() <= radius * radius) return {};
  // The capsule lies within the endless tube, so a hit on its side comes before any hit on the
  // round ends.
  if (auto hit = HitTube(halfSegment, radius, ray)) return hit;
  auto top = HitSphere({0, halfSegment, 0}, radius, ray), bottom = HitSphere({0, -halfSegment, 0}, radius, ray);
  if (!top || !bottom) return top ? top : bottom;
  return top->distance < bottom->distance ? top : bottom;
}

MaybeHit HitTriangle(const TriangleMesh::Triangle& triangle, const Ray& ray) {
  const auto& [a, b, c] = triangle.corners;
  Vector3 ab = b - a, ac = c - a, normal = Cross(ab, ac);
  // Positive only if the ray runs against the normal. Dropping the rest removes back sides and
  // parallel rays, and keeps the divisors below above zero.
  float facing = -Dot(ray.direction, normal);
  if (facing <= 0) return {};
  Vector3 away = ray.origin - a, turned = Cross(away, ray.direction);
  float distance = Dot(away, normal) / facing, weight1 = Dot(ac, turned) / facing, weight2 = -Dot(ab, turned) / facing;
  // The triangle counts as slightly larger, so that no ray slips through between two neighbours.
  constexpr float rim = 1e-5f;
  if (distance < 0 || weight1 < -rim || weight2 < -rim || weight1 + weight2 > 1 + rim) return {};
  return SurfaceHit{distance, normal / normal.Length(), triangle.number, weight1, weight2};
}

MaybeHit HitMesh(const TriangleMesh& mesh, const Ray& ray, float length) {
  MaybeHit nearest;
  auto enters = [&](const Bounds& bounds) { return !Clip(ray, length, Grown(bounds, 1e-4f)).IsEmpty(); };
  mesh.Walk(enters, [&](const TriangleMesh::Triangle& triangle) {
    auto hit = HitTriangle(triangle, ray);
    if (!hit || hit->distance > length) return;
    // `enters` reads the same variable, so each hit also lets the walk skip boxes that begin
    // farther away.
    length = hit->distance;
    nearest = hit;
  });
  return nearest;
}

MaybeHit HitLocally(const Shape& shape, const Ray& ray, float length) {
  switch (shape.kind) {
    case Shape::Kind::Box:
      return HitBox(shape.halfSize, ray);
    case Shape::Kind::Sphere:
      return HitSphere({}, shape.radius, ray);
    case Shape::Kind::Capsule:
      return HitCapsule(shape.halfSegment, shape.radius, ray);
    case Shape::Kind::Mesh:
      return HitMesh(*shape.mesh, ray, length);
  }
  return {};
}

}  // namespace

std::optional<SurfaceHit> HitByRay(const Shape& shape, const Placement& at, const Ray& ray, float length) {
  Ray local{at.ToLocal(ray.origin), at.DirectionToLocal(ray.direction)};
  auto hit = HitLocally(shape, local, length);
  if (!hit || !(hit->distance <= length)) return {};  // negated, so that a pose with NaN is never hit
  hit->normal = at.DirectionToWorld(hit->normal);
  return hit;
}

}  // namespace Engine
