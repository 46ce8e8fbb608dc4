/*
 * Tells whether two placed shapes overlap, and where a moving box or sphere first hits one. Boxes
 * against boxes or triangles use a separating axis test over time; pairs with a round shape follow
 * the gap between the two until it closes. A test that involves a box or a mesh runs in the space
 * of one of them, and its result is turned back to world space. Meshes are tested triangle by
 * triangle, and the nearest hit wins. Directions need unit length, except for the zero direction
 * with length 0 that `Overlap` uses.
 */
#include "engine/physics/sweep.h"

#include "engine/physics/distance.h"
#include "engine/physics/triangle_mesh.h"

namespace Engine {

namespace {

using MaybeHit = std::optional<SweepHit>;

// The separating axis test for moving bodies: two convex bodies meet as long as their projections ("shadows") overlap
// on every axis.
class Shadows {
 public:
  Shadows(const Vector3& direction, float length) : direction(direction), length(length) {}

  // Tests one more axis. On it, the moving body reaches from `middle` - `reach` to `middle` + `reach`, and the other
  // one from `low` to `high`. False if they can't meet.
  bool Meet(const Vector3& axis, float middle, float reach, float low, float high) {
    // `first` and `last` are the shifts along the axis at which the shadows start and stop
    // overlapping. A box of half size 1 at x = -5, moving along +x to one of the same size at the
    // origin, gets 3 and 7.
    float speed = Dot(direction, axis), first = low - reach - middle, last = high + reach - middle;
    // The whole path is too short to matter on this axis, so the shadows must already overlap by
    // more than a touch.
    if (std::fabs(speed) * length <= TouchDepth) return first < -TouchDepth && last > TouchDepth;
    if (speed < 0) std::swap(first, last);
    // The exit counts as soon as only `TouchDepth` of overlap remains, so that a body resting on a
    // surface can move off it.
    float in = first / speed, out = last / speed - TouchDepth / std::fabs(speed);
    // The axis whose shadows meet last decides the contact, and its normal points against the
    // motion.
    if (in > enter) {
      enter = in;
      normal = speed > 0 ? -axis : axis;
    }
    leave = std::min(leave, out);
    return enter < leave && leave > 0 && enter <= length;
  }

  // The entry is negative if the bodies overlap at the start. After a sweep without motion it is
  // still -INFINITY, and no normal has been picked.
  SweepHit Hit() const { return {std::max(enter, 0.f), normal, {}}; }

