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

// What a virtual camera computes in each frame. Its extensions may change it.
struct CameraState {
  CameraLens lens;
  Vector3 rawPosition, positionCorrection;
  Quaternion rotation;
  Vector3 referenceLookAt;
  bool hasLookAt = false;

  Vector3 CorrectedPosition() const { return rawPosition + positionCorrection; }
};

// The stages in which a camera computes its state: `Body` finds the position, `Aim` the rotation.
enum class CameraStage { Body, Aim, Noise, Finalize };

// A component beside a virtual camera that may change its state after each stage. If `deltaTime` is negative, the
// camera has only just become active, so that earlier frames must be ignored.
class CameraExtension : public Component {
 public:
  FIELDS(Component)
  virtual void PostPipelineStage(VirtualCamera& camera, CameraStage stage, CameraState& state, float deltaTime) = 0;
};

// A view that the main camera can take. It always takes that of the virtual camera that was activated last. A virtual
// camera moves with the object that it follows, and is turned towards `lookAt`.
class VirtualCamera : public Component {
 public:
  FIELDS(Component, follow, lookAt, followOffset, lookAtOffset, damping, lens)

  Ref<SceneObject> follow, lookAt;
  Vector3 followOffset, lookAtOffset;  // in the local axes of `follow` and `lookAt`
  float damping = 0;                   // how many seconds the camera takes to catch up with `follow`
  CameraLens lens;
  // How many degrees the camera shakes. Set by a noise component beside it.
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
  float swing = 0;  // degrees by which the camera shakes now
  bool wasLive = false;
};

// Circles around the object that it follows, on or between three rings that lie above each other.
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
  float xAxis = 0;                                                   // degrees around the vertical axis
  float yAxis = 0.5f;                                                // 0 at the bottom ring, 1 at the top one

 protected:
  Vector3 ComputePosition() const override;
};

// Moves the main camera to the view of the virtual camera that was activated last.
class CameraRig {
 public:
  static CameraRig& Current();
  // Called by the frame loop, after all late updates.
  void Update();
  VirtualCamera* Live() const { return live; }
  // Fires after each update, with the main camera.
  Observable<Camera*> CameraUpdated() const { return updated.AsObservable(); }

 private:
  friend class VirtualCamera;
  std::vector<VirtualCamera*> present;
  Ref<VirtualCamera> live;
  Subject<Camera*> updated;
};

}  // namespace Engine
