/*
 * Drives walking capsules, a way finder and a car body through small worlds of boxes, and compares
 * where they end up. `Walker` adds gravity to a `CapsuleMover`, which moves the collider itself,
 * so tests read the result from the collider's pose. Cars are advanced by `BoxBody::Step` in steps
 * of 0.02 seconds. Tests that try several speeds or rates in one world destroy the body after each
 * round, so that it is not in the way of the next.
 */
#include <gtest/gtest.h>

#include <limits>
#include <span>

#include "engine/physics/box_body.h"
#include "engine/physics/capsule_mover.h"
#include "engine/physics/sweep.h"
#include "engine/physics/way_finder.h"
#include "physics_random.h"

using namespace Engine;

namespace {

constexpr float Gravity = -20;

struct PhysicsMovers : testing::Test {
  PhysicsWorld world;

  // `size` is the full extent and the pose gives the centre, so a box 1 high at y = -0.5 has its
  // top at 0.
  Collider* Box(const Vector3& size, const Pose& pose) { return world.Create({.shape = Shape::Box(size), .at = pose}); }
  Collider* Floor() { return Box({100, 1, 100}, {{0, -0.5f, 0}, {}}); }
  // A plane of the given slope through the origin, rising along z.
  void Ramp(float degrees) {
    // A negative pitch lifts the forward end. The centre is moved half the thickness along the
    // turned down axis, which keeps the upper face on the origin.
    Quaternion turn = Quaternion::FromEuler(-degrees, 0, 0);
    Box({60, 1, 60}, {turn * Vector3{0, -0.5f, 0}, turn});
  }
  Collider* Person(const Vector3& feet) {
    // The centre is half the height, 0.9, above the feet, plus 0.02 so that the capsule starts
    // just clear of the ground.
    return world.Create({.shape = Shape::Capsule(0.3f, 1.8f), .at = Pose{feet + Vector3{0, 0.92f, 0}, {}}});
  }
};

// Walks like a player, and falls faster and faster until there is ground below.
struct Walker {
  CapsuleMover mover;
  Collider* body;
  float seconds = 1 / 60.f, fall = 0;

  Walker(PhysicsWorld& world, Collider* body) : mover(world, body), body(body) {}
  TouchedSides Walk(const Vector3& velocity, int frames = 1) {
    TouchedSides touched;
    for (int i = 0; i < frames; ++i) {
      // Gravity is added on the ground too: from 0, one frame at 60 per second gives -1/3 and a
      // move of -0.0056. This small push downwards lets the mover find the ground again.
      fall += Gravity * seconds;
      touched = mover.Move((velocity + Vector3{0, fall, 0}) * seconds);
      if (touched.below) fall = 0;
    }
    // Tells what the last frame touched, not all frames together.
    return touched;
  }
  // The middle of the capsule, not its feet. The reference follows the body, so a place to compare
  // with later has to be copied.
  const Vector3& Place() const { return body->at.position; }
};

}  // namespace

TEST_F(PhysicsMovers, TwoPlayersInOnePlaceMoveApartSlowly) {
  Floor();
  Walker walker(world, Person({0, 0, 0}));
  Person({0.1f, 0, 0});
  float x = 0;
  for (int i = 0; i < 60; ++i) {
    walker.Walk({});
    // The two start 0.1 apart and need 0.6, the sum of their radii. They must not be thrown apart
    // in one frame.
    EXPECT_LT(std::abs(walker.Place().x - x), 0.06f);
    x = walker.Place().x;
  }
  EXPECT_LT(x, -0.45f) << "beside each other";
}

TEST_F(PhysicsMovers, TheGroundIsTouchedInEveryFrame) {
  Ramp(30);
  for (float rate : {60.f, 120.f}) {
    Walker walker(world, Person({0, 0.5f, 0}));
    walker.seconds = 1 / rate;
    walker.Walk({}, int(rate));
    Vector3 start = walker.Place();
    int felt = 0;
    // The move is what one frame of gravity amounts to, -0.0056 at 60 frames a second and -0.0014
    // at 120. Even the smaller one must report the ground.
    for (int i = 0; i < 2000; ++i) felt += walker.mover.Move({0, Gravity / rate / rate, 0}).below;
    EXPECT_EQ(felt, 2000) << rate;
    EXPECT_LT(Distance(start, walker.Place()), 1e-4) << "creeps at " << rate;
    world.Destroy(walker.body);
  }
}

