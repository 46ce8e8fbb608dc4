/*
 * Moves a box as a rigid body of mass 1 that the ground holds up at its lower corners. A step adds
 * gravity, corrects the velocities against sinking in, moves the box and then lifts out corners
 * that are still too deep. Both corrections refill the same list of supports, which fits only the
 * placement it was found for.
 */
#include "engine/physics/box_body.h"

namespace Engine {

// `turn` points along the axis in world space, and its length is the angle in radians.
static Placement Moved(const Placement& at, const Vector3& travel, const Vector3& turn) {
  Quaternion rotation = at.rotation;
  float angle = turn.Length();
  if (angle > 1e-9f) {
    Vector3 axis = turn * (std::sin(angle / 2) / angle);
    rotation = (Quaternion{axis.x, axis.y, axis.z, std::cos(angle / 2)} * rotation).Normalized();
  }
  return Pose{at.position + travel, rotation};
}

void BoxBody::SetVelocity(const Vector3& metresPerSecond) {
  velocity = metresPerSecond;
  isParked = velocity == Vector3::Zero();
}

void BoxBody::Step(float seconds) {
  if (isKinematic || !box->enabled) return;
  velocity += world.gravity * seconds;
  HoldUp(box->at, seconds);
  Placement at = Moved(box->at, velocity * seconds, angularVelocity * seconds);
  LiftOut(at);
  world.Place(box, {at.position, at.rotation});
  // Parking lasts for one step, so a zero velocity has to be set again before the next one.
  isParked = false;
}

// Turns an angular impulse into a change of angular velocity. Inertia is diagonal only in the
// box's own axes, hence the detour through local space.
Vector3 BoxBody::Spin(const Placement& at, const Vector3& push) const {
  Vector3 half = box->shape.halfSize, local = at.DirectionToLocal(push), square = half * half;
  return at.DirectionToWorld(
      {local.x * 3 / (square.y + square.z), local.y * 3 / (square.x + square.z), local.z * 3 / (square.x + square.y)});
}

void BoxBody::FindSupports(const Placement& at, float reach) {
  supportCount = 0;
  Vector3 half = box->shape.halfSize;
  // The rays start above the roof, so that a corner deep in the ground still finds the surface.
  float above = 2 * half.y + 0.5f;
  for (float x : {-half.x, half.x})
    for (float z : {-half.z, half.z}) {
      Vector3 corner = at.ToWorld({x, -half.y, z});
      Ray down{corner + Vector3{0, above, 0}, {0, -1, 0}};
      auto ground = world.RaycastBlocking(*box, down, above + reach);
      if (!ground || ground->normal.y < 0.3f) continue;
      // A parked body is held straight up, so that it doesn't slide downhill.
      Vector3 arm = corner - at.position, normal = isParked ? Vector3::Up() : ground->normal;
      Vector3 turning = Cross(arm, normal);
      // The impulse that changes the corner's speed along the normal by 1; less than 1 if the push
      // also turns the body.
      float mass = 1 / (1 + Dot(turning, Spin(at, turning)));
      supports[supportCount++] = {arm, normal, Dot(corner - ground->point, normal), mass};
    }
}

void BoxBody::HoldUp(const Placement& at, float seconds) {
  FindSupports(at, 0.5f + velocity.Length() * seconds);
  for (int round = 0; round < 12; ++round)
    for (int i = 0; i < supportCount; ++i) {
      Support& s = supports[i];
      float speed = Dot(velocity + Cross(angularVelocity, s.arm), s.normal);
      float before = s.impulse;
      // Clamps the sum, not the single push, so later rounds can take back an excess, but the
      // ground never pulls. With a gap of 0.1 and 0.02 seconds, a corner may still approach at 5.
      s.impulse = std::max(0.f, before - (speed + std::max(0.f, s.gap) / seconds) * s.mass);
      Vector3 push = s.normal * (s.impulse - before);
      velocity += push;
      angularVelocity += Spin(at, Cross(s.arm, push));
    }
}

void BoxBody::LiftOut(Placement& at) {
  for (int round = 0; round < 6; ++round) {
    // Each round moves the body, so the gaps are measured anew.
    FindSupports(at, 0);
    bool isOut = true;
    for (int i = 0; i < supportCount; ++i) {
      const Support& s = supports[i];
      if (s.gap >= -1e-4f) continue;
      isOut = false;
      // Lifts the corner only a part of the way, since the other corners lift the body, too.
      Vector3 push = s.normal * (-s.gap * s.mass * 0.6f);
      at = Moved(at, push, Spin(at, Cross(s.arm, push)));
    }
    if (isOut) return;
  }
}

}  // namespace Engine
