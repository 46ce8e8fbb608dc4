/*
 * Computes the view of a virtual camera and copies it to the main camera. Virtual cameras join the
 * rig's list as they become present, and `CameraRig::Update` takes the last, so the one before
 * takes over when it leaves. `Compute` makes the state anew each time and lets extensions change
 * it after each stage. Only the lag behind the target, the shaking and `wasLive` carry over
 * between calls.
 */
#include "engine/rig/virtual_camera.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/camera.h"
#include "engine/class_wide.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/scene_object.h"

namespace Engine {

CameraRig& CameraRig::Current() { return ClassWide<CameraRig>(); }

void CameraRig::Update() {
  auto* camera = Camera::Main();
  if (!camera) return;
  VirtualCamera* next = present.empty() ? nullptr : present.back();
  if (next) {
    // -1 marks a camera that wasn't live at the last update, so that no lag from its earlier turn
    // is carried on.
    next->Compute(next == live.Get() ? Clock::Current().DeltaTime() : -1);
    auto& state = next->State();
    camera->Object().SetPose(state.CorrectedPosition(), state.rotation);
    camera->fieldOfView = state.lens.fieldOfView;
    camera->orthographic = state.lens.orthographic;
    camera->orthographicSize = state.lens.orthographicSize;
    camera->nearClip = state.lens.nearClip;
    camera->farClip = state.lens.farClip;
  }
  // Set after the comparison above, which needs the camera of the update before.
  live = next;
  updated.Tell(camera);
}

void VirtualCamera::OnPresence(bool isPresent) {
  auto& all = CameraRig::Current().present;
  wasLive = false;
  if (isPresent)
    all.push_back(this);
  else
    std::erase(all, this);
}

Vector3 VirtualCamera::ComputePosition() const {
  return follow ? follow->Position() + follow->Rotation() * followOffset : Object().Position();
}

void VirtualCamera::Extend(CameraStage stage, float deltaTime) {
  for (auto* extension : Object().GetAll<CameraExtension>())
    if (extension->IsPresent()) try {
        // Caught for each extension, so that one that fails doesn't keep the others or the later
        // stages from running.
        extension->PostPipelineStage(*this, stage, state, deltaTime);
      } catch (const std::exception& error) {
        Log::Exception(error);
      }
}

// Follows small jumps smoothly, such as onto a chair. If the target leaps to another place, the camera is there at
// once.
void VirtualCamera::CloseUp(float deltaTime) {
  // exp(-4.60517) is about 0.01, so after `damping` seconds a hundredth of the lag is left.
  constexpr float leap = 2, nearlyAll = 4.60517f;
  auto before = std::exchange(target, follow ? follow->Position() : Vector3());
  bool trails = wasLive && deltaTime >= 0 && damping > 0 && (target - before).Length() < leap;
  // Adding `before - target` first holds the camera where it was, and the factor then closes the
  // gap. If the target moves by 1 with a damping of 1 and a frame of 0.5 seconds, the camera is
  // still 0.1 behind.
  lag = trails ? (lag + before - target) * std::exp(-nearlyAll / damping * deltaTime) : Vector3();
}

// Shaking starts at once, and then settles down. Each axis has a pace of its own, so that nobody sees a pattern.
void VirtualCamera::Shake(float deltaTime) {
  constexpr float settling = 10;  // degrees per second
  // A swing of 3 degrees is down to 2 after 0.1 seconds, unless the amplitude holds it higher. A
  // `deltaTime` of -1 would add 10 degrees if it weren't raised to 0.
  swing = std::max(noiseAmplitude, swing - settling * std::max(deltaTime, 0.f));
  float time = float(Clock::Current().Time());
  Vector3 sway{std::sin(time * 41), std::sin(time * 31 + 1), std::sin(time * 23 + 2)};
  state.rotation = state.rotation * Quaternion::FromEuler(sway * swing);
}

void VirtualCamera::Compute(float deltaTime) {
  CloseUp(deltaTime);
  state = CameraState();
  state.lens = lens;
  state.rawPosition = ComputePosition() + lag;
  state.hasLookAt = lookAt;
  if (lookAt) state.referenceLookAt = lookAt->Position() + lookAt->Rotation() * lookAtOffset;
  // The point looked at trails along with the camera, so that catching up doesn't turn the view.
  if (lookAt == follow) state.referenceLookAt += lag;
  Extend(CameraStage::Body, deltaTime);
  Vector3 way = state.referenceLookAt - state.CorrectedPosition();
  // Points that nearly coincide give no direction to look in, so the object's own rotation stays.
  state.rotation = lookAt && way.Length() > 1e-4f ? Quaternion::LookRotation(way) : Object().Rotation();
  Extend(CameraStage::Aim, deltaTime);
  auto steady = state.rotation;
  Shake(deltaTime);
  Extend(CameraStage::Noise, deltaTime);
  Extend(CameraStage::Finalize, deltaTime);
  // The object keeps the steady rotation, since the next frame may start from it.
  if (follow) Object().SetPose(state.CorrectedPosition(), steady);
  wasLive = true;
}

Vector3 OrbitCamera::ComputePosition() const {
  if (!follow || orbits.size() != 3) return VirtualCamera::ComputePosition();
  // Each half of `yAxis` spans two rings. At 0.75 the share is 0.5 between middle and top, which
  // with the default heights of 2.5 and 5 gives 3.75.
  bool upper = yAxis >= 0.5f;
  auto &a = upper ? orbits[1] : orbits[2], &b = upper ? orbits[0] : orbits[1];
  float share = Clamp01(upper ? yAxis * 2 - 1 : yAxis * 2);
  float height = Engine::Lerp(a.height, b.height, share), radius = Engine::Lerp(a.radius, b.radius, share);
  // Ignores the target's rotation and `followOffset`, so the camera doesn't swing round when the
  // target turns.
  return follow->Position() + Quaternion::FromEuler(0, xAxis, 0) * Vector3{0, height, -radius};
}

}  // namespace Engine
