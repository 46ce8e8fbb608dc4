/*
 * Compares ray hits, overlaps and sweeps with answers found by slow searching. Random shapes and
 * places go both to the engine and to a search built on one helper, the closest point of a solid
 * to a given point. The search often gets shapes that are shrunk or grown by a hair, which leaves
 * room for either answer where bodies barely touch. Several tests also count their hits, so that
 * they fail when the random cases no longer reach what they check.
 */
#include <gtest/gtest.h>

#include "engine/physics/distance.h"
#include "engine/physics/ray_test.h"
#include "engine/physics/sweep.h"
#include "physics_random.h"

using namespace Engine;

// The checks here walk slowly towards the answer in double precision, and share no formula with the code they check.
namespace {

struct Point {
  double x, y, z;

  Point(double x, double y, double z) : x(x), y(y), z(z) {}
  Point(const Vector3& v) : x(v.x), y(v.y), z(v.z) {}
  Point operator+(const Point& b) const { return {x + b.x, y + b.y, z + b.z}; }
  Point operator-(const Point& b) const { return {x - b.x, y - b.y, z - b.z}; }
  Point operator*(double s) const { return {x * s, y * s, z * s}; }
  double Dot(const Point& b) const { return x * b.x + y * b.y + z * b.z; }
  double Length() const { return std::sqrt(Dot(*this)); }
};

// Clamps the way to p on each axis of the shape, then goes on by the radius. A capsule has its
// length on axis 1. A point inside comes back as it is, so its distance is 0. For a ball of radius
// 1 at the origin and p = {3, 0, 0}, the gap is 3 and the result {1, 0, 0}. A negative shrink
// makes the shape larger.
Point Closest(const Point& p, const Shape& shape, const Placement& at, double shrink = 0) {
  Point out = at.position, away = p - at.position;
  for (int i = 0; i < 3; ++i) {
    Point axis = at.axes[i];
    bool isBox = shape.kind == Shape::Kind::Box;
    double reach = isBox ? shape.halfSize[i] - shrink : i == 1 ? shape.halfSegment : 0;
    out = out + axis * std::clamp(away.Dot(axis), -reach, reach);
  }
  double gap = (p - out).Length(), radius = shape.radius - (shape.kind == Shape::Kind::Box ? 0 : shrink);
  return gap <= radius ? p : out + (p - out) * (radius / gap);
}

// Goes back and forth between the bodies, always to the closest point of the other one. This ends at their two closest
// points.
double SlowDistance(const Shape& a, const Placement& atA, const Shape& b, const Placement& atB, double shrink) {
  Point p = atA.position, q = atB.position;
  for (int i = 0; i < 3000; ++i) {
    p = Closest(q, a, atA, shrink);
    q = Closest(p, b, atB, shrink);
  }
  return (p - q).Length();
}

// Follows the ray, each time by the distance that is free around the current point. Returns where no distance is left,
// or -1 for a miss.
double SlowRay(const Ray& ray, double length, const Shape& shape, const Placement& at, double shrink) {
  double t = 0;
  // The shape is at least this free distance away, so a step cannot jump over the surface as long
  // as the direction has length 1. A start inside the shape returns 0 at once. Running out of
  // steps counts as a miss.
  for (int i = 0; i < 20000 && t <= length; ++i) {
    Point p = Point(ray.origin) + Point(ray.direction) * t;
    double free = (p - Closest(p, shape, at, shrink)).Length();
    if (free < 1e-5) return t;
    t += free;
  }
  return -1;
}

// Within this distance of touching, both results are right.
constexpr double Hair = 1e-3;

// Swaps a mesh for a box, since Closest() has no case for meshes.
Shape SolidShape(RandomShapes& random) {
  Shape shape = random.Shape();
  return shape.kind == Shape::Kind::Mesh ? Shape::Box(random.Size()) : shape;
}

Placement Shifted(const Placement& at, const Vector3& way) { return Pose{at.position + way, at.rotation}; }

}  // namespace

