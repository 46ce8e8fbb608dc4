/*
 * Turns the thumbs, the ground and the walls into a car's next velocity and spin, one physics step
 * at a time. Step keeps a fixed order: nitro, driving state, steer, speed, then the body, and the
 * later parts read the `state` and `steer` that the earlier ones set. These members and
 * `acceleration` live on between steps, while the body's own motion comes in with `body` and goes
 * out as a new Motion.
 */
#include "rules/racing/racing_car_driving.h"

#include <cmath>

namespace Game {

using Engine::Clamp01;
using Engine::Quaternion;
using Engine::Vector3;
using enum RacingCarDriving::DrivingState;

static constexpr Vector3 Up = Vector3::Up();

static float SignOf(float value) { return value < 0 ? -1.f : 1.f; }
static Vector3 Flat(const Vector3& v) { return {v.x, 0, v.z}; }
static Vector3 Turned(const Vector3& v, float degrees) { return Quaternion::AngleAxis(degrees, Up) * v; }
// The same angle, between -180 and 180.
static float Signed(float degrees) { return degrees > 180 ? degrees - 360 : degrees; }
static Vector3 Shortened(const Vector3& v, float length) {
  return v.SquaredLength() > length * length ? v * (length / v.Length()) : v;
}

RacingCarDriving::Motion RacingCarDriving::Step(const Thumbs& thumbs, const Surroundings& around, const Motion& body,
                                                double now, float seconds) {
  bool hasHold = around.isOnGround || around.wall;
  UpdateNitro(thumbs, seconds);
  float turn = std::abs(thumbs.turn) < 0.5f ? 0 : SignOf(thumbs.turn);
  ChageState(thumbs.isBreak, turn, now);
  CalculateSteer(thumbs.isBreak, turn, seconds);
  if (!hasHold) return {body.velocity, CalculateAngularVelocity(body, body.velocity, false), body.rotation};
  auto deltaSpeed = CalculateDeltaSpeed(around, thumbs.isBreak, Flat(body.velocity).Length(), seconds);
  if (!deltaSpeed) {
    if (IsDrifting()) steer = 0, state = Grip;  // a held drift doesn't speed up, so the car would never get away
    return {{}, {}, body.rotation};
  }
  auto velocity = CalculateVelocity(around, body, *deltaSpeed, seconds);
  return {velocity, CalculateAngularVelocity(body, velocity, true), body.rotation};
}

// Runs before ChageState, so it sees the drift of the previous step. The gauge doesn't fill during
// a boost. At 10 per second, a full 100 lasts ten seconds, and switching off keeps the rest.
void RacingCarDriving::UpdateNitro(const Thumbs& thumbs, float seconds) {
  if (BoostOn) {
    if (!thumbs.boostOff) NitroGauge = std::max(0.f, NitroGauge - option.NitroConsumePerSecond * seconds);
    BoostOn = !thumbs.boostOff && NitroGauge > 0;
  } else if (thumbs.boostOn && NitroGauge > 0) {
    BoostOn = true;
  } else if (IsDrifting()) {
    NitroGauge = std::min(option.NitroMax, NitroGauge + option.NitroGainPerSecond * seconds);
  }
}

// ---------- steering ----------

void RacingCarDriving::ChageState(bool isBreak, float turn, double now) {
  if (state == Grip) {
    if (turn == 0 || !isBreak) return;
    steer = 0;
    driftPhase1StopTime = now + option.Drift1Duration;
    state = DriftPhase1;
  } else if (!isBreak && (steer == 0 || SignOf(steer) != SignOf(prevSteer))) {
    // `steer` and `prevSteer` still hold the last step's values here: without the brake, a drift
    // ends once the steer has reached 0 or changed its sign. With the brake held, it goes on.
    steer = 0;
    state = Grip;
  } else if (state == DriftPhase2 || now >= driftPhase1StopTime) {
    state = DriftPhase2;
  }
}

void RacingCarDriving::CalculateSteer(bool isBreak, float turn, float seconds) {
  struct Limits {
    float speed, reverse, max;
  };
  // `state` is the index, so the rows have to keep the order of DrivingState.
  const Limits limits[] = {{option.GripSteerSpeed, option.GripSteerSpeedReverse, option.GripSteerMax},
                           {option.Drift1SteerSpeed, option.Drift2SteerSpeedReverse, option.Drift1SteerMax},
                           {option.Drift2SteerSpeed, option.Drift2SteerSpeedReverse, option.Drift2SteerMax}};
  auto [speed, reverse, max] = limits[int(state)];
  prevSteer = steer;
  if (turn == 0) {
    // Snaps to exactly 0 when that is within one step's reach, or the steer would keep swinging
    // about the middle. With 30 per second and steps of 0.02 s, 0.5 becomes 0 and 5 becomes 4.4.
    steer = std::abs(steer) <= reverse * seconds ? 0 : steer - SignOf(steer) * reverse * seconds;
    return;
  }
  bool isSameWay = turn == SignOf(steer);
  if (state == DriftPhase2 && !isBreak && isSameWay) return HoldDrift(seconds);
  if (steer != 0 && !isSameWay) {
    speed = reverse;
  } else if (state == DriftPhase2) {
    float soft = option.Drift2NoBreakSteerMax;
    // The nearer to the maximum, the slower: with 40 and 16, the speed is full at a steer of 24,
    // 0.55 of that at 32, and a tenth at 40.
    speed *= Engine::Lerp(1, 0.1f, (std::abs(steer) - (max - soft)) / soft);
  }
  steer = std::clamp(steer + speed * turn * seconds, -max, max);
}

// A drift that is held without the brake settles on a gentle bend.
void RacingCarDriving::HoldDrift(float seconds) {
  float size = std::abs(steer), rest = option.Drift2NoBreakSteerMax;
  float share = Clamp01((size - rest) / (option.Drift2SteerMax - rest));
  float speed = option.Drift2NoBreakSteerSpeed * Engine::Lerp(0.1f, 1, share);
  // Comes down to 16 but not below, and a smaller steer is lifted to it at once. From 28, `share`
  // is 0.5, so the steer falls by 5.5 per second.
  steer = SignOf(steer) * std::max(rest, size - speed * seconds);
}

// ---------- speed ----------

float RacingCarDriving::GetAcceleration(bool isBreak) const {
  if (state == DriftPhase1) return -option.Drift1Deceleration;
  if (state == DriftPhase2) return isBreak ? -option.Drift2Deceleration : 0;
  if (isBreak) return -option.GripDeceleration;
  return option.GripAcceleration + (BoostOn ? option.BoostAccelerationAdd : 0);
}

float RacingCarDriving::GetTopSpeed(int tireCountOnField) const {
  return option.GetTopSpeed(BoostOn) - option.SideTopSpeedSubstract * float(tireCountOnField);
}

std::optional<float> RacingCarDriving::CalculateDeltaSpeed(const Surroundings& around, bool isBreak, float speed,
                                                           float seconds) {
  bool mayFallBehind = state == DriftPhase1 || (state == Grip && isBreak);
  if (!mayFallBehind) acceleration = std::max(acceleration, 0.f);
  float target = GetAcceleration(isBreak) - option.SideAccelerationSubstract * float(around.tireCountOnField);
  // Only a gain is eased; a loss acts at once. With steps of 0.02 s and a damp of 5, a tenth of
  // the gap closes per step: on the way to 7, 0 becomes 0.7.
  if (target > 0) target = acceleration + (target - acceleration) * Clamp01(seconds * option.AccelerationDamp);
  acceleration = target;
  float delta = acceleration * seconds;
  if (speed >= GetTopSpeed(around.tireCountOnField)) delta = std::min(delta, 0.f);
  // A slow car that is gaining speed must pass this test, or it could never start from rest.
  if (delta <= 0 && speed + delta < MinSpeed) return {};
  return delta;
}

Vector3 RacingCarDriving::CalculateVelocity(const Surroundings& around, const Motion& body, float deltaSpeed,
                                            float seconds) {
  Vector3 velocity = body.velocity, way = Flat(velocity);
  if (way.Length() < MinSpeed) {
    way = Flat(body.rotation * Vector3::Forward());
    velocity += way.Normalized() * MinSpeed;
  }
  // The steer is in degrees per SteerApplyDuration: at 0.1 s, a steer of 20 turns the direction by
  // 4 degrees in a step of 0.02 s.
  velocity = Turned(velocity + way.Normalized() * deltaSpeed, steer * seconds / option.SteerApplyDuration);
  float top = GetTopSpeed(around.tireCountOnField), speed = Flat(velocity).Length();
  if (speed > top) {
    constexpr float leastLoss = 0.1f;
    // The least loss brings the car right down to the top speed, which a share of the excess alone
    // would only approach. At 75 with a top of 65, a step of 0.02 s takes off 1.
    float loss = std::max((speed - top) * Clamp01(seconds * option.TopSpeedDamp), leastLoss);
    velocity = Shortened(velocity, std::max(top, speed - loss));
  }
  return around.wall ? SlideAlong(*around.wall, velocity, seconds) : velocity;
}

Vector3 RacingCarDriving::SlideAlong(const Wall& wall, const Vector3& velocity, float seconds) {
  float angle = Engine::SignedAngle(Flat(velocity), Flat(wall.forward), Up);
  // A positive angle means that the car heads to the left of the wall's direction, so into a wall
  // on the left. A car that moves along the wall or away from it is left alone.
  if (wall.isLeft ? angle <= 0 : angle >= 0) return velocity;
  acceleration = 0;
  float loss =
      Engine::Lerp(option.WallCollisionDecelerationMin, option.WallCollisionDecelerationMax, std::abs(angle) / 90);
  // A slow car keeps its speed, otherwise it would stand at the wall for good.
  float length = std::max(velocity.Length() - loss * seconds, 2 * MinSpeed);
  return Shortened(Turned(velocity, angle), length);
}

// ---------- the body ----------

Vector3 RacingCarDriving::CalculateAngularVelocity(const Motion& body, const Vector3& velocity, bool hasHold) const {
  constexpr float mostTilt = 20;
  Vector3 euler = body.rotation.Euler();
  auto heading = Quaternion::FromEuler(0, euler.y, 0);
  // The tilt is limited about the car's own axes, wherever it is heading. Here and below, each degree to correct gives
  // one radian per second, which takes about one physics step.
  Vector3 spin = heading.Inverse() * body.angularVelocity;
  for (int axis : {0, 2})
    if (float tilt = Signed(euler[axis]); std::abs(tilt) > mostTilt)
      spin[axis] = -SignOf(tilt) * (std::abs(tilt) - mostTilt);
  spin.y = 0;
  if (hasHold) {
    float off = Engine::SignedAngle(Flat(body.rotation * Vector3::Forward()), Flat(velocity), Up);
    // In a drift, the nose settles beyond the direction of travel: a steer of 20 turns it 40
    // degrees into the bend.
    spin.y = off + (IsDrifting() ? steer * option.DriftBodyRotationMuliply : 0);
  }
  return heading * spin;
}

}  // namespace Game
