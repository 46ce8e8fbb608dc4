#pragma once
#include <vector>

#include "core/singletons.h"
#include "engine/rig/virtual_camera.h"

namespace Tavi {

enum class VirtualCameraType {
  None = 0,
  Default = 1,
  Empty = 2,
  UIInventoryCharacterZoom = 3,
  Drawing = 4,
  FocusLand = 5,
  BasketBallDunk = 10,
  BasketBallDunkBlocked = 11,
  BasketBallGoal = 12,
  BasketBallGameOver = 13,
  BasketBallGameOverBuzzerBeater = 14,
  BasketBallEntry = 15
};

struct VirtualCameraInfo : Engine::Record {
  FIELDS(Engine::Record, Type, Camera, Root)

  VirtualCameraType Type = VirtualCameraType::Default;
  Engine::Ref<Engine::VirtualCamera> Camera;
  Engine::Ref<Engine::SceneObject> Root;  // activated instead of the camera's own object
};

// Keeps one of the scene's virtual cameras active, and remembers to which ones `Back` returns.
class VirtualCameraManager : public SceneSingleton<VirtualCameraManager> {
 public:
  FIELDS(SceneSingleton<VirtualCameraManager>, virtualCameraInfo)

  // All three return the camera that is active now. If the scene has none of this type, they return null, and the
  // active camera stays.
  Engine::VirtualCamera* Navigate(VirtualCameraType type);
  Engine::VirtualCamera* Push(VirtualCameraType type);
  Engine::VirtualCamera* Active(VirtualCameraType type);
  void Back();

  const VirtualCameraInfo* GetVirtualCameraInfo(VirtualCameraType type) const;
  const VirtualCameraInfo* Current() const { return current; }

  void OnCreate() override { Navigate(VirtualCameraType::Default); }

 private:
  std::vector<VirtualCameraInfo> virtualCameraInfo;
  std::vector<const VirtualCameraInfo*> stack;
  const VirtualCameraInfo* current = nullptr;
};

struct VirtualCameraManagerExtension {
  // Looks at a land from its street: from the pavement at height 0, from high above it at 1.
  static void FocusLand(Engine::SceneObject& land, float height = 0);
};

}  // namespace Tavi
