/*
 * Switches between the scene's virtual cameras and keeps a history for going back. `Navigate`
 * drops the history and `Push` saves the current entry, then both activate through `Active`.
 * `current` and the history point into `virtualCameraInfo`, so that list must not be resized while
 * they are in use.
 */
#include "core/virtual_camera_manager.h"

#include "core/game_setting.h"
#include "engine/scene_object.h"

namespace Tavi {

static void Switch(const VirtualCameraInfo& info, bool on) {
  if (info.Root)
    info.Root->SetActive(on);
  else if (info.Camera)
    info.Camera->Object().SetActive(on);
}

const VirtualCameraInfo* VirtualCameraManager::GetVirtualCameraInfo(VirtualCameraType type) const {
  for (auto& info : virtualCameraInfo)
    if (info.Type == type) return &info;
  return nullptr;
}

Engine::VirtualCamera* VirtualCameraManager::Navigate(VirtualCameraType type) {
  stack.clear();
  return Active(type);
}

Engine::VirtualCamera* VirtualCameraManager::Push(VirtualCameraType type) {
  stack.push_back(current);
  return Active(type);
}

void VirtualCameraManager::Back() {
  if (stack.empty()) return;
  auto* before = stack.back();
  stack.pop_back();
  // The entry is null if `Push` was called before any camera was active.
  if (before) Active(before->Type);
}

Engine::VirtualCamera* VirtualCameraManager::Active(VirtualCameraType type) {
  auto* next = GetVirtualCameraInfo(type);
  if (!next) return nullptr;
  // Everything goes off before the new one goes on, because entries may share a `Root`.
  for (auto& info : virtualCameraInfo) Switch(info, false);
  current = next;
  Switch(*next, true);
  GameSetting::Instance().RefreshForCameraSpaceUI(type == VirtualCameraType::Empty);
  return next->Camera;
}

void VirtualCameraManagerExtension::FocusLand(Engine::SceneObject& land, float height) {
  auto* orbit = dynamic_cast<Engine::OrbitCamera*>(VirtualCameraManager::Instance().Push(VirtualCameraType::FocusLand));
  if (!orbit) return;
  orbit->lookAt = orbit->follow = land;
  orbit->xAxis = land.Rotation().Euler().y + 180;
  orbit->yAxis = height;
}

}  // namespace Tavi
