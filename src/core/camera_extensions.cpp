/*
 * Input components turn an action's value into changes of a camera's orbit or angles, while
 * extensions edit the camera state at one stage of its pipeline. Extensions that shift the camera
 * add to `positionCorrection` in the Body stage and read the corrected position, so each builds on
 * the corrections made before it. Those that set the rotation do so in the Aim stage. Some
 * remember a value from the last frame for damping, and a negative delta time tells them to start
 * afresh.
 */
#include "core/camera_extensions.h"

#include "core/game_setting.h"
#include "engine/assets/assets.h"
#include "engine/bodies/character_mover.h"
#include "engine/clock.h"
#include "engine/layers.h"
#include "engine/random.h"
#include "engine/scene_object.h"
#include "engine/timers.h"

namespace Tavi {

using Engine::CameraStage;
using Engine::CameraState;
using Engine::DegToRad;
using Engine::RadToDeg;
using Engine::Vector3;
using Engine::VirtualCamera;

void VirtualCameraInput::OnCreate() {
  if (inputActions.empty()) return;
  Engine::Assets::Load<Engine::InputActionSet>(inputActions)
      .Subscribe([this](const auto& loaded) { input = loaded; })
      .AddTo(this);
}

void VirtualCameraInput::OnUpdate() {
  // Until the action set has loaded, the value counts as zero and `Move` isn't called.
  auto value = input ? input->Find(actionName).Stick() : Engine::Vector2();
  if (value != Engine::Vector2()) Move(value);
}

void VirtualCameraTurnInput::Move(Engine::Vector2 value) {
  if (!Camera()) return;
  Camera()->xAxis += value.x * degrees;
  // The vertical axis is a share from 0 to 1. At 0.2, an input of 0.5 with a share of 0.6 would
  // lead to -0.1 and is held at 0.
  Camera()->yAxis = Engine::Clamp01(Camera()->yAxis - value.y * share);
}

void VirtualCameraPanTilt::SetPan(float value, float min, float max) {
  // The range is kept, so later calls of `Turn` stay within it as well.
  minPan = min;
  maxPan = max;
  pan = std::clamp(value, min, max);
}

void VirtualCameraPanTilt::Turn(Engine::Vector2 degrees) {
  pan = std::clamp(pan + degrees.x, minPan, maxPan);
  SetTilt(tilt - degrees.y);
}

void VirtualCameraPanTilt::PostPipelineStage(VirtualCamera&, CameraStage stage, CameraState& state, float) {
  // Replaces whatever rotation the state had, and leaves no roll.
  if (stage == CameraStage::Aim) state.rotation = Engine::Quaternion::FromEuler(tilt, pan, 0);
}

void VirtualCameraPanTiltInput::Move(Engine::Vector2 value) {
  // What the camera sees follows the finger, so the camera turns the other way.
  if (auto* aim = Object().Get<VirtualCameraPanTilt>()) aim->Turn(value * -degrees);
}

void VirtualCameraOrbitsInput::OnZoom(float value) {
  // The index comes from the component's fields, so it is checked against the orbits that the
  // camera really has.
  if (!Camera() || orbitIndex < 0 || orbitIndex >= int(Camera()->orbits.size())) return;
  auto& orbit = Camera()->orbits[std::size_t(orbitIndex)];
  // A speed of 0 leaves its value entirely alone, even if that lies outside the limits.
  if (speedHeight != 0) orbit.height = std::clamp(orbit.height + speedHeight * value, minHeight, maxHeight);
  if (speedRadius != 0) orbit.radius = std::clamp(orbit.radius + speedRadius * value, minRadius, maxRadius);
}

void VirtualCameraShake::PostPipelineStage(VirtualCamera&, CameraStage stage, CameraState& state, float) {
  if (stage != CameraStage::Body) return;
  // `Enable` is the request and `enable` marks a running shake, so the time is set only once per
  // request. Both are cleared when it runs out, which lets the next request start a new shake.
  // Clearing `Enable` midway doesn't stop it.
  if (!enable && Enable) {
    enable = true;
    remainedTime = Duration;
  }
  if (remainedTime <= 0) {
    enable = Enable = false;
    return;
  }
  remainedTime -= Engine::Clock::Current().DeltaTime();
  float progress = Duration == 0 ? 1 : (Duration - remainedTime) / Duration;
  // Full strength until the damping share is reached, then what is left of the progress. With a
  // Duration of 0.5 and 0.1 seconds left, progress is 0.8 and strength 0.2.
  float strength = progress >= DampStartPercentage && progress <= 1 ? 1 - progress : 1;
  state.positionCorrection += Engine::Random::Current().InsideUnitCircle() * (Amplitude * strength);
}

void VirtualCameraColliderThirdPerson::PostPipelineStage(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                                         float deltaTime) {
  if (stage != CameraStage::Body || !state.hasLookAt) return;
  Vector3 way = state.CorrectedPosition() - state.referenceLookAt;
  float distance = way.Length();
  Vector3 correction = LineOfSightCorrection(camera, state);
  // After a cut there is no earlier distance to blend from, so the full correction applies at
  // once.
  if (deltaTime >= 0 && camera.PreviousStateIsValid()) {
    // The old displacement may be longer than the present way to the target; the limit keeps the
    // camera from passing through to the other side.
    float before = std::min(previousDisplacementDistance, distance), now = correction.Length();
    float time = now > before ? dampingWhenOccluded : damping;
    // Moves a share of the difference along the line to the target. From 1 to 3 with a time of 0.5
    // and a frame of 0.1, the length becomes 1 + 2 * 0.2 = 1.4.
    if (time > 0) correction = -way.Normalized() * (before + (now - before) * Engine::Clamp01(deltaTime / time));
  }
  // Stores the damped length, not the wanted one, so the next frame goes on from what was shown.
  previousDisplacementDistance = correction.Length();
  state.positionCorrection += correction;
}

// Casts a sphere from the target towards the camera and returns the shift that brings the camera
// to the first hit, or zero if the way is free.
Vector3 VirtualCameraColliderThirdPerson::LineOfSightCorrection(const VirtualCamera& camera,
                                                                const CameraState& state) const {
  Vector3 position = state.CorrectedPosition(), target = state.referenceLookAt, way = position - target;
  float distance = way.Length(), nearest = 0;
  if (distance <= 0.0001f) return {};
  // The camera must not enter the character that it looks at.
  if (auto* mover = camera.lookAt ? camera.lookAt->GetInParents<Engine::CharacterMover>() : nullptr) {
    float elevation = Engine::Angle(way, Vector3{way.x, 0, way.z});
    // On a slanted line it takes longer to get clear of the character's radius. With a radius of
    // 0.5 and a rise of 60 degrees, the distance is 0.5 / 0.5 = 1.
    nearest = mover->Radius() / std::cos(elevation * DegToRad);
  }
  if (distance <= nearest) return {};
  std::uint32_t layers = Engine::AllLayers;
  for (auto& name : ignoredLayers) layers &= ~Engine::Layers::Current().Bit(name);
  Vector3 direction = way / distance;
  auto hit = Engine::Physics::World().SphereCast({target, direction}, cameraRadius, distance,
                                                 {.layers = layers, .triggers = false});
  // A wall closer than `nearest` doesn't pull the camera into the character. Otherwise, a hit at 3
  // on a way of 5 gives a shift of 2 towards the target.
  return hit ? target + direction * std::max(hit->distance, nearest) - position : Vector3();
}

void VirtualCameraTilt::PostPipelineStage(VirtualCamera&, CameraStage stage, CameraState& state, float) {
  if (stage != CameraStage::Aim) return;
  float turned = state.rotation.Euler().y;
  // Undoes the camera's turn around the vertical, so that z is the distance ahead and y the
  // height, and the tilt can be solved in that plane alone.
  Vector3 way = Engine::Quaternion::FromEuler(0, -turned, 0) * (place - state.CorrectedPosition());
  // The angle between the middle of the view and the wanted height: 0 at a height of 0.5, half the
  // field of view at 1.
  float aboveMiddle = std::atan((2 * height - 1) * std::tan(state.lens.fieldOfView * DegToRad / 2));
  // A positive tilt looks down. With a field of view of 60, a height of 1 and a place straight
  // ahead, the camera looks down by 30 degrees, which puts the place at the top edge.
  state.rotation = Engine::Quaternion::FromEuler((aboveMiddle - std::atan2(way.y, way.z)) * RadToDeg, turned, 0);
}

void VirtualCameraConfiner::PostPipelineStage(VirtualCamera& camera, CameraStage stage, CameraState& state, float) {
  if (stage != CameraStage::Body) return;
  Vector3 position = state.CorrectedPosition(), inside = position;
  for (int axis : {0, 1, 2}) inside[axis] = std::clamp(position[axis], boundsMin[axis], boundsMax[axis]);
  if (inside == position) return;
  state.positionCorrection += inside - position;
  // Called after the correction is added, so that the override reads the confined position.
  OnConfined(camera, state);
}

void VirtualCameraConfinerWithFollower::OnConfined(VirtualCamera& camera, const CameraState& state) {
  if (!camera.follow) return;
  Vector3 follower = camera.follow->Position();
  // Only axes with a correction are copied, so the follower stays free to move along the others. A
  // correction from an earlier extension counts too.
  for (int axis : {0, 1, 2})
    if (state.positionCorrection[axis] != 0 && !(axis == 2 && freezeZ))
      follower[axis] = state.CorrectedPosition()[axis];
  camera.follow->SetPosition(follower);
}

void VirtualCameraFieldOfViewCameraAspect::PostPipelineStage(VirtualCamera&, CameraStage stage, CameraState& state,
                                                             float) {
  if (stage != CameraStage::Body) return;
  // A reference without a usable height becomes 0, which the next check treats as nothing to
  // widen.
  float reference = referenceResolution.y < 1 ? 0 : referenceResolution.x / referenceResolution.y;
  float aspect = GameSetting::Instance().RenderingAspectRatio();
  if (reference <= aspect) return;
  // Keeps the horizontal extent of the reference. From 16:9 to 4:3 with a field of view of 60,
  // 0.577 * 1.778 / 1.333 = 0.770, which gives about 75.2 degrees.
  float sideways = std::tan(state.lens.fieldOfView * DegToRad / 2) * reference;
  state.lens.fieldOfView = 2 * std::atan(sideways / aspect) * RadToDeg;
}

// Returns the part of `way` to cover in this frame. The factor is the logarithm of 0.01, so after
// `time` seconds 1% remains: a way of 10 with both times at 1 gives 9.9. The exponential makes the
// result independent of the frame rate.
static float Damp(float way, float time, float deltaTime) {
  if (time < 0.0001f || std::fabs(way) < 0.0001f) return way;
  return deltaTime < 0.0001f ? 0 : way * (1 - std::exp(-4.60517f / time * deltaTime));
}

void VirtualCameraFollowZoomOrthographic::PostPipelineStage(VirtualCamera& camera, CameraStage stage,
                                                            CameraState& state, float deltaTime) {
  // Runs before the stage check, so that a restart takes the lens's present size as the starting
  // point.
  if (deltaTime < 0) previousFrameZoom = state.lens.orthographicSize;
  if (stage != CameraStage::Body || !camera.follow) return;
  Vector3 scale = camera.follow->LocalScale();
  float zoom = scale.x;
  if (deltaTime >= 0 && damping > 0) zoom = previousFrameZoom + Damp(zoom - previousFrameZoom, damping, deltaTime);
  if (zoom < minOrthographic || zoom > maxOrthographic) camera.follow->SetLocalScale({zoom, scale.y, scale.z});
  // The limited size is also what the next frame's damping starts from.
  state.lens.orthographicSize = previousFrameZoom = std::clamp(zoom, minOrthographic, maxOrthographic);
}

void VirtualCameraTargetSync::PostPipelineStage(VirtualCamera&, CameraStage stage, CameraState& state, float) {
  if (stage != CameraStage::Body || !target) return;
  target->SetPosition(state.CorrectedPosition());
  // The scale serves as a carrier for one number in x; y and z are unused and set to 0.
  target->SetLocalScale({state.lens.orthographic ? state.lens.orthographicSize : state.lens.fieldOfView, 0, 0});
}

void VirtualCameraNoiseControl::OnStart() {
  // The camera starts still, whatever amplitude it was set up with, until `Execute` is called.
  if (auto* camera = Object().Get<VirtualCamera>()) camera->noiseAmplitude = 0;
}

void VirtualCameraNoiseControl::Execute() {
  auto* camera = Object().Get<VirtualCamera>();
  if (!camera) return;
  camera->noiseAmplitude = gain;
  // The timer is kept in `disposable` so that `OnDestroy` can cancel it, and the reference covers
  // a camera that goes away first.
  disposable = Engine::After(duration).Subscribe([shaken = Engine::Ref<VirtualCamera>(camera)] {
    if (shaken) shaken->noiseAmplitude = 0;
  });
}

}  // namespace Tavi
