#pragma once
#include <string>
#include <vector>

#include "data/model/ranking_models.h"
#include "engine/reactive_property.h"
#include "flow/world/world_object.h"

namespace Engine {
class InputActionSet;
class OrbitCamera;
}  // namespace Engine

namespace Game {

class LandObject;

// The city, from which all ways lead.
class WorldObjectCity : public WorldObject {
 public:
  FIELDS(WorldObject, vcam, inputActions, cameraRotations)

  Engine::Observable<Engine::Unit> InitPre() override;
  void InitPost() override;

  // A named view: from which side and how high the camera looks at the player.
  void SetCameraRotation(const std::string& key);
  void MoveToPlayerStartPoint();

  // The plot with that number; none when the city hasn't got it.
  LandObject* GetLandObject(int id) const;
  // The one that a screen is about.
  Engine::ReactiveProperty<Engine::Ref<LandObject>> focusedLandObject;

  ContentsRankingInfoStorageModel RankingInfoStorage;

 private:
  struct CameraRotationInfo : Engine::Record {
    FIELDS(Engine::Record, key, xAxis, yAxis)
    std::string key;
    float xAxis = 0, yAxis = 0.5f;
  };
  Engine::Observable<Engine::Unit> InitLandObjects();
  void AddPlayer(std::shared_ptr<const Engine::InputActionSet> actions);

  Engine::Ref<Engine::OrbitCamera> vcam;
  std::string inputActions = "Assets/Local/Input/Walk.json";
  std::vector<CameraRotationInfo> cameraRotations;
};

}  // namespace Game
