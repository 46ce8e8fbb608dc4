// How a car on an endless plane answers to its driver's thumbs.
#include <gtest/gtest.h>

#include <cmath>

#include "rules/racing/racing_car_driving.h"

using namespace Game;
using Engine::Vector3;
using Thumbs = RacingCarDriving::Thumbs;
using DrivingState = RacingCarDriving::DrivingState;

namespace {

constexpr float Step = 0.02f;

// A car without a physics engine. The driving rules return the next motion, and this struct moves
// and turns the body by it, then feeds the result into the next step.
struct Car {
  explicit Car(float speed = 0, RacingCarOption option = {}) : driving(option) { body.velocity = {0, 0, speed}; }

  void Drive(const Thumbs& thumbs, float seconds = Step) {
    // The end is set half a step early, so rounding neither adds a step nor loses one: 0.1 seconds
    // are the five steps from 0 to 0.08. With 0 seconds no step is made.
    for (float end = time + seconds - Step / 2; time < end; time += Step) {
      body = driving.Step(thumbs, around, body, time, Step);
      position += body.velocity * Step;
      way += body.velocity.Length() * Step;
      // The angular velocity is in radians per second, while AngleAxis takes degrees.
      float turn = body.angularVelocity.y * Step * Engine::RadToDeg;
      body.rotation = Engine::Quaternion::AngleAxis(turn, Vector3::Up()) * body.rotation;
    }
  }
  float Speed() const { return body.velocity.Length(); }
  // The direction of movement in degrees, 0 along the z axis and positive to the right. It can
  // differ from where the nose points, which Slip measures.
  float Heading() const { return Engine::SignedAngle(Vector3::Forward(), body.velocity, Vector3::Up()); }
  // How many degrees the nose points away from the direction in which the car moves.
  float Slip() const { return Engine::SignedAngle(body.velocity, body.rotation * Vector3::Forward(), Vector3::Up()); }

  RacingCarDriving driving;
  RacingCarDriving::Surroundings around;
  RacingCarDriving::Motion body;
  Vector3 position;
  float time = 0, way = 0;
};

constexpr Thumbs Nothing{}, Right{.turn = 1}, Left{.turn = -1}, Brake{.isBreak = true},
    BrakeRight{.turn = 1, .isBreak = true}, BoostOn{.boostOn = true}, BoostOff{.boostOff = true};

// A car at its top speed of 65 that has just begun to drift to the right. The brake and the
// steering together for five steps are enough for that.
Car Drifting() {
  Car car(65);
  car.Drive(BrakeRight, 0.1f);
  return car;
}

}  // namespace

TEST(RacingCar, GathersSpeedByItself) {
  Car car;
  car.Drive(Nothing, 4);
  EXPECT_NEAR(car.Speed(), 27, 0.5);
  EXPECT_NEAR(car.way, 53, 1);
  car.Drive(Nothing, 6);
  EXPECT_NEAR(car.Speed(), 65, 0.2);
  car.Drive(Brake, 14);
  EXPECT_EQ(car.Speed(), 0) << "and stands while the brake is held";
  car.Drive(Nothing, 1);
  EXPECT_GT(car.Speed(), 3);
}

TEST(RacingCar, ABendTakesLessRoadAsADrift) {
  struct {
    const char* how;
    float brakeSec, holdSec;  // how long the thumbs brake and steer, and then only steer, to the right at full speed
    float heading, metres, speed;
  } cases[] = {
      {"steering held", 0, 2.04f, 94, 151, 65},
      {"a drift", 0.1f, 0.6f, 85, 75, 60},
      {"a long drift", 0.1f, 0.9f, 167, 104, 60},
  };
  // After the thumbs let go, the car runs on until the steering is straight and the drift is over,
  // so the numbers cover the whole bend. A turn of about 90 degrees takes 151 m with steering
  // alone, but 75 m as a drift.
  for (auto& wanted : cases) {
    Car car(65);
    car.Drive(BrakeRight, wanted.brakeSec);
    car.Drive(Right, wanted.holdSec);
    while (car.driving.CurrentSteer() != 0 || car.driving.IsDrifting()) car.Drive(Nothing);
    EXPECT_NEAR(car.Heading(), wanted.heading, 5) << wanted.how;
    EXPECT_NEAR(car.way, wanted.metres, 5) << wanted.how;
    EXPECT_NEAR(car.Speed(), wanted.speed, 0.5) << wanted.how;
    EXPECT_NEAR(car.Slip(), 0, 1) << wanted.how;
  }
}

TEST(RacingCar, DriftsFromTheBrakeUntilTheSteerIsBack) {
  Car car(65);
  // The value lies just below one half, so the brake is held without any steering and no drift may
  // begin.
  car.Drive({.turn = 0.49f, .isBreak = true}, 0.2f);
  EXPECT_EQ(car.driving.CurrentDivingState(), DrivingState::Grip) << "half a thumb doesn't steer";
  car.Drive(BrakeRight, 0.9f);
  EXPECT_EQ(car.driving.CurrentDivingState(), DrivingState::DriftPhase1);
  EXPECT_GT(car.Slip(), 30) << "the nose points inwards";
  // Letting go of the brake while still steering leads to the second phase, which lasts for as
  // long as the thumb is held.
  car.Drive(Right, 0.2f);
  EXPECT_EQ(car.driving.CurrentDivingState(), DrivingState::DriftPhase2);
  float speed = car.Speed();
  car.Drive(Right, 5);
  EXPECT_EQ(car.driving.CurrentDivingState(), DrivingState::DriftPhase2) << "held without the brake";
  EXPECT_NEAR(car.driving.CurrentSteer(), 16, 0.01);
  EXPECT_NEAR(car.Speed(), speed, 0.1) << "it coasts";
  // Steering the other way brings the steer back through zero, which ends the drift.
  car.Drive(Left, 0.7f);
  EXPECT_EQ(car.driving.CurrentDivingState(), DrivingState::Grip);
}