TEST_F(PhysicsMovers, FindTheirWay) {
  Floor();
  // This wall ends at x = 5 and the next begins at 6.2, which leaves a passage 1.2 wide around x =
  // 5.6.
  Box({30, 4, 1}, {{-10, 2, 5}, {}});  // a wall with a passage
  Box({30, 4, 1}, {{21.2f, 2, 5}, {}});
  Box({4, 1, 4}, {{20, 0.5f, -20}, {}});  // too high to climb
  Quaternion slope = Quaternion::FromEuler(-30, 0, 0);
  Box({4, 1, 20}, {slope * Vector3{0, -0.5f, 10} + Vector3{-40, 0, 0}, slope});
  auto* body = Person({0, 0, 0});
  WayFinder finder(world, *body, 45);
  // The finder works with the middle of the body: 0.9 of half height and a gap of 0.01 above the
  // feet.
  auto middle = [](const Vector3& feet) { return feet + Vector3{0, 0.91f, 0}; };
  auto find = [&](const Vector3& to) { return finder.FindWay(middle({}), middle(to)); };
  world.SetEnabled(body, false);
  EXPECT_EQ(find({8, 0, -3}).size(), 1u) << "straight";
  auto through = find({0, 0, 9});
  ASSERT_GE(through.size(), 2u);
  EXPECT_LE(through.size(), 4u);
  // The last point is the goal, so just the corners before it must lie in the passage.
  for (auto& corner : std::span(through).first(through.size() - 1)) EXPECT_NEAR(corner.x, 5.6f, 0.7f);
  EXPECT_TRUE(find({20, 1, -20}).empty());
  // On a slope of 30 degrees, height 4 is reached at z = 4 / tan 30, about 6.93.
  auto up = find({-40, 4, 4 / std::tan(30 * DegToRad)});
  ASSERT_FALSE(up.empty());
  EXPECT_NEAR(up.back().y, 4.91f, 0.1f);

  auto beside = finder.FindPlace(middle({0, 0, 5}), 2);
  ASSERT_TRUE(beside) << "not in the wall";
  // Half the wall and the radius make 0.8, so the nearest free place is close to 1 from the middle
  // of the wall.
  EXPECT_NEAR(std::abs(beside->z - 5), 1, 0.26f);
  EXPECT_FALSE(finder.FindPlace({0, 30, 0}, 2));
}

TEST_F(PhysicsMovers, SlidesAlongWalls) {
  Floor();
  Box({1, 4, 40}, {{2, 2, 0}, {}});
  Walker walker(world, Person({0, 0, 0}));
  TouchedSides touched = walker.Walk({3, 0, 3}, 120);
  EXPECT_TRUE(touched.sides && touched.below && !touched.above);
  // The wall's face is at x = 1.5, less the radius of 0.3 and the gap of 0.01. Along the wall no
  // speed is lost: 3 a second for 2 seconds is 6.
  EXPECT_NEAR(walker.Place().x, 1.5f - 0.3f - 0.01f, 1e-3);
  EXPECT_NEAR(walker.Place().z, 6, 0.05);
}

TEST_F(PhysicsMovers, ExtremeSpeedsPassNoWall) {
  Floor();
  Box({1, 4, 40}, {{2, 2, 0}, {}});
  // The largest values overflow or are not finite. A position that became NaN would fail both
  // comparisons below.
  for (float speed : {1e9f, 1e19f, 1e38f, std::numeric_limits<float>::infinity(), std::nanf("")}) {
    Walker walker(world, Person({0, 0, 0}));
    walker.Walk({speed, 0, 0}, 3);
    EXPECT_GE(walker.Place().x, 0) << speed;
    EXPECT_LE(walker.Place().x, 1.2f) << speed << " went through the wall";
    world.Destroy(walker.body);
  }
}

TEST_F(PhysicsMovers, SeamsDoNotCatch) {
  for (bool isMesh : {false, true}) {
    std::vector<Collider*> ground;
    for (int i = -2; i < 25; ++i)
      for (int k = -2; k < 25; ++k) {
        // The tiles lie flush, once as boxes and once as meshes. An edge between two of them must
        // not be reported as a side, nor slow the walker on its 9 by 12 units.
        Vector3 size{0.7f, 1, 0.7f};
        ground.push_back(world.Create({.shape = isMesh ? Shape::Mesh(BoxMesh(size)) : Shape::Box(size),
                                       .at = Pose{{i * 0.7f, -0.5f, k * 0.7f}, {}}}));
      }
    Walker walker(world, Person({0, 0, 0}));
    walker.Walk({}, 10);
    Vector3 start = walker.Place();
    for (int i = 0; i < 180; ++i) {
      TouchedSides touched = walker.Walk({3, 0, 4});
      ASSERT_TRUE(touched.below && !touched.sides) << "frame " << i;
    }
    EXPECT_LT(Distance(walker.Place(), start + Vector3{9, 0, 12}), 1e-2);
    world.Destroy(walker.body);
    for (Collider* c : ground) world.Destroy(c);
  }
}

