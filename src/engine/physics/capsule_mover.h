#pragma once
#include <functional>
#include <vector>

#include "engine/physics/physics_world.h"

namespace Engine {

struct Gap;

// Which sides of a capsule touched something during a move.
struct TouchedSides {
  bool below = false, above = false, sides = false;
};

struct MoverContact {
  Collider* collider;
  Vector3 normal;  // away from the touched surface
  Vector3 point;
};

// Moves an upright capsule through the world. It slides along walls, climbs slopes that aren't too steep, and is
// stopped by solid colliders, including those of other characters. Gravity is up to the caller: on the ground, the
// slightest move downwards is enough for `touched.below`.
//
//   TouchedSides touched = mover.Move(velocity * deltaTime);
//   if (touched.below) velocity.y = 0;
class CapsuleMover {
 public:
  // The capsule belongs to the caller, who may place, resize, enable and disable it at any time.
  CapsuleMover(PhysicsWorld& world, Collider* capsule) : world(world), capsule(capsule) {}

  // Does nothing while the capsule is disabled.
  TouchedSides Move(const Vector3& displacement);

  float skin = 0.01f;     // the gap that the capsule keeps to other colliders
  float slopeLimit = 45;  // degrees; steeper ground is a wall
  // `Move` calls this for each contact, after the capsule has been moved. The callback may change anything, and even
  // move the capsule again.
  std::function<void(const MoverContact&)> onContact;

 private:
  enum class Part { Sideways, Down };

  Vector3 WayOutOfOthers();
  void MoveInPieces(Vector3& position, const Vector3& way, Part part);
  bool PushOut(Vector3& position, Part part);
  Vector3 Push(const Vector3& normal, float depth, Part part);
  Capsule BodyAt(const Vector3& position) const;
  Gap NearestSurface(const Vector3& position, Collider*& surface) const;
  void TellContacts();

  PhysicsWorld& world;
  Collider* capsule;
  std::vector<Collider*> obstacles;
  std::vector<MoverContact> contacts;
  TouchedSides touched;
};

}  // namespace Engine
