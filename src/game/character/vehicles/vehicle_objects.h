#pragma once
#include "engine/animation/animator.h"
#include "game/character/vehicles/vehicle_object_base.h"

namespace Game {

// A board under the feet, which tilts with the ground. It appears and disappears while the rider jumps on or off.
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
  // Makes the board grow from nothing to its full size, or shrink, `at` seconds after the rider began to get on or off.
  void Grow(float at, bool comes, float duration, float elapsedTimeSec);

  Engine::SerialSubscription growing;
};

// A jet pack. It plays the same clips as its rider, and so stays on their back.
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
