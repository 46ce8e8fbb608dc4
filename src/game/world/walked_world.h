#pragma once
#include <string>
#include <vector>

#include "game/world/world_object.h"

namespace Engine {
class OrbitCamera;
}  // namespace Engine

namespace Game {

// A world in which the player walks about with the stick, followed by a camera.
class WalkedWorld : public WorldObject {
 public:
  FIELDS(WorldObject, vcam, inputActions, cameraRotations)

  // Turns the camera to a named view, which says from which side and how high it looks at the player.
  void SetCameraRotation(const std::string& key);
  void ResetToDefaultCameraRotation() { SetCameraRotation("spawn"); }

 protected:
  // The last step of `InitPre`, when everything that the player will see is there.
  Engine::Observable<Engine::Unit> AddPlayer(int previewType);
  // Shows or hides everything on the layer "Preview", such as clothes that are being tried on.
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
};

}  // namespace Game