TEST(PhysicsShapes, RaysHitWhereTheSlowSearchDoes) {
  RandomShapes random;
  int hits = 0;
  for (int i = 0; i < 20000; ++i) {
    Shape shape = SolidShape(random);
    Placement at = random.Pose(3);
    Ray ray = random.RayTowards(3, 8);
    // The start lies in the shape or within a hair of it. A ray from inside the shrunk shape must
    // not hit. In the thin layer between the two sizes, both answers pass.
    if ((Point(ray.origin) - Closest(ray.origin, shape, at, -Hair)).Length() < 1e-5) {
      EXPECT_FALSE(SlowRay(ray, 0, shape, at, Hair) == 0 && HitByRay(shape, at, ray, 12)) << "from inside, case " << i;
      continue;
    }
    auto hit = HitByRay(shape, at, ray, 12);
    if (!hit) {
      EXPECT_LT(SlowRay(ray, 12, shape, at, Hair), 0) << "case " << i;
      continue;
    }
    ++hits;
    EXPECT_GE(SlowRay(ray, 12 + Hair, shape, at, -Hair), 0) << "case " << i;
    Point point = ray.At(hit->distance);
    EXPECT_LT((point - Closest(point, shape, at)).Length(), 1e-4) << "on the surface, case " << i;
    EXPECT_LT(Dot(hit->normal, ray.direction), 1e-3f) << "case " << i;
    // The smaller shape must not be reached more than 0.05 before the reported hit. For a hit
    // nearer than that, the length is negative and the search returns -1 at once.
    double free = SlowRay(ray, hit->distance - 0.05, shape, at, Hair);
    EXPECT_LT(free, 0) << "nothing before it, case " << i;
  }
  EXPECT_GT(hits, 1000);
}

TEST(PhysicsShapes, RaysSeeABoxOfTrianglesLikeABox) {
  RandomShapes random;
  for (int i = 0; i < 20000; ++i) {
    Vector3 size = random.Size();
    Placement at = random.Pose(3);
    Ray ray = random.RayTowards(3, 8);
    auto hit = [&](const Shape& shape) { return HitByRay(shape, at, ray, 12); };
    auto box = hit(Shape::Box(size)), mesh = hit(Shape::Mesh(BoxMesh(size)));
    auto smaller = hit(Shape::Box(size * 0.999f)), larger = hit(Shape::Box(size * 1.001f));
    // Near an edge, rounding may send the ray to another face. Such cases show when a slightly
    // smaller and a slightly larger box disagree about the hit or its normal, and are left out.
    bool atAnEdge = smaller && larger ? !(smaller->normal == larger->normal) : smaller || larger;
    if (atAnEdge) continue;
    ASSERT_EQ(bool(box), bool(mesh)) << "case " << i;
    if (!box) continue;
    EXPECT_NEAR(box->distance, mesh->distance, 1e-4) << "case " << i;
    EXPECT_LT((box->normal - mesh->normal).Length(), 1e-4) << "case " << i;
  }
}

TEST(PhysicsShapes, ShapesOverlapWhereTheSlowSearchFindsNoDistance) {
  RandomShapes random;
  int overlaps = 0;
  for (int i = 0; i < 3000; ++i) {
    Shape a = SolidShape(random), b = SolidShape(random);
    Placement atA = random.Pose(1.5f), atB = random.Pose(1.5f);
    bool overlap = Overlap(a, atA, b, atB);
    overlaps += overlap;
    EXPECT_EQ(overlap, Overlap(b, atB, a, atA)) << "case " << i;
    // Both bodies shrink or grow, so the gap between them changes by up to two hairs. Going back
    // and forth may near 0 slowly, hence the slack of 5 hairs for an overlap.
    double distance = SlowDistance(a, atA, b, atB, overlap ? -Hair : Hair);
    EXPECT_TRUE(overlap ? distance < 5 * Hair : distance > 0) << "case " << i << ": " << distance;
  }
  EXPECT_GT(overlaps, 500);
}

