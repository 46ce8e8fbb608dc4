#pragma once
#include "core/scene_startup.h"

namespace Game {

class WorldObject;

// Brings a world to life, once all its scenes are there.
class SceneStartupWorld : public Tavi::SceneStartup {
 public:
  FIELDS(SceneStartup, worldObject)

 protected:
  bool OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) override;

 private:
  Engine::Ref<WorldObject> worldObject;
};

}  // namespace Game
