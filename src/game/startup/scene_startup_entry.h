#pragma once
#include "core/scene_startup.h"

namespace Game {

// The very first scene, and the first after a restart.
class SceneStartupEntry : public Tavi::SceneStartupEntryBase {
 public:
  FIELDS(SceneStartupEntryBase)
  void OnStart() override;

 protected:
  bool OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) override;
};

}  // namespace Game
