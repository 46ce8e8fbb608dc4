#pragma once
#include "engine/physics/physics_world.h"

namespace Engine {

// The body of a car: a box without friction that falls and rests on the ground. Rays through its four bottom corners
// find the ground, so that it doesn't get caught on seams and edges. Nothing else stops it: the code that drives the
// car has to keep it out of walls.
class BoxBody {
 public:
  // The box collider belongs to the caller, who may place it at any time.
  BoxBody(PhysicsWorld& world, Collider* box) : world(world), box(box) {}

  // Does nothing while the collider is disabled or the body kinematic.
  void Step(float seconds);

  const Vector3& Velocity() const { return velocity; }
  // A velocity of zero parks the body for the next step: it may fall, but doesn't slide downhill.
  void SetVelocity(const Vector3& metresPerSecond);

  Vector3 angularVelocity;  // radians per second about the axes of the world
  bool isKinematic = false;

 private:
  struct Support {
    Vector3 arm, normal;  // from the body's centre to the corner; the ground's normal
    float gap;            // from the ground to the corner, negative if the corner is below
    float mass;           // the effective mass for an impulse along the normal
    float impulse = 0;
  };

  void FindSupports(const Placement& at, float reach);
  // Stops corners that would go through the ground within this step.
  void HoldUp(const Placement& at, float seconds);
  void LiftOut(Placement& at);
  // The angular velocity that an angular impulse gives to a box of mass 1.
  Vector3 Spin(const Placement& at, const Vector3& push) const;

  PhysicsWorld& world;
  Collider* box;
  Vector3 velocity;
  bool isParked = false;
  Support supports[4];
  int supportCount = 0;
};

}  // namespace Engine
