/*
 * Lets a car with a second collider on a child fall, drive and be placed by hand, and compares the
 * position it shows with the one its colliders have. The two may differ, as physics advances in
 * steps of its own length and frames come in between.
 */
#include "engine/bodies/rigid_body.h"

#include <gtest/gtest.h>

#include "engine/bodies/collider_base.h"
#include "engine/register.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

struct RigidBodyTest : testing::Test {
  RigidBodyTest() {
    RegisterEngine();
    auto& ground = SceneObject::Create("ground");
    ground.Add<BoxCollider>().SetSize({400, 1, 400});
    // The box is 1 high, so its top lies at y = 0, where the car comes to rest.
    ground.SetPosition({0, -0.5f, 0});
    car.SetPosition({0, 3, 0});
    car.Add<BoxCollider>().SetCenter({0, 0.5f, 0});
    // Another collider hangs behind the car.
    hook.Add<BoxCollider>();
    hook.SetLocalPosition({0, 2, -3});
  }
  // Reads the collider's bounds instead of the object's position, to see where physics has it.
  float PlaceOfHook() { return hook.Get<BoxCollider>()->Bounds().Center().x; }

  TestApp game;
  SceneObject& car = SceneObject::Create("car");
  SceneObject& hook = SceneObject::Create("hook", &car);
  RigidBody& body = car.Add<RigidBody>();
};

}  // namespace

TEST_F(RigidBodyTest, FallsAndRests) {
  game.Pass(0.3);
  EXPECT_LT(car.Position().y, 2.9f);
  EXPECT_GT(car.Position().y, 2);
  game.Pass(2);
  EXPECT_NEAR(car.Position().y, 0, 0.01f);
}

TEST_F(RigidBodyTest, ShowsEvenStepsWhileCollidersAreWhereItIs) {
  car.SetPosition({});
  body.SetVelocity({30, 0, 0});
  game.Frames(5);
  for (int i = 0; i < 30; ++i) {
    float before = car.Position().x;
    game.Frame();
    // At a speed of 30, a frame of 1/60 s moves the car by 0.5 and a physics step of 1/50 s moves
    // the colliders by 0.6.
    EXPECT_NEAR(car.Position().x - before, 0.5f, 0.01f);
    float steps = PlaceOfHook() / 0.6f;
    EXPECT_NEAR(steps, std::round(steps), 0.01f) << "in whole physics steps";
    EXPECT_GE(PlaceOfHook() + 0.01f, car.Position().x);
  }
}

TEST_F(RigidBodyTest, CanBePlacedAtAnyTime) {
  body.SetIsKinematic(true);
  game.Pass(1);
  EXPECT_EQ(car.Position().y, 3) << "it doesn't fall";
  car.SetPosition({50, 0, 0});
  EXPECT_NEAR(PlaceOfHook(), 50, 1e-3f);
  game.Frame();
  EXPECT_EQ(car.Position().x, 50) << "without passing what lies between";
  body.SetIsKinematic(false);
  body.SetVelocity({10, 0, 0});
  // The move to 60 keeps the velocity, so a second at speed 10 leads to 70.
  body.MovePosition({60, 0, 0});
  game.Pass(1);
  EXPECT_NEAR(car.Position().x, 70, 0.3f) << "with its speed";
}
