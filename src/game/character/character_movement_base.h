#pragma once
#include "engine/component.h"
#include "engine/scene_object.h"
#include "net/schema/types.h"

namespace Engine {
class BoxCollider;
class CapsuleCollider;
class CharacterMover;
class RigidBody;
}  // namespace Engine

namespace Game {

class CharacterControllerBase;
class CharacterObjectBase;

using Packet::MoveState;

// Moves a character, either through physics or straight to a position.
class CharacterMovementBase : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  // How the character takes part in physics.
  enum class Type { None, Transform, TransformWithCollider, CapsuleController, RigidBody, RigidBodyKinematic };

  // Moves the character for the length of this frame. Obstacles stop it.
  virtual void MovePhysicsByVelocity(const Engine::Vector3& velocity, bool isJump, float movingAnimSpeedRate) = 0;
  // Ignores obstacles. `deltaTime` only serves to calculate the velocity; 0 sets that to 0.
  virtual void MoveSimpleByPosition(float deltaTime, const Engine::Vector3& position, MoveState moveState,
                                    float movingAnimSpeedRate) = 0;
  virtual void SetRotation(const Engine::Quaternion& rotation) { Object().SetRotation(rotation); }
  virtual void SetMovementType(Type type);

  void MovePhysicsByPosition(const Engine::Vector3& position);
  void MoveSimpleByVelocity(float deltaTime, const Engine::Vector3& velocity);
  void MoveSimpleByPosition(const Engine::Vector3& position) {
    MoveSimpleByPosition(0, position, MoveState::Ground, 1);
  }

  float GetColliderRadius() const;
  void SetColliderRadius(float radius);

  CharacterObjectBase* Parent() const { return parent; }
  CharacterControllerBase* Controller() const { return controller; }
  void SetController(CharacterControllerBase* value);
  template <class T>
  T* GetController() const {
    return dynamic_cast<T*>(Controller());
  }
  Type MovementType() const { return movementType; }
  MoveState CurrentMoveState() const { return moveState; }
  virtual void SetCurrentMoveState(MoveState state) { moveState = state; }

  Engine::Vector3 Velocity, AngularVelocity;
  float MovingAnimSpeedRate = 1;

  void OnCreate() override;

 protected:
  // Components of the same object. Some may be null.
  Engine::Ref<Engine::CharacterMover> capsuleController;
  Engine::Ref<Engine::CapsuleCollider> collider;
  Engine::Ref<Engine::RigidBody> rigidbody;
  Engine::Ref<Engine::BoxCollider> colliderForRigidbody;

 private:
  Engine::Ref<CharacterObjectBase> parent;
  Engine::Ref<CharacterControllerBase> controller;
  Type movementType = Type::None;
  MoveState moveState = MoveState::Ground;
};

}  // namespace Game
