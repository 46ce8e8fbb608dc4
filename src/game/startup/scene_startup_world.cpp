/*
 * Prepares a world in a fixed chain once its environment scene has loaded: InitPre, the warm-up of
 * the UI, ChangeWorldPost, and InitPost last. Each step starts only after the one before has
 * finished.
 */
#include "game/startup/scene_startup_world.h"

#include "core/debugger.h"
#include "core/lighting_manager.h"
#include "engine/scene.h"
#include "game/chat/chatting_manager.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "ui/ui_manager.h"

namespace Game {

bool SceneStartupWorld::OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) {
  constexpr int hour = 3600;
  if (!SceneStartup::OnAfterAllStart(scene, mode)) return false;
  // Other scenes are accepted without starting the chain, so a name like "City_Env" starts it and
  // "City" doesn't.
  if (scene.Name().find("_Env") == std::string::npos) return true;
  Tavi::LightingManager::Instance().CycleTimeSec = hour;
  ChattingManager::Instance().ChangeChatting();
  // Subscribed before the chain starts, so a value that arrives while subscribing can't cancel it.
  // A later change does, and InitPost is then skipped.
  WorldManager::Instance().Changed.Observe().Subscribe([this] { initialising.Dispose(); }).AddTo(this);
  initialising = worldObject->InitPre()
                     .Then([] { return Tavi::UIManager::Instance().Warm(); })
                     .Then([] { return WorldManager::Instance().ChangeWorldPost(); })
                     .Subscribe([this] { worldObject->InitPost(); },
                                [](std::exception_ptr error) {
                                  Tavi::Debugger::LogException(error);
                                  WorldManager::Instance().ShowChangeError();
                                });
  return true;
}

}  // namespace Game