TEST_F(PhysicsMovers, ClimbsUpToItsSlopeLimit) {
  struct Case {
    float slope, limit;
    bool climbs;
  };
  for (Case c : {Case{20, 45, true}, {45, 45, true}, {47, 45, false}, {60, 45, false}, {35, 30, false}}) {
    // A world of its own for each case, with the ramp starting at z = 2 after flat ground. The
    // limit itself still counts as climbable, as the case of 45 and 45 shows.
    PhysicsWorld hill;
    Quaternion turn = Quaternion::FromEuler(-c.slope, 0, 0);
    hill.Create({.shape = Shape::Box({100, 1, 100}), .at = Pose{{0, -0.5f, 0}, {}}});
    hill.Create({.shape = Shape::Box({60, 1, 60}), .at = Pose{Vector3{0, 0, 2} + turn * Vector3{0, -0.5f, 0}, turn}});
    Collider* body = hill.Create({.shape = Shape::Capsule(0.3f, 1.8f), .at = Pose{{0, 0.92f, 0}, {}}});
    Walker walker(hill, body);
    walker.mover.slopeLimit = c.limit;
    walker.Walk({0, 0, 4}, 120);
    if (c.climbs)
      EXPECT_GT(walker.Place().y, 2) << c.slope;
    else
      EXPECT_LT(walker.Place().y, 1.2f) << c.slope;
  }
}

TEST_F(PhysicsMovers, OthersBlockButNotTheOwnParts) {
  Floor();
  Walker walker(world, Person({0, 0, 0}));
  Collider* other = Person({3, 0, 0});
  Collider* bag = Box({1, 1, 1}, {{0, 1, 0}, {}});
  Collider* zone = Box({1, 1, 1}, {{1, 1, 0}, {}});
  world.SetIsTrigger(zone, true);
  // Sharing a group keeps the bag, which overlaps the walker, from blocking it. The zone lies in
  // the way too, but is a trigger.
  walker.body->group = bag->group = 7;
  std::vector<Collider*> touched;
  Vector3 normal;
  walker.mover.onContact = [&](const MoverContact& contact) {
    // Leaves out the ground, whose normal points up.
    if (contact.normal.y > 0.5f) return;
    touched.push_back(contact.collider);
    normal = contact.normal;
  };
  walker.Walk({4, 0, 0}, 60);
  EXPECT_NEAR(walker.Place().x, 3 - 0.6f - 0.01f, 1e-3);
  ASSERT_FALSE(touched.empty());
  for (Collider* c : touched) EXPECT_EQ(c, other);
  EXPECT_LT(Distance(normal, {-1, 0, 0}), 1e-3f);
  other->layer = 3;
  // With this pair of layers switched off the other person no longer blocks, and 4 units in a
  // second lead from x = 2.39 past 5.
  world.layers.SetCollide(0, 3, false);
  walker.Walk({4, 0, 0}, 60);
  EXPECT_GT(walker.Place().x, 5);
}

TEST_F(PhysicsMovers, ContactsMayDestroyWhatWasTouched) {
  Floor();
  Collider* door = Box({1, 4, 4}, {{2, 2, 0}, {}});
  Walker walker(world, Person({0, 0, 0}));
  walker.mover.onContact = [&](const MoverContact& contact) {
    // `door` is cleared before the collider is destroyed, so a later contact cannot destroy it
    // twice. The mover has to cope with losing the collider in the middle of its move.
    if (contact.collider == door) world.Destroy(std::exchange(door, nullptr));
  };
  walker.Walk({4, 0, 0}, 120);
  EXPECT_GT(walker.Place().x, 4);
}

TEST_F(PhysicsMovers, HeadMeetsTheCeiling) {
  Box({10, 1, 10}, {{0, 2.8f, 0}, {}});
  Walker walker(world, Person({0, 0, 0}));
  TouchedSides touched = walker.mover.Move({0, 1, 0});
  EXPECT_TRUE(touched.above && !touched.below && !touched.sides);
  // The ceiling's lower face is at 2.3, from which half the height and the gap are taken.
  EXPECT_NEAR(walker.Place().y, 2.3f - 0.9f - 0.01f, 1e-3);
}

