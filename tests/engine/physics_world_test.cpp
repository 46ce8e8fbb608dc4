/*
 * Checks the queries of a whole world against a plain loop over its colliders. A fixture fills the
 * world at random, then moves, resizes, disables and destroys some colliders, and keeps its own
 * list of those that are left. The tests ask the world, measure the colliders of that list with
 * the functions for single shapes, and expect the same answers. Smaller tests at the end follow
 * one or a few colliders with distances worked out by hand.
 */
#include "engine/physics/physics_world.h"

#include <gtest/gtest.h>

#include "engine/physics/ray_test.h"
#include "engine/physics/sweep.h"
#include "physics_random.h"

using namespace Engine;

namespace {

std::vector<uint32_t> Ids(const std::vector<Collider*>& colliders) {
  std::vector<uint32_t> ids;
  for (Collider* c : colliders) ids.push_back(c->id);
  return ids;
}

std::vector<uint32_t> Ids(const std::vector<PhysicsHit>& hits) {
  std::vector<uint32_t> ids;
  for (const PhysicsHit& hit : hits) ids.push_back(hit.collider->id);
  return ids;
}

// A world with many colliders. Some of them were moved, resized, disabled or destroyed.
struct PhysicsCity : testing::Test {
  RandomShapes random;
  PhysicsWorld world;
  std::vector<Collider*> all;

  PhysicsCity() {
    for (int i = 0; i < 600; ++i)
      all.push_back(world.Create({.shape = random.Shape(),
                                  .at = random.Pose(40),
                                  .layer = i % 4,
                                  .isTrigger = i % 5 == 0,
                                  .enabled = i % 7 != 0}));
    for (int i = 0; i < 600; i += 3) world.Place(all[i], random.Pose(40));
    for (int i = 1; i < 600; i += 9) world.Resize(all[i], Shape::Box({random.Between(1, 90), 0.3f, 9}));
    // Multiples of 8 give 0 here and are turned off. The other multiples of 4 are turned on, even
    // if they were created disabled, such as 28.
    for (int i = 0; i < 600; i += 4) world.SetEnabled(all[i], i % 8);
    // Goes from the back, so that erasing an entry does not shift the ones still to come. 59
    // colliders go, and the other 541 stay in order of creation.
    for (int i = 590; i > 0; i -= 10) {
      world.Destroy(all[i]);
      all.erase(all.begin() + i);
    }
  }

  static bool Counts(const Collider& c, QueryFilter filter) {
    // Bit n of the mask stands for layer n: 0b0110 lets layers 1 and 2 through.
    return c.enabled && (filter.layers >> c.layer & 1) && (filter.triggers || !c.isTrigger);
  }
};

}  // namespace

TEST_F(PhysicsCity, QueriesFindWhatASearchThroughEverythingFinds) {
  size_t hits = 0;
  for (int i = 0; i < 3000; ++i) {
    QueryFilter filter{i % 3 ? AllLayers : 0b0110, i % 2 == 0};
    float length = i % 4 ? random.Between(1, 60) : Unlimited;
    Ray ray = random.RayTowards(20, 50);
    if (i % 10 == 0) ray.direction = {0, -1, 0};
    Pose place = random.Pose(40);
    Vector3 half = random.Size();
    std::vector<std::pair<float, uint32_t>> onRay, onBoxWay;
    std::vector<uint32_t> inBox, inBall;
    for (Collider* c : all) {
      if (!Counts(*c, filter)) continue;
      // Takes the place of an unlimited length. Colliders lie within 40 and rays start within 50
      // on each axis, so 1000 reaches past the whole city.
      float end = std::min(length, 1000.f);
      if (auto hit = HitByRay(c->shape, c->at, ray, end)) onRay.emplace_back(hit->distance, c->id);
      if (auto hit = SweepBox(half, place, ray.direction, end, c->shape, c->at))
        onBoxWay.emplace_back(hit->distance, c->id);
      if (Overlap(Shape::Box(half * 2), place, c->shape, c->at)) inBox.push_back(c->id);
      if (Overlap(Shape::Sphere(half.x), place, c->shape, c->at)) inBall.push_back(c->id);
    }
    // Pairs sort by distance and then by id, the order in which the world has to return its hits.
    std::sort(onRay.begin(), onRay.end());
    hits += onRay.size();
    auto found = world.RaycastAll(ray, length, filter);
    ASSERT_EQ(found.size(), onRay.size()) << "case " << i;
    for (size_t k = 0; k < found.size(); ++k) EXPECT_EQ(found[k].collider->id, onRay[k].second) << "case " << i;
    auto first = world.Raycast(ray, length, filter);
    ASSERT_EQ(bool(first), !onRay.empty()) << "case " << i;
    EXPECT_TRUE(!first || first->collider->id == onRay[0].second) << "case " << i;
    EXPECT_EQ(world.BoxCastAll(place, half, ray.direction, length, filter).size(), onBoxWay.size()) << "case " << i;
    // Compared without sorting: the loop above goes in order of creation, and the world has to
    // answer in the same order.
    EXPECT_EQ(Ids(world.OverlapBox(place, half, filter)), inBox) << "case " << i;
    EXPECT_EQ(Ids(world.OverlapSphere(place.position, half.x, filter)), inBall) << "case " << i;
  }
  EXPECT_GT(hits, 1000u);
}

