#pragma once
#include "engine/physics/physics_world.h"

namespace Engine {

// A box without friction that falls and rests on the ground: the body of a car. Rays through its four bottom corners
// find the ground, so seams and edges cannot trip it. Nothing else stops it: walls are up to its driver.
class BoxBody {
 public:
  // The box collider belongs to the caller, who may place it at any time.
  BoxBody(PhysicsWorld& world, Collider* box) : world(world), box(box) {}

  // Does nothing while the collider is disabled or the body kinematic.
  void Step(float seconds);

  const Vector3& Velocity() const { return velocity; }
  // Set to zero, it parks for the next step: it may fall, but doesn't slide downhill.
  void SetVelocity(const Vector3& metresPerSecond);

  Vector3 angularVelocity;  // radians per second about the axes of the world
  bool isKinematic = false;

 private:
  struct Support {
    Vector3 arm, normal;  // from the centre to the corner; out of the ground
    float gap;            // from the ground to the corner, negative below
    float mass;           // what an impulse along the normal has to move
    float impulse = 0;
  };

  void FindSupports(const Placement& at, float reach);
  // Stops the corners that would pass the ground within this step.
  void HoldUp(const Placement& at, float seconds);
  void LiftOut(Placement& at);
  // The spin that a turning push gives a box of mass 1.
  Vector3 Spin(const Placement& at, const Vector3& push) const;

  PhysicsWorld& world;
  Collider* box;
  Vector3 velocity;
  bool isParked = false;
  Support supports[4];
  int supportCount = 0;
};

}  // namespace Engine