TEST(PhysicsShapes, TouchingIsNoOverlap) {
  Shape box = Shape::Box({1, 1, 1}), ball = Shape::Sphere(0.5f), mesh = Shape::Mesh(BoxMesh({1, 1, 1}));
  for (float away : {0.f, 0.1f, 33.3f, 250.7f})
    for (const Shape& a : {box, ball, mesh})
      for (const Shape& b : {box, ball}) {
        Placement left = Pose{{away, 0, 0}, {}};
        EXPECT_FALSE(Overlap(a, left, b, Pose{{away + 1, 0, 0}, {}}));
        EXPECT_TRUE(Overlap(a, left, b, Pose{{away + 0.99f, 0, 0}, {}}));
      }
}

TEST(PhysicsShapes, CapsulesKnowTheirDistanceToTriangles) {
  RandomShapes random;
  for (int i = 0; i < 3000; ++i) {
    std::array<Vector3, 3> corners{random.Point(2), random.Point(2), random.Point(2)};
    Capsule capsule{random.Point(2), random.Point(2), 0};
    // Measures the distance of the capsule's axis from each point of a fine grid on the triangle.
    double nearest = 100;
    constexpr int parts = 24;
    for (int u = 0; u <= parts; ++u)
      for (int v = 0; u + v <= parts; ++v) {
        Point p = Point(corners[0]) * (double(parts - u - v) / parts) + Point(corners[1]) * (double(u) / parts) +
                  Point(corners[2]) * (double(v) / parts);
        Point from = capsule.from, way = Point(capsule.to) - from;
        double t = std::clamp((p - from).Dot(way) / way.Dot(way), 0., 1.);
        nearest = std::min(nearest, (from + way * t - p).Length());
      }
    float distance = GapToTriangle(capsule, corners).distance;
    EXPECT_LE(distance, nearest + 1e-4) << "case " << i;
    // The grid can miss the closest point. Corners within 2 on each axis allow edges of up to 6.9,
    // so steps of up to 0.29, and half a step is below 0.15. With a radius of 0, a result of 0 or
    // less means that the axis meets the triangle, which the grid may not notice.
    EXPECT_TRUE(distance <= 0 || distance > nearest - 0.15) << "case " << i;
  }
}

TEST(PhysicsShapes, LongThinTrianglesCannotBeSlippedThrough) {
  std::array<Vector3, 3> sliver{Vector3{-1.57060742f, 1.92642689f, -0.514083505f},
                                {1.12329721f, -1.25068736f, 0.0721898079f},
                                {1.39035892f, -1.63763642f, -0.12095058f}};
  Vector3 from{1.68657088f, -0.214659095f, -1.27454734f}, to{-1.26244974f, 1.25721216f, -0.264346838f};
  EXPECT_LT(GapToTriangle({from, to, 0}, sliver).distance, 0);
}

// Compares each sweep with the overlaps along its way.
TEST(PhysicsShapes, SweepsEndAtTheFirstOverlap) {
  RandomShapes random;
  int hits = 0;
  constexpr float length = 8;
  for (int i = 0; i < 6000; ++i) {
    bool isBox = i % 2;
    Shape moving = isBox ? Shape::Box(random.Size()) : Shape::Sphere(random.Between(0.1f, 1)), still = random.Shape();
    Placement from = random.Pose(5), at = random.Pose(2);
    Vector3 way = (random.Point(3) - from.position).Normalized();
    auto hit = isBox ? SweepBox(moving.halfSize, from, way, length, still, at)
                     : SweepSphere(from.position, moving.radius, way, length, still, at);
    // A sweep that starts in an overlap has to report it too, or the check at t = 0 fails. The
    // margin of 0.002 allows for rounding at the contact.
    float free = hit ? hit->distance - 2e-3f : length;
    for (float t = 0; t < free; t += 0.05f)
      ASSERT_FALSE(Overlap(moving, Shifted(from, way * t), still, at)) << "case " << i << " at " << t;
    if (!hit) continue;
    ++hits;
    // Bodies that only brush each other hardly overlap. So this tries a slightly thicker body, a little further on.
    Shape thicker =
        isBox ? Shape::Box(moving.halfSize * 2 + Vector3::One() * 0.01f) : Shape::Sphere(moving.radius + 0.005f);
    EXPECT_TRUE(Overlap(thicker, Shifted(from, way * (hit->distance + 1e-3f)), still, at)) << "case " << i;
  }
  EXPECT_GT(hits, 1000);
}
