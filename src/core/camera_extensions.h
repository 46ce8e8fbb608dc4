#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/input/input_action.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene_object.h"

namespace Tavi {

// Moves the camera that it lies on as an action says.
class VirtualCameraInput : public Engine::Component {
 public:
  FIELDS(Engine::Component, inputActions, actionName)
  void OnCreate() override;
  void OnUpdate() override;

 protected:
  virtual void Move(Engine::Vector2 value) = 0;
  Engine::OrbitCamera* Camera() const { return Object().Get<Engine::OrbitCamera>(); }

 private:
  std::string inputActions, actionName;  // the asset's key, and the action in it
  std::shared_ptr<const Engine::InputActionSet> input;
};

// Turns the camera about what it follows.
class VirtualCameraTurnInput : public VirtualCameraInput {
 public:
  FIELDS(VirtualCameraInput, degrees, share)

 private:
  void Move(Engine::Vector2 value) override;
  float degrees = 50, share = 0.6f;  // around, and of the way from the lowest orbit to the highest
};

// Turns the camera beside it to where it is told, whatever that follows: degrees in the world, which may lie beyond a
// whole turn.
class VirtualCameraPanTilt : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, pan, minPan, maxPan, tilt, minTilt, maxTilt)

  void SetPan(float value, float min, float max);
  void SetTilt(float value) { tilt = std::clamp(value, minTilt, maxTilt); }
  void Turn(Engine::Vector2 degrees);
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  float pan = 0, minPan = -180, maxPan = 180, tilt = 0, minTilt = -20, maxTilt = 20;
};

class VirtualCameraPanTiltInput : public VirtualCameraInput {
 public:
  FIELDS(VirtualCameraInput, degrees)

 private:
  void Move(Engine::Vector2 value) override;
  float degrees = 4;  // in a frame
};

// Brings the camera nearer on an orbit, or farther away.
class VirtualCameraOrbitsInput : public VirtualCameraInput {
 public:
  FIELDS(VirtualCameraInput, orbitIndex, minHeight, maxHeight, minRadius, maxRadius, speedHeight, speedRadius)
  void OnZoom(float value);

 private:
  void Move(Engine::Vector2 value) override { OnZoom(value.x + value.y); }  // a pinch, or the wheel
  int orbitIndex = 0;
  float minHeight = 5, maxHeight = 10, minRadius = 2, maxRadius = 10, speedHeight = -0.5f, speedRadius = 0.5f;
};

// Set `Enable` for one shake.
class VirtualCameraShake : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, Enable, Amplitude, Duration, DampStartPercentage)
  bool Enable = false;
  float Amplitude = 0.4f, Duration = 0.5f, DampStartPercentage = 0.75f;

  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  bool enable = false;
  float remainedTime = 0;
};

// Keeps walls out of the line between the camera and what it looks at.
class VirtualCameraColliderThirdPerson : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, ignoredLayers, cameraRadius, damping, dampingWhenOccluded)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  Engine::Vector3 LineOfSightCorrection(const Engine::VirtualCamera& camera, const Engine::CameraState& state) const;

  std::vector<std::string> ignoredLayers;
  float cameraRadius = 0, damping = 0, dampingWhenOccluded = 0;
  float previousDisplacementDistance = 0;
};

// Nods, so that a place stays at the same height of the picture from near and far: 0 is its bottom, 1 its top.
class VirtualCameraTilt : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, place, height)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  Engine::Vector3 place;
  float height = 0.5f;
};

// Keeps the camera inside a box.
class VirtualCameraConfiner : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, boundsMin, boundsMax)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 protected:
  virtual void OnConfined(Engine::VirtualCamera&, const Engine::CameraState&) {}

 private:
  Engine::Vector3 boundsMin{-1000, -1000, -1000}, boundsMax{1000, 1000, 1000};
};

// Takes along what the camera follows.
class VirtualCameraConfinerWithFollower : public VirtualCameraConfiner {
 public:
  FIELDS(VirtualCameraConfiner, freezeZ)

 private:
  void OnConfined(Engine::VirtualCamera& camera, const Engine::CameraState& state) override;
  bool freezeZ = false;
};

// On narrower screens it shows as much to the sides as the reference does.
class VirtualCameraFieldOfViewCameraAspect : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, referenceResolution)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  Engine::Vector2 referenceResolution{1600, 900};
};

// The scale of what is followed is the zoom.
class VirtualCameraFollowZoomOrthographic : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, damping, minOrthographic, maxOrthographic)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  float damping = 1, minOrthographic = 0.01f, maxOrthographic = 50, previousFrameZoom = 0;
};

// Puts an object where the camera is; its scale tells the lens.
class VirtualCameraTargetSync : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, target)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  Engine::Ref<Engine::SceneObject> target;
};

// Shakes the camera for a while.
class VirtualCameraNoiseControl : public Engine::Component {
 public:
  FIELDS(Engine::Component, gain, duration)
  void Execute();
  void OnStart() override;
  void OnDestroy() override { disposable.Dispose(); }

 private:
  float gain = 1, duration = 1;
  Engine::SerialSubscription disposable;
};

}  // namespace Tavi