TEST_F(PhysicsCity, SphereCastStopsAtTheFirstThingItDidNotStartIn) {
  int hits = 0;
  for (int i = 0; i < 3000; ++i) {
    Ray ray = random.RayTowards(20, 40);
    float radius = random.Between(0.1f, 1);
    PhysicsHit expected;
    for (Collider* c : all) {
      if (!c->enabled || Overlap(Shape::Sphere(radius), Pose{ray.origin, {}}, c->shape, c->at)) continue;
      auto hit = SweepSphere(ray.origin, radius, ray.direction, 30, c->shape, c->at);
      // Strictly nearer, so of two equal hits the one created first stays.
      if (hit && (!expected.collider || hit->distance < expected.distance)) expected = {c, hit->distance};
    }
    auto hit = world.SphereCast(ray, radius, 30);
    ASSERT_EQ(hit ? hit->collider : nullptr, expected.collider) << "case " << i;
    if (!hit) continue;
    ++hits;
    // At the moment of contact, the centre of the ball is one radius away from the point it
    // touches.
    EXPECT_NEAR(Distance(hit->point, ray.At(hit->distance)), radius, 2e-3) << "case " << i;
  }
  EXPECT_GT(hits, 500);
}

TEST(PhysicsWorld, ChangesCountForTheNextQuery) {
  PhysicsWorld world;
  // The direction has a length of 5, and still the distance is told in units of the world: the
  // wall at 10 with a half size of 1 is hit at 9.
  Ray forward{{}, {0, 0, 5}};
  auto distance = [&](float length = Unlimited) {
    auto hit = world.Raycast(forward, length);
    return hit ? hit->distance : -1;
  };
  Collider* wall = world.Create({.shape = Shape::Box({2, 2, 2}), .at = Pose{{0, 0, 10}, {}}});
  EXPECT_FLOAT_EQ(distance(), 9);
  EXPECT_EQ(distance(8.9f), -1);
  world.Place(wall, {{0, 0, 5000}, {}});
  EXPECT_FLOAT_EQ(distance(), 4999);
  world.Resize(wall, Shape::Sphere(10));
  EXPECT_FLOAT_EQ(distance(), 4990);
  world.SetEnabled(wall, false);
  EXPECT_EQ(distance(), -1);
  world.SetEnabled(wall, true);
  // A place that is not a number hides the collider from the query, and the next proper place has
  // to bring it back.
  world.Place(wall, {{NAN, 0, 0}, {}});
  EXPECT_EQ(distance(), -1);
  world.Place(wall, {{0, 0, 20}, {}});
  EXPECT_FLOAT_EQ(distance(), 10);
  world.Destroy(wall);
  EXPECT_EQ(distance(), -1);
  EXPECT_FALSE(world.Raycast({{}, {}}));
}

TEST(PhysicsWorld, EqualHitsComeInOrderOfCreation) {
  PhysicsWorld world;
  for (int i = 0; i < 6; ++i) world.Create({.shape = Shape::Box({2, 2, 2}), .at = Pose{{0, 0, i < 3 ? 8.f : 4.f}, {}}});
  EXPECT_EQ(Ids(world.RaycastAll({{}, {0, 0, 1}})), (std::vector<uint32_t>{4, 5, 6, 1, 2, 3}));
  EXPECT_EQ(world.Raycast({{}, {0, 0, 1}})->collider->id, 4u);
  // The ball reaches from z = 4 to z = 8 and into all six boxes; the limit of 5 keeps the ones
  // created first.
  EXPECT_EQ(Ids(world.OverlapSphere({0, 0, 6}, 2, {}, 5)), (std::vector<uint32_t>{1, 2, 3, 4, 5}));
}

TEST(PhysicsWorld, MeshHitsTellThePlaceOnTheTexture) {
  PhysicsWorld world;
  // A floor of 4 x 2 m. Seen from above, its texture has the x axis to the right, and the z axis upwards.
  auto floor = std::make_shared<TriangleMesh>(std::vector<Vector3>{{0, 0, 0}, {0, 0, 2}, {4, 0, 2}, {4, 0, 0}},
                                              std::vector<int>{0, 1, 2, 0, 2, 3},
                                              std::vector<Vector2>{{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  world.Create({.shape = Shape::Mesh(floor), .at = Pose{{10, 0, 0}, {}}});
  // The spots lie in both triangles and on the edge they share. {0.1, 0.9} becomes the point x =
  // 10.4, z = 1.8.
  for (Vector2 spot : {Vector2{0.1f, 0.9f}, {0.9f, 0.1f}, {0.5f, 0.5f}, {0.25f, 0.125f}}) {
    Vector3 point{10 + spot.x * 4, 0, spot.y * 2};
    auto hit = world.Raycast({point + Vector3{0, 3, 0}, {0, -1, 0}});
    ASSERT_TRUE(hit);
    EXPECT_NEAR(hit->textureCoordinate.x, spot.x, 1e-5);
    EXPECT_NEAR(hit->textureCoordinate.y, spot.y, 1e-5);
    EXPECT_EQ(hit->normal, Vector3::Up());
    EXPECT_FALSE(world.Raycast({point - Vector3{0, 3, 0}, {0, 1, 0}})) << "from behind";
  }
  EXPECT_THROW(TriangleMesh({{0, 0, 0}}, {0, 1, 2}), std::out_of_range);
}
