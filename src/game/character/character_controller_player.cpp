/*
 * Turns stick, jump button, gravity and slope into a velocity and hands it to the movement
 * component. `OnUpdate` reads the stick first; steering cancels an automatic walk, and otherwise
 * `FollowPath` takes over the frame while such a walk exists. The vertical speed lives in the
 * movement component between frames, and contacts reported to `OnMoverHit` supply the slope for
 * later frames.
 */
#include "game/character/character_controller_player.h"

#include <cmath>

#include "core/sound_triggers.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/input/input_action.h"
#include "game/character/vehicles/vehicle_object_base.h"

namespace Game {

using Engine::Quaternion;
using Engine::Vector3;

static constexpr float WalkingSpeed = 5, SlowSpeed = 1.5f, SlowStick = 0.3f, JumpSpeed = 10;
static constexpr float HeardSpeed = 5;  // a slower landing, as from a step, is silent

void CharacterControllerPlayer::OnBind(Parameter newParameter) {
  Movement().SetMovementType(CharacterMovementBase::Type::CapsuleController);
  parameter = std::move(newParameter);
}

void CharacterControllerPlayer::UseInput(UseInputType type) {
  // Stored before the event fires, so that a listener reading `GetUseInput` gets the new value.
  useInput = type;
  Changed.OnNext();
}

void CharacterControllerPlayer::SetVehicle(VehicleObjectBase* newVehicle) {
  vehicle = newVehicle;
  // Only the yaw is kept, so the tilt from a slope goes but the character still looks the same
  // way.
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
  // With x first, `atan2` gives 0 for stick up and 90 for right. Adding the camera's yaw makes up
  // mean away from the camera: with the camera at 90, stick right leads to 180.
  float yaw = std::atan2(stick.x, stick.y) * Engine::RadToDeg + (camera ? camera->Object().Rotation().Euler().y : 0);
  input = Quaternion::FromEuler({0, yaw, 0}) * Vector3(0, 0, stick.Length());
}

float CharacterControllerPlayer::GetSpeed(const Vector3& direction, float& rate) const {
  rate = 1;
  if (vehicle) return vehicle->Design->Speed;
  // A stick at 0.2 gives a speed of 1.5, and from 0.3 on it's 5.
  return direction.Length() < SlowStick ? SlowSpeed : WalkingSpeed;
}

void CharacterControllerPlayer::OnUpdate() {
  float seconds = Engine::Clock::Current().DeltaTime();
  ReadInput();
  if (HasInput()) StopNavigation();
  if (currentNavPath) return FollowPath(seconds);
  // An action sets the position now, so not even gravity may act here.
  if (useInput == UseInputType::NoUpdate) return;
  bool mayMove = useInput != UseInputType::NoInput;
  bool isGrounded = Movement().CurrentMoveState() == MoveState::Ground;

  float rate = 1;
  Vector3 velocity, forward = Object().Forward();
  bool isSteered = mayMove && HasInput();
  if (isSteered) {
    // Normalized, so the stick's length counts only through `GetSpeed`; half a push doesn't halve
    // the speed.
    velocity = input.Normalized() * GetSpeed(input, rate);
    // Taken before the vertical speed is added, so a person doesn't tilt while falling.
    forward = CalculateForward(velocity, seconds);
  }
  if (vehicle)
    Object().SetRotation(vehicle->CalculateRotation(forward, slopeNormal, seconds));
  else if (isSteered)
    Object().SetRotation(Quaternion::LookRotation(forward));
  bool isJump = mayMove && isGrounded && parameter.InputJump && parameter.InputJump->WasPressed();
  // The last vertical speed is carried over, so a fall gets faster. A jump replaces it by 10,
  // which at a gravity of -20 rises about 2.5 units in half a second.
  velocity.y = isJump ? JumpSpeed : Movement().Velocity.y;
  if (isGrounded && !isJump) velocity = AlignToSlope(velocity);
  // Added on the ground too: the move then points slightly down, and the mover keeps finding the
  // floor.
  velocity.y += GetGravity() * seconds;
  Movement().MovePhysicsByVelocity(velocity, isJump, rate);
  bool lands = !isGrounded && Movement().CurrentMoveState() == MoveState::Ground;
  // Uses the local velocity from before the impact, as the movement component resets its own to 0
  // on landing. At a gravity of -20, a fall passes the limit after about 0.25 s.
  if (lands && velocity.y < -HeardSpeed) Tavi::SoundTrigger::PlayOf(Object());
}

// Downhill, the character follows the ground instead of stepping off it.
Vector3 CharacterControllerPlayer::AlignToSlope(const Vector3& velocity) const {
  // A zero normal means that no ground has been touched yet.
  if (slopeNormal == Vector3()) return velocity;
  // At a speed of 5 down a slope of 30 degrees, y becomes -2.5. Uphill it would be positive, so
  // the flat velocity is kept and the climb is left to the mover.
  auto aligned = Quaternion::FromTo(Vector3::Up(), slopeNormal) * velocity;
  return aligned.y < 0 ? aligned : velocity;
}

// ---------- walking by itself ----------

static float LengthOf(Vector3 from, const std::vector<Vector3>& corners) {
  float length = 0;
  // `exchange` returns the previous corner and stores this one, so the first stretch starts at
  // `from`.
  for (auto& corner : corners) length += Distance(std::exchange(from, corner), corner);
  return length;
}

// Compares the ways by the length to walk, not by distance: a position 3 away behind a wall, with
// a way of 12, loses to one with an open way of 5. On a tie, the earlier one stays.
bool CharacterControllerPlayer::StartNavigation(const std::vector<Vector3>& positions) {
  if (positions.empty()) return false;
  auto* mover = Object().Get<Engine::CharacterMover>();
  float shortest = INFINITY;
  for (auto& position : positions) {
    auto corners = mover ? mover->FindWay(position) : std::vector<Vector3>();
    float length = LengthOf(Object().Position(), corners);
    if (corners.empty() || length >= shortest) continue;
    shortest = length;
    currentNavPath.emplace(corners.rbegin(), corners.rend());
  }
  return currentNavPath.has_value();
}

void CharacterControllerPlayer::FollowPath(float seconds) {
  constexpr float arrived = 0.1f;
  // Leaves out the height, so a corner a little above or below the character can still be reached.
  // It's calculated anew at each call, and points to the next corner after the `pop_back` below.
  auto way = [this] {
    auto rest = currentNavPath->back() - Object().Position();
    return Vector3(rest.x, 0, rest.z);
  };
  if (!currentNavPath->empty() && way().Length() < arrived) currentNavPath->pop_back();
  if (currentNavPath->empty()) return StopNavigation();
  float rate, speed = GetSpeed({0, 0, 1}, rate);
  // With 0.2 left and a frame of 0.05 s, the speed is 4 instead of 5.
  auto velocity = way().Normalized() * std::min(speed, way().Length() / seconds);  // not past the corner
  Object().SetRotation(Quaternion::LookRotation(CalculateForward(velocity, seconds)));
  velocity.y = Movement().Velocity.y + GetGravity() * seconds;
  Movement().MovePhysicsByVelocity(velocity, false, rate);
}

void CharacterControllerPlayer::OnMoverHit(const Engine::MoverHit& hit) {
  auto* mover = Object().Get<Engine::CharacterMover>();
  float limit = mover ? mover->slopeLimit : 45;
  // Steeper contacts, such as walls, leave the last ground normal in place. The tiny factor lets a
  // slope of exactly the limit pass despite rounding.
  if (Engine::Angle(Vector3::Up(), hit.normal) <= limit * (1 + 1e-6f)) slopeNormal = hit.normal;
}

}  // namespace Game
