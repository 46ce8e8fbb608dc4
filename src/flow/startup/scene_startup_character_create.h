#pragma once
#include "core/scene_startup.h"
#include "flow/world/world_object.h"

namespace Game {

// Nobody walks there: a newcomer has no character yet.
class WorldObjectCharacterCreate : public WorldObject {
 public:
  FIELDS(WorldObject)
};

class SceneStartupCharacterCreate : public Tavi::SceneStartup {
 public:
  FIELDS(SceneStartup, worldObject)
  void OnDestroy() override;

 protected:
  bool OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) override;

 private:
  Engine::Ref<WorldObject> worldObject;
};

}  // namespace Game
