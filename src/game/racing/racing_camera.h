#pragma once
#include "engine/rig/virtual_camera.h"

namespace Game {

// Keeps the camera behind the direction in which a car moves, while the car's nose swings about in a drift. The faster
// the car, the wider the view.
class RacingCamera : public Engine::CameraExtension {
 public:
  FIELDS(CameraExtension, offset, lookAtOffset, turnSeconds, speedFieldOfView)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  Engine::Vector3 offset{0, 3.7f, -7}, lookAtOffset{0, 1.4f, 4};
  float turnSeconds = 0.25f;
  float speedFieldOfView = 14;  // degrees that are added at full speed
  float yaw = 0, widening = 0;
};

}  // namespace Game
