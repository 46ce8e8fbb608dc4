/*
 * Small helpers for the basketball player states. Some act on the player's marker or personal
 * records and do nothing if there is no marker or no controller. The others drop the height of a
 * direction before turning it into an angle or a rotation.
 */
#include "game/basketball/states/player_state.h"

#include "core/value_ex.h"
#include "game/basketball/ball/ball_world_info.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/character/character_controller_base.h"

namespace Game {

using Engine::Vector3;
using Tavi::ValueEx::SetZeroY;

void PlayerState::ShowIcon(const Machine& owner, BasketBallMarker::IconType icon) {
  if (owner.Marker()) owner.Marker()->ShowIcon(icon);
}

bool PlayerState::IsPlayer(const Machine& owner) {
  auto* controller = owner.GetController();
  return controller && controller->IsPlayer();
}

void PlayerState::AddRecord(const Machine& owner, BasketBallRecordType type) {
  if (IsPlayer(owner)) owner.WorldInfo->World->AddPersonalRecord(type, 1);
}

float PlayerState::AngleFrom(const Vector3& forward, const Vector3& way) {
  return Engine::SignedAngle(SetZeroY(forward), SetZeroY(way), Vector3::Up());
}

Engine::Quaternion PlayerState::Towards(const Vector3& way) {
  Vector3 plane = SetZeroY(way);
  // A zero or vertical way has no heading, so it gives the default rotation: (0, 3, 0) flattens to
  // length 0.
  return plane.Length() > 1e-4f ? Engine::Quaternion::LookRotation(plane) : Engine::Quaternion();
}

}  // namespace Game
