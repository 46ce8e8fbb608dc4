/*
 * Carries out a person's moves, decides whether the person stands, jumps or falls, and passes
 * speed and state to the animator. Controllers call one of the two move methods, which leave their
 * result in `Velocity`, `MovingAnimSpeedRate` and the move state. `OnLateUpdate` reads these
 * afterwards and smooths the numbers, so animations don't jerk.
 */
#include "game/character/character_movement_default.h"

#include <algorithm>

#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/animation/animator.h"
#include "engine/bodies/character_mover.h"
#include "engine/clock.h"
#include "engine/log.h"

namespace Game {

using Engine::Vector3;

using Names = Tavi::Constant::CharacterAnimator;

static constexpr auto SpeedRate = Engine::IdOf("SpeedRate");

void CharacterMovementDefault::OnCreate() {
  // Must run too, as it finds the mover and collider used below.
  CharacterMovementBase::OnCreate();
  animator = Object().GetInTree<Engine::Animator>();
}

void CharacterMovementDefault::SetCurrentMoveState(MoveState state) {
  // The move methods set the state on each call; without this check, `Changed` would fire even
  // when nothing changes.
  if (CurrentMoveState() == state) return;
  CharacterMovementBase::SetCurrentMoveState(state);
  Changed.OnNext();
}

void CharacterMovementDefault::MovePhysicsByVelocity(const Vector3& velocity, bool isJump, float movingAnimSpeedRate) {
  if (!capsuleController) return Engine::Log::Error("CharacterMovement.MovePhysics: capsuleController is null");
  if (!capsuleController->IsEnabled())
    return Engine::Log::Error("CharacterMovement.MovePhysics: capsuleController.enabled is false");
  float seconds = Engine::Clock::Current().DeltaTime();
  // This is the requested velocity, not the way covered, so someone walking against a wall keeps
  // the walking animation.
  Velocity = velocity;
  MovingAnimSpeedRate = movingAnimSpeedRate;
  auto touched = capsuleController->Move(velocity * seconds);
  if (touched.below) {
    // The controller builds on this value in the next frame. Without the reset, gravity would add
    // up while standing, and the character would shoot down from the next edge.
    Velocity.y = 0;
    fallTimeoutRemaining = FallTimeout;
    SetCurrentMoveState(MoveState::Ground);
  } else if ((fallTimeoutRemaining -= seconds) <= 0) {
    // The timeout bridges short gaps, as on stairs. At 0.04 s a frame, three frames without ground
    // leave 0.03 s, and the fourth starts the fall.
    SetCurrentMoveState(MoveState::FreeFall);
  }
  // Comes last, so that it wins over the state chosen above.
  if (isJump) SetCurrentMoveState(MoveState::Jump);
  bool onlyAbove = touched.above && !touched.below && !touched.sides;
  // Without this, the character would stick to a ceiling until gravity had used up the upward
  // speed.
  if (onlyAbove && Velocity.y > 0) Velocity.y = 0;
}

void CharacterMovementDefault::MoveSimpleByPosition(float deltaTime, const Vector3& position, MoveState moveState,
                                                    float movingAnimSpeedRate) {
  // Calculated before the position is set, as the difference would be 0 afterwards.
  Velocity = deltaTime == 0 ? Vector3() : (position - Object().Position()) / deltaTime;
  MovingAnimSpeedRate = movingAnimSpeedRate;
  SetCurrentMoveState(moveState);
  Object().SetPosition(position);
}

void CharacterMovementDefault::SetColliderOffset(const Vector3& offset) {
  auto place = [&](auto& body, std::optional<Vector3>& center) {
    if (!body) return;
    // The template's center is kept from the first call and each offset is added to it, so offsets
    // of 0.2 and then 0.3 give 0.3 and not 0.5.
    if (!center) center = body->Center();
    body->SetCenter(*center + offset);
  };
  place(capsuleController, capsuleControllerCenter);
  place(collider, colliderCenter);
}

void CharacterMovementDefault::RecoverLayer() { Object().SetLayer(Tavi::Constant::Layer::Character()); }
void CharacterMovementDefault::ChangeLayerIgnore() { Object().SetLayer(Tavi::Constant::Layer::CharacterIgnore()); }
void CharacterMovementDefault::ChangeLayerGhost() { Object().SetLayer(Tavi::Constant::Layer::CharacterGhost()); }

void CharacterMovementDefault::Approach(unsigned parameter, float target, float rate) {
  float value = animator->GetFloat(parameter);
  // Covers the share `rate` of what is left: from 0 towards 5 at 0.4, it reaches 2 and then 3.2.
  animator->SetFloat(parameter, value + (target - value) * rate);
}

void CharacterMovementDefault::OnLateUpdate() {
  if (!animator) return;
  // A frame of 0.02 s closes 0.4 of the gap. The clamp keeps frames longer than 0.05 s from
  // overshooting the target.
  float rate = std::clamp(Engine::Clock::Current().DeltaTime() / 0.05f, 0.0f, 1.0f);
  // Without the height, so falling doesn't look like walking.
  Approach(Names::AnimIDSpeed, Tavi::ValueEx::SetZeroY(Velocity).Length(), rate);
  Approach(SpeedRate, MovingAnimSpeedRate, rate);
  if (useAnimatorVelocity) {
    // Turned into the character's own axes, so that walking backwards gives a negative z whichever
    // way it looks.
    auto local = Object().Rotation().Inverse() * Velocity;
    Approach(Names::VelocityX, local.x, rate);
    Approach(Names::VelocityZ, local.z, rate);
  }
  animator->SetInteger(Names::AnimIDMoveState, int(CurrentMoveState()));
}

}  // namespace Game
