#pragma once
#include "core/scene_startup.h"

namespace Game {

class WorldObject;

// Initialises a world once all its scenes are loaded.
class SceneStartupWorld : public Tavi::SceneStartup {
 public:
  FIELDS(SceneStartup, worldObject)

 protected:
  bool OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) override;

 private:
  Engine::Ref<WorldObject> worldObject;
};

}  // namespace Game