// However fast it moves among many random shapes, the walker never gets deep into one, or through a wall.
TEST_F(PhysicsMovers, StaysOutsideOfEverything) {
  RandomShapes random;
  Floor();
  for (float side : {-10.f, 10.f}) {
    Box({0.1f, 20, 20}, {{side, 10, 0}, {}});
    Box({20, 20, 0.1f}, {{0, 10, side}, {}});
  }
  for (int i = 0; i < 60; ++i)
    world.Create(
        {.shape = random.Shape(), .at = Pose{{random.Between(-9, 9), 0.5f, random.Between(-9, 9)}, random.Rotation()}});
  Walker walker(world, Person({0, 6, 0}));
  for (int i = 0; i < 40000; ++i) {
    // Once a second the walker leaps, which brings it onto and between the shapes.
    if (i % 60 == 0) walker.fall = 8;
    Vector3 way = random.Direction() * random.Between(0, 40);
    walker.Walk({way.x, 0, way.z});
    Vector3 place = walker.Place();
    // The walls' inner faces are at 9.95, so with a radius of 0.3 the middle stays within 9.65; on
    // the floor it is at about 0.91.
    ASSERT_TRUE(std::fabs(place.x) < 9.7f && std::fabs(place.z) < 9.7f && place.y > 0.89f)
        << "frame " << i << " at " << place.x << " " << place.y << " " << place.z;
    // The box around the capsule just gathers candidates, and `Overlap` then tests the exact
    // shapes.
    for (Collider* c : world.OverlapBox({place, {}}, {0.3f, 0.9f, 0.3f}))
      ASSERT_TRUE(c == walker.body || !Overlap(walker.body->shape, walker.body->at, c->shape, c->at)) << "frame " << i;
  }
}

TEST_F(PhysicsMovers, CarFallsAndRestsOnTheGround) {
  // The ground is made of strips 1 long, so the car crosses about 20 seams in its second of
  // driving.
  for (int i = -10; i < 40; ++i) Box({30, 1, 1}, {{0, -0.5f, float(i)}, {}});
  Collider* box = Box({1.8f, 1, 4}, {{0, 2, 0}, Quaternion::FromEuler(10, 30, 5)});
  BoxBody car(world, box);
  for (int i = 0; i < 200; ++i) car.Step(0.02f);
  EXPECT_NEAR(box->at.position.y, 0.5f, 2e-3);
  EXPECT_GT(box->at.axes[1].y, 0.9999f);
  car.SetVelocity({0, 0, 20});
  for (int i = 0; i < 50; ++i) {
    car.Step(0.02f);
    ASSERT_NEAR(box->at.position.y, 0.5f, 5e-3) << "over a seam";
  }
  EXPECT_NEAR(car.Velocity().z, 20, 0.01);
}

TEST_F(PhysicsMovers, CarFollowsARampAndParksOnIt) {
  Ramp(20);
  Collider* box = Box({1.8f, 1, 4}, {{0, 1, 0}, {}});
  BoxBody car(world, box);
  for (int i = 0; i < 100; ++i) {
    // Holds the car in place sideways and lengthwise but lets it fall, until it lies on the ramp.
    car.SetVelocity({0, car.Velocity().y, 0});
    car.Step(0.02f);
  }
  // The forward axis has taken on the slope.
  EXPECT_NEAR(box->at.axes[2].y, std::sin(20 * DegToRad), 0.01);
  Vector3 parked = box->at.position;
  for (int i = 0; i < 200; ++i) {
    // Stopping the car before each step leaves it no more than one step of gravity to creep with.
    car.SetVelocity({});
    car.angularVelocity = {};
    car.Step(0.02f);
  }
  EXPECT_LT(Distance(box->at.position, parked), 0.02f);
  car.Step(0.02f);
  for (int i = 0; i < 50; ++i) car.Step(0.02f);
  EXPECT_LT(box->at.position.z, parked.z - 0.5f) << "without brakes it rolls";
}

// The car drives up the ramp, over its edge and on, up to the speed of a race.
TEST_F(PhysicsMovers, FastCarTakesARampAndLandsOnItsWheels) {
  // Long enough for 20 seconds at the highest speed allowed below: 88 a second makes 1760, and the
  // road reaches 2000.
  Box({30, 1, 4000}, {{0, -0.5f, 0}, {}});
  Quaternion turn = Quaternion::FromEuler(-10, 0, 0);
  // Its centre is at road level, so the front half is sunk and the far edge is 20 * sin 10, about
  // 3.5, high.
  Box({30, 1, 40}, {Vector3{0, 0, 40} + turn * Vector3{0, -0.5f, 0}, turn});
  for (float speed : {10.f, 30.f, 65.f}) {
    Collider* box = Box({1.8f, 1, 4}, {{0, 0.5f, 0}, {}});
    BoxBody car(world, box);
    car.SetVelocity({0, 0, speed});
    float highest = 0;
    for (int i = 0; i < 1000; ++i) {
      car.Step(0.02f);
      highest = std::max(highest, box->at.position.y);
      ASSERT_GT(box->at.position.y, 0.3f) << speed << " sank in step " << i;
      // Catches a car that gains speed from the contact with the ramp or the landing.
      ASSERT_LT(car.Velocity().Length(), speed * 1.2f + 10) << speed << " in step " << i;
    }
    EXPECT_GT(highest, 3) << speed;
    EXPECT_GT(box->at.axes[1].y, 0.999f) << speed;
    EXPECT_NEAR(box->at.position.y, 0.5f, 0.01f) << speed;
    world.Destroy(box);
  }
}
