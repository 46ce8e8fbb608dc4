#pragma once
#include <string>
#include <vector>

#include "game/world/world_object.h"

namespace Engine {
class OrbitCamera;
}  // namespace Engine

namespace Game {

// A world in which the player walks about, with the stick and a camera behind them.
class WalkedWorld : public WorldObject {
 public:
  FIELDS(WorldObject, vcam, inputActions, cameraRotations)

  // A named view: from which side and how high the camera looks at the player.
  void SetCameraRotation(const std::string& key);
  void ResetToDefaultCameraRotation() { SetCameraRotation("spawn"); }
  void OnLateUpdate() override;

 protected:
  // The last step of `InitPre`: everything that the player sees stands already.
  Engine::Observable<Engine::Unit> AddPlayer(int previewType);
  // Things on the layer "Preview", such as clothes that are tried on, are drawn only while the world says so.
  static void ShowPreviews(bool shown);

 private:
  struct CameraRotationInfo : Engine::Record {
    FIELDS(Engine::Record, key, xAxis, yAxis)
    std::string key;
    float xAxis = 0, yAxis = 0.5f;
  };

  Engine::Ref<Engine::OrbitCamera> vcam;
  std::string inputActions = "Assets/Local/Input/Walk.json";
  std::vector<CameraRotationInfo> cameraRotations;
  bool isBodyHidden = false;
};

}  // namespace Game
