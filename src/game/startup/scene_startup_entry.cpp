/*
 * Runs the game's first scene: it switches the log off in live mode and, once the base class
 * reports that all has started, begins loading with the game's own localization strategy.
 */
#include "game/startup/scene_startup_entry.h"

#include "core/runtime_setting.h"
#include "engine/log.h"
#include "game/data/design/localization_strategy.h"

namespace Game {

void SceneStartupEntry::OnStart() {
  SceneStartupEntryBase::OnStart();
  if (Tavi::RuntimeSetting::Instance().Mode() == Tavi::ServiceMode::Live) Engine::Log::SetEnabled(false);
}

bool SceneStartupEntry::OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) {
  if (!SceneStartupEntryBase::OnAfterAllStart(scene, mode)) return false;
  Load(std::make_shared<LocalizationStrategy>());
  return true;
}

}  // namespace Game
