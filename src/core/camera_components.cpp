/*
 * Small components that fit cameras to the screen, or keep objects in step with a camera or
 * another object. Those that follow movement run late in the frame or when the camera rig reports
 * an update. Those that fit the view to the screen work it out on start, and again only when
 * `Refresh` is called.
 */
#include "core/camera_components.h"

#include <utility>

#include "engine/assets/assets.h"
#include "engine/canvas/image.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene_object.h"
#include "engine/screen.h"

namespace Tavi {

using Engine::Camera;

// Takes over the camera's direction instead of pointing at its position, so objects at the edge of
// the view stay parallel to the screen.
static void FaceLike(Engine::SceneObject& object, const Camera& camera) {
  object.SetRotation(Engine::Quaternion::LookRotation(camera.Object().Forward()));
}

void BillboardForVirtualCamera::OnStart() {
  Engine::CameraRig::Current()
      .CameraUpdated()
      .Subscribe([this](Camera* camera) { FaceLike(Object(), *camera); })
      .AddTo(this);
}

void Billboard::OnLateUpdate() {
  if (myCamera) FaceLike(Object(), *myCamera);
}

void FixedHorizontalFovCamera::Refresh() {
  auto* camera = Object().Get<Camera>();
  if (!camera) return;
  // The camera stores the vertical angle, so the horizontal one is converted through its tangent.
  // With 60 degrees and an aspect of 2, tan 30° = 0.577 is halved to 0.289, which gives about 32.2
  // degrees.
  float sideways = std::tan(HorizonTalFOV * 0.017453292f * 0.5f);
  camera->fieldOfView = 2 * std::atan(sideways / camera->Aspect()) * 57.29578f;
}

void FixedOrthogonalCameraSize::Refresh() {
  auto& screen = Engine::Screen::Current();
  // The orthographic size is half the visible height. A Width of 5 on a screen of 1000 by 2000
  // gives 2000 / 200 * 0.5 = 5.
  if (auto* camera = Object().Get<Camera>())
    camera->orthographicSize = float(screen.Height()) / (float(screen.Width()) / Width) * 0.5f;
}

void ScalerWithCameraOrthographicSize::OnStart() {
  if (!myCamera) myCamera = Camera::Main();
}

void ScalerWithCameraOrthographicSize::OnLateUpdate() {
  if (!myCamera) return;
  // `std::clamp` is undefined when the upper limit is below the lower one, so a smaller `maxSize`
  // counts as `minSize`.
  float scale = scaleFactor * std::clamp(myCamera->orthographicSize, minSize, std::max(minSize, maxSize));
  Object().SetLocalScale({scale, scale, scale});
}

void CamearLayerCull::Apply() {
  auto* camera = Object().Get<Camera>();
  if (!camera) return;
  // Clearing first keeps layers that are not in the list from holding on to an earlier distance.
  camera->layerCullDistances.fill(0);
  for (auto& entry : layerDistances) camera->layerCullDistances.at(std::size_t(entry.Layer)) = entry.Distance;
  camera->layerCullSpherical = spherical;
}

void CamearLayerCull::Test(bool enable) {
  if (enable) return Apply();
  if (auto* camera = Object().Get<Camera>()) {
    camera->layerCullDistances.fill(0);
    camera->layerCullSpherical = false;
  }
}

void TransformSync::OnLateUpdate() {
  if (!target) return;
  if (worldSpace) return Object().SetPose(target->Position(), target->Rotation());
  Object().SetLocalPosition(target->LocalPosition());
  Object().SetLocalRotation(target->LocalRotation());
}

void SpriteRendererProvider::Set(int index) {
  auto* renderer = Object().Get<Engine::SpriteRenderer>();
  // Remembers the index even if no sprite belongs to it, so repeated calls neither reload nor
  // toggle the renderer. Without a renderer nothing is remembered, and a later call can still
  // succeed.
  if (!renderer || std::exchange(shown, index) == index) return;
  // Ends the previous load, so that a slow older sprite can't replace the newer one.
  loading.Dispose();
  bool exists = index >= 0 && index < int(sprites.size()) && !sprites[std::size_t(index)].empty();
  renderer->SetEnabled(exists);
  if (!exists) return;
  loading = Engine::Assets::Load<Engine::Sprite>(sprites[std::size_t(index)])
                .Subscribe([target = Engine::Ref<Engine::SpriteRenderer>(renderer)](const auto& sprite) {
                  if (target) target->SetSprite(sprite);
                });
}

}  // namespace Tavi
