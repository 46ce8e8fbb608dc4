#pragma once
#include <vector>

#include "engine/component.h"
#include "engine/subject.h"

namespace Engine {

class Camera;
class VirtualCamera;

struct CameraLens : Record {
  FIELDS(Record, fieldOfView, orthographicSize, orthographic, nearClip, farClip)
  float fieldOfView = 60, orthographicSize = 5;
  bool orthographic = false;
  float nearClip = 0.1f, farClip = 1000;
};

// What a virtual camera works out each frame, and its extensions change.
struct CameraState {
  CameraLens lens;
  Vector3 rawPosition, positionCorrection;
  Quaternion rotation;
  Vector3 referenceLookAt;
  bool hasLookAt = false;

  Vector3 CorrectedPosition() const { return rawPosition + positionCorrection; }
};

// The position is settled in the body stage, the rotation in the aim stage.
enum class CameraStage { Body, Aim, Noise, Finalize };

// A component beside a virtual camera that has its say after each stage. A negative time means: ignore what was before.
class CameraExtension : public Component {
 public:
  FIELDS(Component)
  virtual void PostPipelineStage(VirtualCamera& camera, CameraStage stage, CameraState& state, float deltaTime) = 0;
};

// A view that the main camera takes while this is the active one: behind what it follows, towards what it looks at.
class VirtualCamera : public Component {
 public:
  FIELDS(Component, follow, lookAt, followOffset, lookAtOffset, damping, lens)

  Ref<SceneObject> follow, lookAt;
  Vector3 followOffset, lookAtOffset;  // these turn with them
  float damping = 0;  // seconds in which it closes up
  CameraLens lens;
  // Shaken by the noise component beside it.
  float noiseAmplitude = 0;

  const CameraState& State() const { return state; }
  bool PreviousStateIsValid() const { return wasLive; }
  void Compute(float deltaTime);

 protected:
  virtual Vector3 ComputePosition() const;
  void OnPresence(bool present) override;

 private:
  friend class CameraRig;
  void Extend(CameraStage stage, float deltaTime);
  void CloseUp(float deltaTime);
  void Shake(float deltaTime);

  CameraState state;
  Vector3 target, lag;
  float swing = 0;  // degrees
  bool wasLive = false;
};

// Goes around what it follows on three rings, one above the other.
class OrbitCamera : public VirtualCamera {
 public:
  FIELDS(VirtualCamera, orbits, xAxis, yAxis)

  struct Orbit : Record {
    FIELDS(Record, height, radius)
    float height = 0, radius = 0;
    Orbit() = default;
    Orbit(float height, float radius) : height(height), radius(radius) {}
  };
  std::vector<Orbit> orbits{{5, 3.5f}, {2.5f, 3.5f}, {0.4f, 3.5f}};  // top, middle, bottom
  float xAxis = 0;                                                   // degrees about up
  float yAxis = 0.5f;                                                // 0 at the bottom ring, 1 at the top one

 protected:
  Vector3 ComputePosition() const override;
};

// Has the one active virtual camera drive the main camera.
class CameraRig {
 public:
  static CameraRig& Current();
  // The frame's stage of cameras.
  void Update();
  VirtualCamera* Live() const { return live; }
  // After each update, with the camera that was moved.
  Observable<Camera*> CameraUpdated() const { return updated.AsObservable(); }

 private:
  friend class VirtualCamera;
  std::vector<VirtualCamera*> present;
  Ref<VirtualCamera> live;
  Subject<Camera*> updated;
};

}  // namespace Engine
