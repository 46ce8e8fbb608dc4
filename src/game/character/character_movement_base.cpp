/*
 * Finds the physics components of a character, switches them to suit its movement type, and
 * reduces the convenience calls to the two moves that subclasses implement. Objects needn't have
 * each of the components, so they're checked before use.
 */
#include "game/character/character_movement_base.h"

#include "engine/bodies/character_mover.h"
#include "engine/bodies/rigid_body.h"
#include "engine/clock.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_object_base.h"

namespace Game {

using Engine::Vector3;

void CharacterMovementBase::OnCreate() {
  // Looked up here and kept, so a component added later isn't noticed.
  parent = Object().Get<CharacterObjectBase>();
  capsuleController = Object().Get<Engine::CharacterMover>();
  collider = Object().Get<Engine::CapsuleCollider>();
  rigidbody = Object().Get<Engine::RigidBody>();
  colliderForRigidbody = Object().Get<Engine::BoxCollider>();
}

void CharacterMovementBase::SetController(CharacterControllerBase* value) { controller = value; }

void CharacterMovementBase::SetMovementType(Type type) {
  movementType = type;
  // The mover and the capsule are enabled for different types, so they never act together.
  if (capsuleController) capsuleController->SetEnabled(type == Type::CapsuleController);
  if (collider) collider->SetEnabled(type == Type::TransformWithCollider);
  // A kinematic body isn't pushed by forces, which leaves the position to the code for each type
  // but `RigidBody`.
  if (rigidbody) rigidbody->SetIsKinematic(type != Type::RigidBody);
  if (colliderForRigidbody) colliderForRigidbody->SetIsTrigger(type == Type::RigidBodyKinematic);
}

void CharacterMovementBase::MovePhysicsByPosition(const Vector3& position) {
  float seconds = Engine::Clock::Current().DeltaTime();
  // Finds the velocity that gets there within this frame: 0.1 away in 0.02 s gives 5. Obstacles
  // may still stop it short. A frame without time would divide by zero, so it moves nothing.
  if (seconds > 0) MovePhysicsByVelocity((position - Object().Position()) / seconds, false, 1);
}

void CharacterMovementBase::MoveSimpleByVelocity(float deltaTime, const Vector3& velocity) {
  MoveSimpleByPosition(deltaTime, Object().Position() + velocity * deltaTime, MoveState::Ground, 1);
}

float CharacterMovementBase::GetColliderRadius() const {
  // The mover comes before the capsule, and its skin doesn't count: a radius of 0.5 with a skin of
  // 0.05 gives 0.45.
  if (capsuleController) return capsuleController->Radius() - capsuleController->skin;
  return collider ? collider->Radius() : 0;
}

void CharacterMovementBase::SetColliderRadius(float radius) {
  if (capsuleController) capsuleController->SetRadius(radius);
  if (collider) collider->SetSize(radius, collider->Height());
}

}  // namespace Game
