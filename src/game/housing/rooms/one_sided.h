#pragma once
#include "engine/component.h"
#include "engine/maths.h"

namespace Game {

// For what hangs on a wall. Like the wall, the meshes below its object are only visible while the camera is in front of
// them, so that they never hide the room. Its front faces +z. Colliders aren't affected.
class OneSided : public Engine::Component {
 public:
  FIELDS(Engine::Component, isFreestanding)

 private:
  void OnCreate() override;
  bool IsInFront(const Engine::Vector3& point) const;
  bool IsSeenFrom(const Engine::Vector3& eye) const;

  bool isFreestanding = false;  // also visible from behind while the player is there
};

}  // namespace Game
