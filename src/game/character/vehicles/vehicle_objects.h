#pragma once
#include "engine/animation/animator.h"
#include "game/character/vehicles/vehicle_object_base.h"

namespace Game {

// Lies under the feet and tilts with the ground. It comes and goes while its rider jumps.
class VehicleObjectHoverBoard : public VehicleObjectBase {
 public:
  FIELDS(Engine::Component)

  float NameHeightOffset() const override { return 0.15f; }
  void Ride(CharacterObjectDefault& rider) override;
  Engine::Quaternion CalculateRotation(const Engine::Vector3& forward, const Engine::Vector3& normal,
                                       float deltaTime) const override;
  void AnimationEnter(float duration, float elapsedTimeSec) override;
  void AnimationExit(float duration, float elapsedTimeSec) override;

 private:
  // From nothing to its size, or back, in the moment around that second.
  void Grow(float at, bool comes, float duration, float elapsedTimeSec);

  Engine::SerialSubscription growing;
};

// Hangs on the back, which it follows by the same clips as its rider.
class VehicleObjectJetPack : public VehicleObjectBase {
 public:
  FIELDS(Engine::Component, animator)

  float NameHeightOffset() const override { return 0.3f; }
  void Ride(CharacterObjectDefault& newRider) override;
  void AnimationEnter(float duration, float elapsedTimeSec) override;
  void AnimationExit(float duration, float elapsedTimeSec) override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::Animator> animator;
  Engine::Ref<CharacterObjectDefault> rider;
  Engine::SerialSubscription motion;
};

}  // namespace Game
