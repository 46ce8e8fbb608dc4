#pragma once
#include <optional>

#include "engine/fields.h"

namespace Game {

// What decides how a car drives, in metres, seconds and degrees. A car's template may override these values.
struct RacingCarOption : Engine::Record {
  FIELDS(Engine::Record, TopSpeed, SteerApplyDuration, DriftBodyRotationMuliply, SuspensionByBreak, SuspensionBySteer,
         AccelerationDamp, TopSpeedDamp, Gravity, WallCollisionDecelerationMin, WallCollisionDecelerationMax,
         GripAcceleration, GripDeceleration, GripSteerSpeed, GripSteerSpeedReverse, GripSteerMax, Drift1Duration,
         Drift1Deceleration, Drift1SteerSpeed, Drift1SteerMax, Drift2Deceleration, Drift2SteerSpeed,
         Drift2SteerSpeedReverse, Drift2SteerMax, Drift2NoBreakSteerSpeed, Drift2NoBreakSteerMax, NitroMax,
         NitroGainPerSecond, NitroConsumePerSecond, BoostTopSpeedAdd, BoostAccelerationAdd, SideTopSpeedSubstract,
         SideAccelerationSubstract)

  float TopSpeed = 65;
  float SteerApplyDuration = 0.1f;  // the time in which the direction turns by the steer value
  float DriftBodyRotationMuliply = 2;
  float SuspensionByBreak = 2, SuspensionBySteer = 0.2f;
  float AccelerationDamp = 5, TopSpeedDamp = 5;
  float Gravity = -9.8f;
  float WallCollisionDecelerationMin = 10, WallCollisionDecelerationMax = 40;  // along the wall, and head-on
  float GripAcceleration = 7, GripDeceleration = 5;
  float GripSteerSpeed = 4, GripSteerSpeedReverse = 30, GripSteerMax = 20;
  float Drift1Duration = 1, Drift1Deceleration = 5, Drift1SteerSpeed = 20, Drift1SteerMax = 20;
  float Drift2Deceleration = 5, Drift2SteerSpeed = 8, Drift2SteerSpeedReverse = 30, Drift2SteerMax = 40;
  float Drift2NoBreakSteerSpeed = 10, Drift2NoBreakSteerMax = 16;
  float NitroMax = 100, NitroGainPerSecond = 10, NitroConsumePerSecond = 10;
  float BoostTopSpeedAdd = 10, BoostAccelerationAdd = 10;
  float SideTopSpeedSubstract = 5, SideAccelerationSubstract = 2;  // for each wheel off the road

  float GetTopSpeed(bool isBoosting) const { return TopSpeed + (isBoosting ? BoostTopSpeedAdd : 0); }
};

// How a racing car answers to its driver's thumbs, the ground and walls. There is no throttle: on the ground, the car
// speeds up by itself. Braking while steering starts a drift, which fills the nitro and ends when the steering is back
// in the middle.
class RacingCarDriving {
 public:
  enum class DrivingState { Grip, DriftPhase1, DriftPhase2 };

  struct Thumbs {
    float turn = 0;  // positive to the right
    bool isBreak = false, boostOn = false, boostOff = false;
  };
  struct Wall {
    Engine::Vector3 forward;
    bool isLeft;
  };
  struct Surroundings {
    bool isOnGround = true;
    int tireCountOnField = 0;
    std::optional<Wall> wall;
  };
  struct Motion {
    Engine::Vector3 velocity, angularVelocity;  // the latter in radians per second
    Engine::Quaternion rotation;
  };

  explicit RacingCarDriving(const RacingCarOption& option) : option(option) {}

  // Does one physics step, and returns how the car's body moves next. A car that stands has no velocity.
  Motion Step(const Thumbs& thumbs, const Surroundings& around, const Motion& body, double now, float seconds);

  DrivingState CurrentDivingState() const { return state; }
  float CurrentAccelaration() const { return acceleration; }
  float CurrentSteer() const { return steer; }
  bool IsDrifting() const { return state != DrivingState::Grip; }
  float NitroShare() const { return NitroGauge / option.NitroMax; }

  bool BoostOn = false;
  float NitroGauge = 0;

 private:
  static constexpr float MinSpeed = 0.5f;  // below this speed, a braking car stops, and any other one gets a push

  void UpdateNitro(const Thumbs& thumbs, float seconds);
  void ChageState(bool isBreak, float turn, double now);
  void CalculateSteer(bool isBreak, float turn, float seconds);
  void HoldDrift(float seconds);
  float GetAcceleration(bool isBreak) const;
  float GetTopSpeed(int tireCountOnField) const;
  // Empty if the car stops.
  std::optional<float> CalculateDeltaSpeed(const Surroundings& around, bool isBreak, float speed, float seconds);
  Engine::Vector3 CalculateVelocity(const Surroundings& around, const Motion& body, float deltaSpeed, float seconds);
  Engine::Vector3 SlideAlong(const Wall& wall, const Engine::Vector3& velocity, float seconds);
  Engine::Vector3 CalculateAngularVelocity(const Motion& body, const Engine::Vector3& velocity, bool hasHold) const;

  RacingCarOption option;
  DrivingState state = DrivingState::Grip;
  float acceleration = 0, steer = 0, prevSteer = 0;
  double driftPhase1StopTime = 0;
};

}  // namespace Game
