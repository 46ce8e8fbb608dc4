#include "game/character/character_controller_player.h"

#include <cmath>

#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/input/input_action.h"
#include "game/character/vehicles/vehicle_object_base.h"

namespace Game {

using Engine::Quaternion;
using Engine::Vector3;

static constexpr float WalkingSpeed = 5, SlowSpeed = 1.5f, SlowStick = 0.3f, JumpSpeed = 10;

void CharacterControllerPlayer::OnBind(Parameter newParameter) {
  Movement().SetMovementType(CharacterMovementBase::Type::CapsuleController);
  parameter = std::move(newParameter);
}

void CharacterControllerPlayer::UseInput(UseInputType type) {
  useInput = type;
  Changed.OnNext();
}

void CharacterControllerPlayer::SetVehicle(VehicleObjectBase* newVehicle) {
  vehicle = newVehicle;
  if (!vehicle) Object().SetRotation(Quaternion::FromEuler({0, Object().Rotation().Euler().y, 0}));
}

void CharacterControllerPlayer::OnStart() { reports.Start(Movement()); }

void CharacterControllerPlayer::OnDestroy() { reports.Stop(); }

// ---------- walking ----------

void CharacterControllerPlayer::ReadInput() {
  auto stick = parameter.InputMove ? parameter.InputMove->Stick() : Engine::Vector2();
  input = {};
  if (stick.Length() < 1e-5f) return;
  auto* camera = Engine::Camera::Main();
  float yaw = std::atan2(stick.x, stick.y) * Engine::RadToDeg + (camera ? camera->Object().Rotation().Euler().y : 0);
  input = Quaternion::FromEuler({0, yaw, 0}) * Vector3(0, 0, stick.Length());
}

float CharacterControllerPlayer::GetSpeed(const Vector3& direction, float& rate) const {
  rate = 1;
  if (vehicle) return vehicle->Design->Speed;
  return direction.Length() < SlowStick ? SlowSpeed : WalkingSpeed;
}

void CharacterControllerPlayer::OnUpdate() {
  float seconds = Engine::Clock::Current().DeltaTime();
  ReadInput();
  if (useInput == UseInputType::NoUpdate) return;
  bool mayMove = useInput != UseInputType::NoInput;
  bool isGrounded = Movement().CurrentMoveState() == MoveState::Ground;

  float rate = 1;
  Vector3 velocity, forward = Object().Forward();
  bool isSteered = mayMove && HasInput();
  if (isSteered) {
    velocity = input.Normalized() * GetSpeed(input, rate);
    forward = CalculateForward(velocity, seconds);
  }
  if (vehicle)
    Object().SetRotation(vehicle->CalculateRotation(forward, slopeNormal, seconds));
  else if (isSteered)
    Object().SetRotation(Quaternion::LookRotation(forward));
  bool isJump = mayMove && isGrounded && parameter.InputJump && parameter.InputJump->WasPressed();
  velocity.y = isJump ? JumpSpeed : Movement().Velocity.y;
  if (isGrounded && !isJump) velocity = AlignToSlope(velocity);
  velocity.y += GetGravity() * seconds;
  Movement().MovePhysicsByVelocity(velocity, isJump, rate);
}

// Downhill it follows the ground instead of stepping off it.
Vector3 CharacterControllerPlayer::AlignToSlope(const Vector3& velocity) const {
  if (slopeNormal == Vector3()) return velocity;
  auto aligned = Quaternion::FromTo(Vector3::Up(), slopeNormal) * velocity;
  return aligned.y < 0 ? aligned : velocity;
}

void CharacterControllerPlayer::OnMoverHit(const Engine::MoverHit& hit) {
  auto* mover = Object().Get<Engine::CharacterMover>();
  float limit = mover ? mover->slopeLimit : 45;
  if (Engine::Angle(Vector3::Up(), hit.normal) <= limit * (1 + 1e-6f)) slopeNormal = hit.normal;
}

}  // namespace Game
