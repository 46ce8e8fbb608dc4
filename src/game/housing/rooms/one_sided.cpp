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

// A new piece may appear on a wall behind which the camera is. The player must find it to move it, and see what is in
// its way.
bool OneSided::IsSeenFrom(const Engine::Vector3& eye) const {
  constexpr float depth = 0.7f;  // players who lean on the wall beside a door are less far behind its front
  if (IsInFront(eye)) return true;
  auto* player = isFreestanding ? Player() : nullptr;
  if (player) return Object().ToLocal(player->Object().Position()).z < -depth;
  auto* piece = Object().GetInParents<FurnitureObject>();
  auto& drag = FurnitureEditingManager::Instance().DragObject();
  return piece && (piece == drag.Held() || drag.IsBlockedBy(*piece));
}

}  // namespace Game
