#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/input/input_action.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene_object.h"

namespace Tavi {

// Lets an input action move the virtual camera on the same object.
class VirtualCameraInput : public Engine::Component {
 public:
  FIELDS(Engine::Component, inputActions, actionName)
  void OnCreate() override;
  void OnUpdate() override;

 protected:
  virtual void Move(Engine::Vector2 value) = 0;
  Engine::OrbitCamera* Camera() const { return Object().Get<Engine::OrbitCamera>(); }

 private:
  std::string inputActions, actionName;  // the key of an `InputActionSet`, and an action in it
  std::shared_ptr<const Engine::InputActionSet> input;
};

// Moves the camera on its orbit around the object that it follows.
class VirtualCameraTurnInput : public VirtualCameraInput {
 public:
  FIELDS(VirtualCameraInput, degrees, share)

 private:
  void Move(Engine::Vector2 value) override;
  float degrees = 50, share = 0.6f;  // per frame: degrees around the object, and share of the way up its orbits
};

// Turns the virtual camera on the same object to given angles, whatever it follows. These are degrees in the world, and
// may go beyond a full turn.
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
  float degrees = 4;  // per frame
};

// Zooms by changing the height and the radius of one of the camera's orbits.
class VirtualCameraOrbitsInput : public VirtualCameraInput {
 public:
  FIELDS(VirtualCameraInput, orbitIndex, minHeight, maxHeight, minRadius, maxRadius, speedHeight, speedRadius)
  void OnZoom(float value);

 private:
  void Move(Engine::Vector2 value) override { OnZoom(value.x + value.y); }  // a pinch is in x, the mouse wheel in y
  int orbitIndex = 0;
  float minHeight = 5, maxHeight = 10, minRadius = 2, maxRadius = 10, speedHeight = -0.5f, speedRadius = 0.5f;
};

// Shakes the camera once each time `Enable` is set.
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

// Moves the camera in front of walls that would hide what it looks at.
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

// Tilts the camera so that `place` stays at the same `height` on the screen: 0 is the bottom, 1 the top.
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

// When the box stops the camera, this also stops the object that the camera follows.
class VirtualCameraConfinerWithFollower : public VirtualCameraConfiner {
 public:
  FIELDS(VirtualCameraConfiner, freezeZ)

 private:
  void OnConfined(Engine::VirtualCamera& camera, const Engine::CameraState& state) override;
  bool freezeZ = false;
};

// Widens the field of view on screens that are narrower than the reference, so that they show as much to the sides.
class VirtualCameraFieldOfViewCameraAspect : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, referenceResolution)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  Engine::Vector2 referenceResolution{1600, 900};
};

// Sets the orthographic size of the camera to the scale of the object that it follows.
class VirtualCameraFollowZoomOrthographic : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, damping, minOrthographic, maxOrthographic)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  float damping = 1, minOrthographic = 0.01f, maxOrthographic = 50, previousFrameZoom = 0;
};

// Moves an object along with the camera. The object's x scale becomes the field of view, or the orthographic size.
class VirtualCameraTargetSync : public Engine::CameraExtension {
 public:
  FIELDS(Engine::CameraExtension, target)
  void PostPipelineStage(Engine::VirtualCamera& camera, Engine::CameraStage stage, Engine::CameraState& state,
                         float deltaTime) override;

 private:
  Engine::Ref<Engine::SceneObject> target;
};

// Shakes the camera for `duration` seconds.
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
