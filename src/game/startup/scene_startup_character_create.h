#pragma once
#include <string>

#include "core/scene_startup.h"
#include "engine/one_at_a_time.h"
#include "game/world/world_object.h"

namespace Game {

// The world in which new players make their character. Nobody walks there yet.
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
  // Asks for the code of the friend who has invited the player. They may skip it.
  void AskForCode();
  void AskToSkip();
  void SendCode(const std::string& code);

  Engine::Ref<WorldObject> worldObject;
  Engine::OneAtATime sending;
};

}  // namespace Game
