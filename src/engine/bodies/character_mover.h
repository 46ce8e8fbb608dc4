#pragma once
#include <vector>

#include "engine/bodies/collider_base.h"
#include "engine/physics/capsule_mover.h"

namespace Engine {

struct MoverHit {
  ColliderBase* collider;
  Vector3 normal, point;
};

// Components beside a mover hear what it touches, inside the move.
class MoverHitHandler {
 public:
  virtual void OnMoverHit(const MoverHit& hit) = 0;
};

// Moves its object as an upright capsule that slides along what is solid. Gravity is up to the caller.
class CharacterMover : public ColliderBase {
 public:
  FIELDS(ColliderBase, radius, height, skin, slopeLimit)

  // Inside the call, as often in a frame as is wanted.
  TouchedSides Move(const Vector3& displacement);
  // The corners of the way that it could walk, its end last; empty when there is none. It ends where the walker can
  // stand, near the place.
  std::vector<Vector3> FindWay(const Vector3& to) const;
  // Stands on something, by the last move.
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
