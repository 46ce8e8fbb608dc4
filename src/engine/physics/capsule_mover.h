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

// Moves an upright capsule through the world: it slides along walls, climbs what is not too steep and stops at what
// is solid, other movers included. It adds no gravity; a mover that is pushed down by the least bit stands firmly.
//
//   TouchedSides touched = mover.Move(velocity * deltaTime);
//   if (touched.below) velocity.y = 0;
class CapsuleMover {
 public:
  // The capsule belongs to the caller, who may place, resize and switch it at any time.
  CapsuleMover(PhysicsWorld& world, Collider* capsule) : world(world), capsule(capsule) {}

  // Does nothing while the capsule is disabled.
  TouchedSides Move(const Vector3& displacement);

  float skin = 0.01f;     // the gap it keeps to everything
  float slopeLimit = 45;  // degrees; steeper ground is a wall
  // Called inside `Move`, once the capsule stands at its new place. Anything may be changed then.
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
