/*
 * Moves a race car's rigid body and shows that motion on its model. A velocity passed to
 * MovePhysicsByVelocity goes to the body, rolls and steers the wheels, and turns the velocity
 * pivot that the racing camera follows. OnUpdate then reads the real velocity back from the body.
 * The second class handles what is for show: paint, body tilt, skid marks and flames.
 */
#include "game/racing/racing_car.h"

#include "core/value_ex.h"
#include "engine/bodies/rigid_body.h"
#include "engine/clock.h"
#include "engine/world/effects.h"
#include "engine/world/mesh_renderer.h"
#include "game/data/model/user_model.h"

namespace Game {

using Engine::Quaternion;
using Engine::Vector3;
using Tavi::ValueEx::SetZeroY;

// ---------- movement ----------

void CharacterMovementRacingCar::MovePhysicsByVelocity(const Vector3& velocity, bool, float) {
  constexpr float degreesPerMetre = 154.571f;
  rigidbody->SetVelocity(velocity);
  Vector3 way = SetZeroY(velocity);
  // A wheel turns once in 360 / 154.571 = 2.33 m. At 10 m/s and a step of 0.02 s, that makes about
  // 31 degrees. They are added to the wheel's rotation, while the steering below replaces it, so
  // the two lists need different objects.
  float spin = way.Length() * degreesPerMetre * float(Engine::Clock::PhysicsStep);
  for (auto& wheel : wheelRotation)
    if (wheel) wheel->SetLocalRotation(wheel->LocalRotation() * Quaternion::FromEuler(spin, 0, 0));
  float steer = Engine::SignedAngle(SetZeroY(Object().Forward()), way, Vector3::Up());
  for (auto& wheel : wheelSteer)
    if (wheel) wheel->SetLocalRotation(Quaternion::FromEuler(0, steer, 0));
  // A car at rest has no direction to face, so the pivot keeps its last one.
  if (velocityPivot && way.Length() >= 1e-5f) velocityPivot->SetRotation(Quaternion::LookRotation(way));
}

void CharacterMovementRacingCar::MoveSimpleByPosition(float, const Vector3& position, MoveState moveState,
                                                      float movingAnimSpeedRate) {
  Object().SetPosition(position);
  SetCurrentMoveState(moveState);
  MovingAnimSpeedRate = movingAnimSpeedRate;
}

void CharacterMovementRacingCar::SetAngularVelocity(const Vector3& angularVelocity) {
  rigidbody->SetAngularVelocity(angularVelocity);
}

void CharacterMovementRacingCar::MovePosition(const Vector3& position) { rigidbody->MovePosition(position); }

// The position reports send how the car really moves, not the velocity that its controller has set.
void CharacterMovementRacingCar::OnUpdate() {
  Velocity = rigidbody->Velocity();
  AngularVelocity = rigidbody->AngularVelocity();
}

// ---------- the car ----------

void CharacterObjectRacingCar::Init(std::shared_ptr<UserModel> newModel, AnimatorType animatorType, int previewType) {
  CharacterObjectBase::Init(std::move(newModel), animatorType, previewType);
  if (paints.empty()) return;
  // The remainder keeps the index in range: with 4 paints, user 6 gets number 2. The check above
  // prevents a division by zero.
  auto& paint = paints[std::size_t(Model()->UserIdx) % paints.size()];
  for (auto* part : Object().GetAllInTree<Engine::MeshRenderer>())
    if (part->Object().Name() == "paint") part->WritableMaterial().SetMainColor(paint);
}

void CharacterObjectRacingCar::SetSuspenstion(const Quaternion& rotation) {
  // The share counts per call: after 7 calls, about half of the way is done, as 0.9 to the power
  // of 7 is 0.48.
  constexpr float share = 0.1f;
  if (suspensionPivot) suspensionPivot->SetLocalRotation(Lerp(suspensionPivot->LocalRotation(), rotation, share));
}

static void Enable(const std::vector<Engine::Ref<Engine::Trail>>& trails, bool enable) {
  for (auto& trail : trails)
    if (trail) trail->emitting = enable;
}
void CharacterObjectRacingCar::EnableSkidMark(bool enable) { Enable(skidMarkRenderers, enable); }
void CharacterObjectRacingCar::EnableBoostFlames(bool enable) { Enable(boostFlames, enable); }

}  // namespace Game
