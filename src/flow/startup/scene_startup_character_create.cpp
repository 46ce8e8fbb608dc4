/*
 * Brings the character creation world to life once its scenes have started. The world is made
 * current, then appearance data, screens and the referral check follow one after the other, and
 * ChangeWorldPost tells the server last, when all of them have succeeded.
 */
#include "flow/startup/scene_startup_character_create.h"

#include "core/debugger.h"
#include "engine/scene.h"
#include "flow/city/cbt_event_requests.h"
#include "flow/world/world_manager.h"
#include "rules/design/appearance_design.h"
#include "ui/ui_manager.h"

namespace Game {

bool SceneStartupCharacterCreate::OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) {
  if (!SceneStartup::OnAfterAllStart(scene, mode)) return false;
  // The start of the main scene ends here; only the one with "_Env" in its name, such as
  // CharacterCreate_Env, goes on, so the chain doesn't run for both.
  if (scene.Name().find("_Env") == std::string::npos) return true;
  WorldManager::Instance().Set(*worldObject);
  DesignManager::LoadCharacterAppearanceCreate()
      .Then([] { return Tavi::UIManager::Instance().Warm(); })
      .Then(PacketHandlerWorld::CBTEvent::BetaReferralCodeCheckClient)
      .Then([] { return WorldManager::Instance().ChangeWorldPost(); })
      .Subscribe([] {},
                 [](std::exception_ptr error) {
                   Tavi::Debugger::LogException(error);
                   WorldManager::Instance().ShowChangeError();
                 })
      .AddTo(this);
  return true;
}

void SceneStartupCharacterCreate::OnDestroy() {
  SceneStartup::OnDestroy();
  // Drops the appearance data that the start loaded.
  DesignManager::ClearCharacterAppearanceCreate();
}

}  // namespace Game
