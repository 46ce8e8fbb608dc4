#include "game/housing/rooms/one_sided.h"

#include "engine/camera.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene_object.h"
#include "engine/world/mesh_renderer.h"
#include "game/character/character_object_default.h"
#include "game/housing/furniture/furniture_drag_object.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"

namespace Game {

void OneSided::OnCreate() {
  Engine::CameraRig::Current()
      .CameraUpdated()
      .Subscribe([this](Engine::Camera* camera) {
        bool isSeen = IsSeenFrom(camera->Object().Position());
        for (auto* renderer : Object().GetAllInTree<Engine::MeshRenderer>()) renderer->SetEnabled(isSeen);
      })
      .AddTo(this);
}

bool OneSided::IsInFront(const Engine::Vector3& point) const { return Object().ToLocal(point).z > 0; }

// A new piece may appear on a wall behind which the camera is. The player must find it to move it.
bool OneSided::IsSeenFrom(const Engine::Vector3& eye) const {
  if (IsInFront(eye)) return true;
  auto* player = isFreestanding ? Player() : nullptr;
  if (player) return !IsInFront(player->Object().Position());
  auto* piece = Object().GetInParents<FurnitureObject>();
  return piece && piece == FurnitureEditingManager::Instance().DragObject().Held();
}

}  // namespace Game
