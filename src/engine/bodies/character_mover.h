#pragma once
#include <vector>

#include "engine/bodies/collider_base.h"
#include "engine/physics/capsule_mover.h"

namespace Engine {

struct MoverHit {
  ColliderBase* collider;
  Vector3 normal, point;
};

// Implemented by components beside a mover. `Move` calls them for each contact with a collider.
class MoverHitHandler {
 public:
  virtual void OnMoverHit(const MoverHit& hit) = 0;
};

// Moves its object as an upright capsule that slides along solid colliders. Gravity is up to the caller.
class CharacterMover : public ColliderBase {
 public:
  FIELDS(ColliderBase, radius, height, skin, slopeLimit)

  // Moves the object at once, and may be called several times in a frame.
  TouchedSides Move(const Vector3& displacement);
  // The corners of a path that the mover could walk, with its end last. The path leads to a place near `to` where the
  // mover can stand. Empty if there is none.
  std::vector<Vector3> FindWay(const Vector3& to) const;
  // Whether the mover stood on something after the last move.
  bool IsGrounded() const { return touched.below; }

  float Radius() const { return radius; }
  void SetRadius(float value);
  void SetHeight(float value);
  float skin = 0.01f, slopeLimit = 45;

 protected:
  Shape MakeShape(const Vector3& scale) const override;

 private:
  void Tell(const MoverContact& contact);

  float radius = 0.5f, height = 2;
  TouchedSides touched;
};

}  // namespace Engine
