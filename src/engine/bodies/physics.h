#pragma once
#include <vector>

#include "engine/physics/physics_world.h"

namespace Engine {

class ColliderBase;

// Connects scene objects with the physics world. `World` first updates the colliders of all objects that have moved
// since the last call.
class Physics {
 public:
  static PhysicsWorld& World();
  // Sends the trigger events to the components that handle them. Called after each physics step.
  static void Step();

  // The component that a collider belongs to, or null once it is destroyed.
  static ColliderBase* ComponentOf(const Collider& collider) { return static_cast<ColliderBase*>(collider.owner); }

 private:
  friend class ColliderBase;
  static std::vector<ColliderBase*>& Moved();
};

}  // namespace Engine
