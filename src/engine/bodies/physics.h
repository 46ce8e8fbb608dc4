#pragma once
#include <vector>

#include "engine/physics/physics_world.h"

namespace Engine {

class ColliderBase;

// The app's colliders, brought up to date with the scene objects that moved since the last call.
class Physics {
 public:
  static PhysicsWorld& World();
  // After each physics step: tells who touched which trigger.
  static void Step();

  // The component behind a hit; none once it is gone.
  static ColliderBase* ComponentOf(const Collider& collider) { return static_cast<ColliderBase*>(collider.owner); }

 private:
  friend class ColliderBase;
  static std::vector<ColliderBase*>& Moved();
};

}  // namespace Engine