TEST(RacingCar, DriftsFillTheNitro) {
  Car car(65);
  car.Drive(BoostOn);
  EXPECT_FALSE(car.driving.BoostOn) << "there is none yet";
  // A new car replaces the old one, with an empty gauge and its time at 0.
  car = Drifting();
  car.Drive(Right, 3);
  float gained = car.driving.NitroGauge;
  EXPECT_NEAR(gained, 31, 1);
  while (car.driving.IsDrifting()) car.Drive(Nothing);
  car.Drive(BoostOn, 1);
  car.Drive(BoostOff);
  EXPECT_FALSE(car.driving.BoostOn);
  // Letting the drift run out brings about 5 more, and one second of boost costs 10.
  EXPECT_NEAR(car.driving.NitroGauge, gained + 5 - 10, 1.5) << "the rest is kept";
  car.driving.NitroGauge = 100;
  car.Drive(BoostOn);
  // A full gauge of 100 lasts ten seconds, and the boost goes on without the thumb. After 9.92
  // seconds it is still on, and another 0.2 end it.
  car.Drive(Nothing, 9.9f);
  EXPECT_TRUE(car.driving.BoostOn);
  EXPECT_NEAR(car.Speed(), 75, 0.2);
  car.Drive(Nothing, 0.2f);
  EXPECT_FALSE(car.driving.BoostOn);
}

TEST(RacingCar, GetsOffTheFieldWithTheTemplatesValueOnly) {
  // With all four wheels on the field, a loss of 2 for each keeps the car from moving at all,
  // while 1.5 lets it reach 45.
  for (auto [lostOnEachWheel, speed] : {std::pair(2.f, 0.f), {1.5f, 45.f}}) {
    RacingCarOption option;
    option.SideAccelerationSubstract = lostOnEachWheel;
    Car car(0, option);
    car.around.tireCountOnField = 4;
    // A minute is long enough for the speed to settle, so its final value is checked and not the
    // way there.
    car.Drive(Nothing, 60);
    EXPECT_NEAR(car.Speed(), speed, 0.2f);
  }
  RacingCarOption option;
  option.SideAccelerationSubstract = 1.5f;
  Car car(65, option);
  // The drift begins on the road, and the wheels are put on the field while it lasts.
  car.Drive(BrakeRight, 0.1f);
  car.around.tireCountOnField = 4;
  car.Drive(Right, 2);
  EXPECT_LT(car.Speed(), 46) << "it is slow there";
  car.Drive(Right, 20);
  EXPECT_GT(car.Speed(), 5) << "also when a drift ends there, whatever the thumb does";
}

// The wall runs along the z axis, and a car that hits it is turned along it. The loss grows with
// the sine of the angle: 0.8 * sin 30 = 0.4, and 0.8 nose first. A car slower than its loss keeps
// its 0.6, so it isn't stopped or sent backwards.
TEST(RacingCar, SlidesAlongWalls) {
  struct {
    const char* how;
    float heading, speed;
    bool isLeft;
    float headingAfter, speedAfter;
  } cases[] = {
      {"into the left one", -30, 60, true, 0, 60 - 0.4f},  {"nose first", -90, 60, true, 0, 60 - 0.8f},
      {"into the right one", 30, 60, false, 0, 60 - 0.4f}, {"away from the left one", 30, 60, true, 30, 60},
      {"slowly, nose first", -90, 0.6f, true, 0, 0.6f},
  };
  for (auto& wanted : cases) {
    Car car;
    car.body.rotation = Engine::Quaternion::FromEuler(0, wanted.heading, 0);
    car.body.velocity = car.body.rotation * Vector3(0, 0, wanted.speed);
    car.around.wall = {{0, 0, 1}, wanted.isLeft};
    // One step is enough, since the answer to a wall must come at once.
    car.Drive(Nothing);
    EXPECT_NEAR(car.Heading(), wanted.headingAfter, 0.1) << wanted.how;
    EXPECT_NEAR(car.Speed(), wanted.speedAfter, 0.03) << wanted.how;
  }
}

TEST(RacingCar, FliesStraightAndTiltsBack) {
  Car car(50);
  car.around.isOnGround = false;
  // Thumbs have no effect in the air, so the velocity must stay exactly the same for a whole
  // second.
  car.Drive(BrakeRight, 1);
  EXPECT_EQ(car.body.velocity, Vector3(0, 0, 50));
  EXPECT_EQ(car.body.angularVelocity, Vector3());
  for (float heading : {0.f, 90.f, 200.f}) {
    auto nose = Engine::Quaternion::FromEuler(0, heading, 0);
    // The nose is tilted by 25 degrees about the car's own side axis, so the answer must turn
    // about that same axis the other way. At a heading of 90 this is (0, 0, 5), which a correction
    // about the world's x axis would miss.
    car.body.rotation = nose * Engine::Quaternion::FromEuler(25, 0, 0);
    auto next = car.driving.Step(Nothing, car.around, car.body, 0, Step);
    EXPECT_EQ(next.angularVelocity, nose * Vector3(-5, 0, 0)) << heading;
  }
}
