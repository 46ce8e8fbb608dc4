/*
 * Turns position reports into short legs, so that a remote character glides from one to the next.
 * `MoveSync` replaces the waiting legs, and `Advance` works on the last one in each frame until
 * its time is used up. Positions are set directly, without regard to obstacles.
 */
#include "game/character/character_controller_network.h"

#include <algorithm>

#include "engine/clock.h"

namespace Game {

using Engine::Quaternion;
using Engine::Vector3;

// Each movement lasts a little longer than the time between two reports, in case the next one is late.
static constexpr float LegSec = 0.15f, TeleportFactor = 2;

void CharacterControllerNetwork::MoveSync(bool isStop, double, const Vector3& position, const Quaternion& rotation,
                                          const Vector3&, MoveState moveState, float movingAnimSpeedRate) {
  auto way = position - Object().Position();
  // The limit grows with the rate: 2 units at a rate of 1, and 3 at 1.5.
  if (way.Length() >= TeleportFactor * movingAnimSpeedRate) {
    Object().SetRotation(rotation);
    Movement().MoveSimpleByPosition(0, position, moveState, movingAnimSpeedRate);
    return;
  }
  movementPaths.clear();
  // Pushed first so that it runs last, after the leg that reaches the position.
  if (isStop) movementPaths.push_back({{}, rotation, moveState, movingAnimSpeedRate, Stop, Stop});
  float duration = isStop ? ReachSec : LegSec;
  // A gap of 0.5 gives a speed of 5. A moving leg lasts 0.15 s, so without a new report the
  // character goes 0.25 beyond the reported position; a stopping one lasts 0.1 s and ends on it.
  movementPaths.push_back({way / ReachSec, rotation, moveState, movingAnimSpeedRate, duration, duration});
}

void CharacterControllerNetwork::OnUpdate() { Advance(Engine::Clock::Current().DeltaTime()); }

void CharacterControllerNetwork::Advance(float deltaTime) {
  if (movementPaths.empty()) return;
  auto& leg = movementPaths.back();
  // For a stop leg this is -1. Its velocity is zero, so the position stays and the velocity
  // becomes 0; subtracting -1 then brings the remaining time to 0, which removes the leg after one
  // frame.
  float step = std::min(deltaTime, leg.RemainingTime);
  auto rotation = leg.Duration < 0 ? leg.Rotation
                                   : Engine::SlerpUnclamped(Object().Rotation(), leg.Rotation,
                                                            (leg.Duration - leg.RemainingTime) / ReachSec);
  Movement().MoveSimpleByPosition(step, Object().Position() + leg.Velocity * step, leg.State, leg.MovingAnimSpeedRate);
  Movement().SetRotation(rotation);
  leg.RemainingTime -= step;
  if (leg.RemainingTime <= 0) movementPaths.pop_back();
}

}  // namespace Game
