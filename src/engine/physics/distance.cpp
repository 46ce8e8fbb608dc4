/*
 * Measures how far a capsule is from a box, another capsule, a triangle or a mesh. A capsule is
 * treated as a segment with a radius: the closest points of the segment and the other shape give
 * distance and normal, and the radius is subtracted afterwards. Where the segment itself touches
 * the shape, these points coincide and give no direction, so each shape has its own fallback for
 * the normal. Boxes and meshes are measured in their own space, and the result is turned back to
 * the world.
 */
#include "engine/physics/distance.h"

#include "engine/physics/triangle_mesh.h"

namespace Engine {

namespace {

// Points that are closer than this count as one, since the direction between them would be unreliable.
constexpr float SamePoint = 1e-5f;

struct PointPair {
  Vector3 first, second;

  float SquaredDistance() const { return (first - second).SquaredLength(); }
};

struct Segment {
  Vector3 from, to;

  Vector3 At(float t) const { return from + (to - from) * t; }
};

PointPair ClosestPoints(const Segment& p, const Segment& q) {
  Vector3 dp = p.to - p.from, dq = q.to - q.from, between = p.from - q.from;
  float pp = dp.SquaredLength(), qq = dq.SquaredLength(), pq = Dot(dp, dq), bp = Dot(dp, between),
        bq = Dot(dq, between);
  // A squared length, so segments shorter than 1e-6 count as points. This also keeps the divisions
  // below from dividing by zero.
  constexpr float point = 1e-12f;
  if (pp < point && qq < point) return {p.from, q.from};
  if (pp < point) return {p.from, q.At(Clamp01(bq / qq))};
  if (qq < point) return {p.At(Clamp01(-bp / pp)), q.from};
  // This is pp * qq times the squared sine of the angle between the segments. The limit of 1e-6
  // below thus treats them as parallel if they are less than about 0.06 degrees apart.
  float square = pp * qq - pq * pq;
  // Parallel segments have no single closest pair. Taking the middle keeps the result from jumping between the ends.
  float s = square > 1e-6f * pp * qq ? Clamp01((pq * bq - bp * qq) / square) : 0.5f;
  float t = Clamp01((pq * s + bq) / qq);
  // The place on `p` is worked out again from `t`, because clamping `t` may have moved the closest
  // point.
  return {p.At(Clamp01((pq * t - bp) / pp)), q.At(t)};
}

// Checks which region of the triangle's plane `p` lies over: that of a corner, of an edge, or the inside.
Vector3 ClosestOnTriangle(const std::array<Vector3, 3>& corners, const Vector3& p) {
  const auto& [a, b, c] = corners;
  Vector3 ab = b - a, ac = c - a;
  float abA = Dot(ab, p - a), acA = Dot(ac, p - a);
  if (abA <= 0 && acA <= 0) return a;
  float abB = Dot(ab, p - b), acB = Dot(ac, p - b);
  if (abB >= 0 && acB <= abB) return b;
  // Proportional to the weight of corner c at the point below `p`; it is negative if `p` lies
  // beyond the edge ab. The divisor abA - abB is the squared length of ab: with a length of 4 and
  // `p` 1 along the edge, abA is 4 and abB is -12, which gives 4 / 16, a quarter of the way.
  float overAB = abA * acB - abB * acA;
  if (overAB <= 0 && abA >= 0 && abB <= 0) return a + ab * (abA / (abA - abB));
  float abC = Dot(ab, p - c), acC = Dot(ac, p - c);
  if (acC >= 0 && abC <= acC) return c;
  float overAC = abC * acA - abA * acC;
  if (overAC <= 0 && acA >= 0 && acC <= 0) return a + ac * (acA / (acA - acC));
  float overBC = abB * acC - abC * acB, fromB = acB - abB, fromC = abC - acC;
  if (overBC <= 0 && fromB >= 0 && fromC >= 0) return b + (c - b) * (fromB / (fromB + fromC));
  float sum = overAB + overAC + overBC;
  return a + ab * (overAC / sum) + ac * (overAB / sum);
}

Vector3 ClampInto(const Vector3& p, const Vector3& halfSize) { return Min(Max(p, -halfSize), halfSize); }

// Half the derivative of the squared distance between segment and box, by `t`. It never decreases along the segment,
// and is linear between the points where the segment crosses a plane of the box.
float DistanceSlope(const Segment& s, float t, const Vector3& halfSize) {
  Vector3 p = s.At(t);
  return Dot(p - ClampInto(p, halfSize), s.to - s.from);
}

// Looks for the place where the slope of the squared distance turns from negative to positive. The
// times at which the segment crosses the planes of the box are sorted, since the slope is linear
// between them and its zero can be interpolated exactly. There are at most two ends and six
// crossings, hence the array of 8.
float ClosestTimeToBox(const Segment& s, const Vector3& halfSize) {
  std::array<float, 8> times = {0, 1};
  int count = 2;
  Vector3 d = s.to - s.from;
  for (int axis = 0; axis < 3; ++axis) {
    if (std::fabs(d[axis]) < 1e-9f) continue;
    for (float plane : {-halfSize[axis], halfSize[axis]}) {
      float t = (plane - s.from[axis]) / d[axis];
      if (t <= 0 || t >= 1) continue;
      int place = count++;
      // Insertion needs no check for the start of the array: times[0] is 0 and `t` is greater. The
      // end time 1 stays last.
      for (; times[place - 1] > t; --place) times[place] = times[place - 1];
      times[place] = t;
    }
  }
  float slope = DistanceSlope(s, 0, halfSize);
  if (slope >= 0) return 0;
  for (int i = 1; i < count; ++i) {
    float next = DistanceSlope(s, times[i], halfSize);
    // With a slope of -6 at time 0 and 2 at time 0.5, the closest time is 0.5 * 6 / 8 = 0.375. The
    // divisor is positive, since `slope` is still negative here.
    if (next >= 0) return times[i - 1] + (times[i] - times[i - 1]) * -slope / (next - slope);
    slope = next;
  }
  return 1;
}

// The shortest way for the whole capsule to leave the box through one of its faces.
Gap WayOutOfBox(const Capsule& capsule, const Vector3& halfSize) {
  float shortest = INFINITY;
  Vector3 normal;
  for (int axis = 0; axis < 3; ++axis)
    for (float side : {-1.f, 1.f}) {
      // The end that lies deeper counts, since both have to get out. With a half size of 1 and
      // ends at 0.2 and 0.5 towards this side, the way is 0.8, and the radius is added at the end.
      float way = halfSize[axis] - std::min(side * capsule.from[axis], side * capsule.to[axis]);
      if (way >= shortest) continue;
      shortest = way;
      normal = {};
      normal[axis] = side;
    }
  return {-shortest - capsule.radius, normal, ClampInto(capsule.from, halfSize)};
}

PointPair ClosestPoints(const Segment& s, const std::array<Vector3, 3>& corners) {
  const auto& [a, b, c] = corners;
  Vector3 normal = Cross(b - a, c - a);
  // The normal isn't of unit length, but only the signs and the ratio of these two matter. Values
  // of 3 and -1 put the crossing at 3 / 4 of the segment.
  float from = Dot(normal, s.from - a), to = Dot(normal, s.to - a);
  if (from * to < 0) {
    // On a long thin triangle, rounding errors may move the closest point a little away from `crossing`, even if that
    // lies inside.
    constexpr float inside = 1e-4f;
    Vector3 crossing = s.At(from / (from - to));
    if ((ClosestOnTriangle(corners, crossing) - crossing).SquaredLength() < inside * inside)
      return {crossing, crossing};
  }
  // If the segment doesn't pass through the triangle, the closest pair includes an end of the
  // segment or a point on an edge, so testing these is enough.
  PointPair best{s.from, ClosestOnTriangle(corners, s.from)};
  auto take = [&](const PointPair& pair) {
    if (pair.SquaredDistance() < best.SquaredDistance()) best = pair;
  };
  take({s.to, ClosestOnTriangle(corners, s.to)});
  for (int i = 0; i < 3; ++i) take(ClosestPoints(s, Segment{corners[i], corners[(i + 1) % 3]}));
  return best;
}

Gap GapToMesh(const Capsule& capsule, const TriangleMesh& mesh, float reach) {
  Gap nearest;
  Bounds around = Grown(capsule.GetBounds(), reach);
  mesh.Walk([&](const Bounds& bounds) { return Meet(bounds, around); },
            [&](const TriangleMesh::Triangle& triangle) {
              Gap gap = GapToTriangle(capsule, triangle.corners);
              if (gap.distance < nearest.distance) nearest = gap;
            });
  return nearest;
}

Gap GapLocally(const Capsule& capsule, const Shape& shape, float reach) {
  if (shape.kind == Shape::Kind::Box) return GapToBox(capsule, shape.halfSize);
  return GapToMesh(capsule, *shape.mesh, reach);
}

}  // namespace

Gap GapToBox(const Capsule& capsule, const Vector3& halfSize) {
  Segment segment{capsule.from, capsule.to};
  Vector3 on = segment.At(ClosestTimeToBox(segment, halfSize)), point = ClampInto(on, halfSize);
  float distance = (on - point).Length();
  if (distance <= SamePoint) return WayOutOfBox(capsule, halfSize);
  return {distance - capsule.radius, (on - point) / distance, point};
}

Gap GapToCapsule(const Capsule& capsule, const Capsule& other) {
  auto [on, core] = ClosestPoints(Segment{capsule.from, capsule.to}, Segment{other.from, other.to});
  float distance = (on - core).Length();
  // Crossing segments have no direction between them. Any fixed unit vector avoids a division by
  // zero.
  Vector3 normal = distance > SamePoint ? (on - core) / distance : Vector3::Right();
  return {distance - capsule.radius - other.radius, normal, core + normal * other.radius};
}

Gap GapToTriangle(const Capsule& capsule, const std::array<Vector3, 3>& corners) {
  auto [on, point] = ClosestPoints(Segment{capsule.from, capsule.to}, corners);
  float distance = (on - point).Length();
  if (distance > SamePoint) return {distance - capsule.radius, (on - point) / distance, point};
  // The segment touches the triangle, so the capsule is sent to the side that the winding of the
  // corners defines as the front. The end farthest behind the plane sets the depth: with ends at
  // 0.3 and -0.2 and a radius of 0.5, the distance is -0.7.
  Vector3 normal = Cross(corners[1] - corners[0], corners[2] - corners[0]);
  normal = normal / normal.Length();
  float below = std::min(Dot(normal, capsule.from - corners[0]), Dot(normal, capsule.to - corners[0]));
  return {std::min(below, 0.f) - capsule.radius, normal, point};
}

Gap GapToShape(const Capsule& capsule, const Shape& shape, const Placement& at, float reach) {
  if (shape.kind == Shape::Kind::Sphere || shape.kind == Shape::Kind::Capsule)
    return GapToCapsule(capsule, Capsule(shape, at));
  Gap gap = GapLocally(capsule.LocalTo(at), shape, reach);
  gap.normal = at.DirectionToWorld(gap.normal);
  gap.point = at.ToWorld(gap.point);
  return gap;
}

}  // namespace Engine
