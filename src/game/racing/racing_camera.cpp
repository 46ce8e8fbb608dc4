/*
 * Once the rig has run its Body stage, overrides the camera's position and look-at point with
 * offsets from the car, turned by a yaw that follows the velocity pivot with a delay.
 */
#include "game/racing/racing_camera.h"

#include <cmath>

#include "game/racing/racing_car.h"

namespace Game {

using Engine::Quaternion;

void RacingCamera::PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage,
                                     Engine::CameraState& state, float deltaTime) {
  constexpr float halfOfIt = 0.5f;
  auto* car = camera.follow ? camera.follow->Get<CharacterMovementRacingCar>() : nullptr;
  if (stage != Engine::CameraStage::Body || !car || !car->VelocityPivot()) return;
  float wanted = car->VelocityPivot()->Rotation().Euler().y;
  // With `turnSeconds` at 0.25, a quarter of a second closes 63% of the gap at any frame rate. A
  // negative time closes all of it at once.
  float share = deltaTime < 0 ? 1 : 1 - std::exp(-deltaTime / turnSeconds);
  // Turns the shorter way: from 350 to 10 degrees by 20, not by -340.
  yaw += std::remainder(wanted - yaw, 360.f) * share;
  float fullSpeed = car->Object().Get<CharacterObjectRacingCarOption>()->TopSpeed;
  widening += (speedFieldOfView * car->Velocity.Length() / fullSpeed - widening) * share * halfOfIt;
  auto turn = Quaternion::FromEuler(0, yaw, 0);
  auto& at = camera.follow->Position();
  state.rawPosition = at + turn * offset;
  state.referenceLookAt = at + turn * lookAtOffset;
  state.lens.fieldOfView += widening;
}

}  // namespace Game
