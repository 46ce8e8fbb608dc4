#pragma once
#include <optional>

#include "core/changed_subject.h"
#include "game/character/character_movement_base.h"

namespace Engine {
class Animator;
}

namespace Game {

// Moves a person, as opposed to a racing car.
class CharacterMovementDefault : public CharacterMovementBase {
 public:
  FIELDS(CharacterMovementBase, useAnimatorVelocity)

  static constexpr float FallTimeout = 0.15f;

  using CharacterMovementBase::MoveSimpleByPosition;
  void MovePhysicsByVelocity(const Engine::Vector3& velocity, bool isJump, float movingAnimSpeedRate) override;
  void MoveSimpleByPosition(float deltaTime, const Engine::Vector3& position, MoveState moveState,
                            float movingAnimSpeedRate) override;
  void SetCurrentMoveState(MoveState state) override;
  // Moves the collider away from where the template has it. Replaces the last offset.
  virtual void SetColliderOffset(const Engine::Vector3& offset);

  // Whom the character collides with: everybody, no other characters, or neither characters nor furniture.
  void RecoverLayer();
  void ChangeLayerIgnore();
  void ChangeLayerGhost();

  void OnCreate() override;
  void OnLateUpdate() override;

  // Fires when the move state changes.
  Tavi::ChangedSubject Changed;

 private:
  void Approach(unsigned parameter, float target, float rate);

  bool useAnimatorVelocity = false;
  Engine::Ref<Engine::Animator> animator;
  std::optional<Engine::Vector3> capsuleControllerCenter, colliderCenter;
  float fallTimeoutRemaining = 0;
};

}  // namespace Game