 private:
  Vector3 direction, normal;
  float length, enter = -INFINITY, leave = INFINITY;
};

float Reach(const Vector3& halfSize, const Placement& box, const Vector3& axis) {
  return halfSize.x * std::fabs(Dot(box.axes[0], axis)) + halfSize.y * std::fabs(Dot(box.axes[1], axis)) +
         halfSize.z * std::fabs(Dot(box.axes[2], axis));
}

// The other box lies at the origin.
MaybeHit SweepBoxToBox(const Vector3& halfSize, const Placement& box, const Vector3& direction, float length,
                       const Vector3& otherHalf) {
  Shadows shadows(direction, length);
  auto meet = [&](const Vector3& axis) {
    float other = Dot(Abs(axis), otherHalf);
    return shadows.Meet(axis, Dot(box.position, axis), Reach(halfSize, box, axis), -other, other);
  };
  const Vector3 straight[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
  for (int i = 0; i < 3; ++i)
    if (!meet(straight[i]) || !meet(box.axes[i])) return {};
  // With the six face axes, this makes up to 15 axes: two boxes can also be separated by a plane
  // along one edge of each.
  for (const Vector3& edge : box.axes)
    for (const Vector3& otherEdge : straight) {
      Vector3 axis = Cross(edge, otherEdge);
      float size = axis.Length();
      // Parallel edges need no test of their own, since the axes of the faces cover them.
      if (size > 1e-3f && !meet(axis / size)) return {};
    }
  return shadows.Hit();
}

MaybeHit SweepBoxToTriangle(const Vector3& halfSize, const Placement& box, const Vector3& direction, float length,
                            const std::array<Vector3, 3>& corners) {
  Shadows shadows(direction, length);
  auto meet = [&](const Vector3& axis, float shortest) {
    float size = axis.Length();
    if (size <= shortest) return true;
    Vector3 unit = axis / size;
    float a = Dot(corners[0], unit), b = Dot(corners[1], unit), c = Dot(corners[2], unit);
    return shadows.Meet(unit, Dot(box.position, unit), Reach(halfSize, box, unit), std::min({a, b, c}),
                        std::max({a, b, c}));
  };
  if (!meet(Cross(corners[1] - corners[0], corners[2] - corners[0]), 0)) return {};
  for (const Vector3& axis : box.axes)
    if (!meet(axis, 0)) return {};
  for (int i = 0; i < 3; ++i) {
    Vector3 edge = corners[(i + 1) % 3] - corners[i];
    // The cross product grows with the length of the edge, so its lower limit does too. It drops
    // nearly parallel pairs, whatever the size of the triangle.
    for (const Vector3& axis : box.axes)
      if (!meet(Cross(axis, edge), 1e-3f * edge.Length())) return {};
  }
  return shadows.Hit();
}

// Calls `sweep(corners)` for each triangle near the path of a body that starts within `start`, and returns the nearest
// hit.
template <class Sweep>
MaybeHit NearestTriangle(const TriangleMesh& mesh, const Bounds& start, const Vector3& travel, Sweep sweep) {
  MaybeHit nearest;
  Bounds path = Grown(Swept(start, travel), TouchDepth);
  mesh.Walk([&](const Bounds& bounds) { return Meet(bounds, path); },
            [&](const TriangleMesh::Triangle& triangle) {
              MaybeHit hit = sweep(triangle.corners);
              if (hit && (!nearest || hit->distance < nearest->distance)) nearest = hit;
            });
  return nearest;
}

MaybeHit SweepBoxToMesh(const Vector3& halfSize, const Placement& box, const Vector3& direction, float length,
                        const TriangleMesh& mesh) {
  Shape shape = Shape::Box(halfSize * 2);
  return NearestTriangle(mesh, BoundsOf(shape, box), direction * length, [&](const std::array<Vector3, 3>& corners) {
    return SweepBoxToTriangle(halfSize, box, direction, length, corners);
  });
}

// Finds the first contact by Newton's method. While a convex body moves, its gap to another one is a convex curve, so
// that a step along the slope never goes past the contact. `gapAt(distance)` returns the gap after moving that far.
template <class GapAt>
MaybeHit FollowGap(const Vector3& direction, float length, GapAt gapAt) {
  constexpr float contact = 1e-5f;
  float moved = 0;
  for (int step = 0; step < 32; ++step) {
    Gap gap = gapAt(moved);
    // A deep overlap at the start is a hit in any direction, even if the body moves out.
    if (step == 0 && gap.distance < -TouchDepth) return SweepHit{0, gap.normal, gap.point};
    // The gap is convex, so once it stops closing, it never will again. This comes before the
    // contact test, so that a body can slide along a surface or move off it.
    float closing = -Dot(gap.normal, direction);
    if (closing <= 1e-6f) return {};
    if (gap.distance < contact) return SweepHit{moved, gap.normal, gap.point};
    // With a gap of 2 that closes by 0.5 per metre, this moves by 4.
    moved += gap.distance / closing;
    if (moved > length) return {};
  }
  return {};
}

MaybeHit SweepCapsuleToBox(const Capsule& capsule, const Vector3& direction, float length, const Vector3& halfSize) {
  return FollowGap(direction, length,
                   [&](float moved) { return GapToBox(capsule.MovedBy(direction * moved), halfSize); });
}

MaybeHit SweepCapsuleToMesh(const Capsule& capsule, const Vector3& direction, float length, const TriangleMesh& mesh) {
  return NearestTriangle(mesh, capsule.GetBounds(), direction * length, [&](const std::array<Vector3, 3>& corners) {
    return FollowGap(direction, length,
                     [&](float moved) { return GapToTriangle(capsule.MovedBy(direction * moved), corners); });
  });
}

// Turns the motion around: the box stands still, and the capsule moves towards it.
MaybeHit SweepBoxToCapsule(const Vector3& halfSize, const Placement& box, const Vector3& direction, float length,
                           const Capsule& capsule) {
  auto hit = SweepCapsuleToBox(capsule.LocalTo(box), -box.DirectionToLocal(direction), length, halfSize);
  if (!hit) return {};
  // The normal points from the box to the capsule, so it is negated. The point was found with the
  // box at its start, and has to travel along with it.
  return SweepHit{hit->distance, -box.DirectionToWorld(hit->normal),
                  box.ToWorld(hit->point) + direction * hit->distance};
}

bool IsRound(const Shape& shape) { return shape.kind == Shape::Kind::Sphere || shape.kind == Shape::Kind::Capsule; }

SweepHit ToWorld(const SweepHit& hit, const Placement& at) {
  return {hit.distance, at.DirectionToWorld(hit.normal), at.ToWorld(hit.point)};
}

}  // namespace

bool Overlap(const Shape& a, const Placement& atA, const Shape& b, const Placement& atB) {
  if (IsRound(a)) return GapToShape(Capsule(a, atA), b, atB, 0).distance < -TouchDepth;
  // Swaps the two so that a round shape comes first or a mesh last. One swap is enough to reach
  // the case above or below.
  if (IsRound(b) || a.kind == Shape::Kind::Mesh) return b.kind != Shape::Kind::Mesh && Overlap(b, atB, a, atA);
  // Without motion, every axis just compares the shadows where they are.
  return SweepBox(a.halfSize, atA, {}, 0, b, atB).has_value();
}

std::optional<SweepHit> SweepBox(const Vector3& halfSize, const Placement& box, const Vector3& direction, float length,
                                 const Shape& shape, const Placement& at) {
  if (IsRound(shape)) return SweepBoxToCapsule(halfSize, box, direction, length, Capsule(shape, at));
  Placement local = at.ToLocal(box);
  Vector3 way = at.DirectionToLocal(direction);
  auto hit = shape.kind == Shape::Kind::Box ? SweepBoxToBox(halfSize, local, way, length, shape.halfSize)
                                            : SweepBoxToMesh(halfSize, local, way, length, *shape.mesh);
  if (!hit) return {};
  return ToWorld(*hit, at);
}

std::optional<SweepHit> SweepSphere(const Vector3& center, float radius, const Vector3& direction, float length,
                                    const Shape& shape, const Placement& at) {
  // A sphere is a capsule whose two ends coincide, so it can use the same gap functions.
  Capsule sphere(center, center, radius);
  if (IsRound(shape)) {
    Capsule other(shape, at);
    return FollowGap(direction, length,
                     [&](float moved) { return GapToCapsule(sphere.MovedBy(direction * moved), other); });
  }
  Capsule local = sphere.LocalTo(at);
  Vector3 localDirection = at.DirectionToLocal(direction);
  auto hit = shape.kind == Shape::Kind::Box ? SweepCapsuleToBox(local, localDirection, length, shape.halfSize)
                                            : SweepCapsuleToMesh(local, localDirection, length, *shape.mesh);
  if (!hit) return {};
  return ToWorld(*hit, at);
}

}  // namespace Engine
