/*
 * Plays the flight's clip and then moves the player to their first world. OnStart chains the
 * steps: load the clip and start it, warm the UI meanwhile, wait for the end, enter the world. An
 * error in the chain goes to Fail, which logs it and shows the world-change error.
 */
#include "game/startup/intro.h"

#include "core/debugger.h"
#include "engine/assets/assets.h"
#include "game/startup/account_manager.h"
#include "game/world/world_kinds.h"
#include "game/world/world_manager.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable, Engine::Unit;

static void Fail(std::exception_ptr error) {
  Tavi::Debugger::LogException(error);
  WorldManager::Instance().ShowChangeError();
}

// The WorldManager holds the subscription, as a static method has no component to tie it to.
void Intro::Load() {
  // The city is loaded first, so that it is there when the flight begins.
  WorldKinds::LoadScenes({.scenes = {"City/City_Env", "Intro/Intro"}}, 0)
      .Subscribe([] {}, Fail)
      .AddTo(WorldManager::Instance());
}

// NextConnectionInfo must be filled by then, since value() throws on an empty optional.
static void EnterFirstWorld() {
  auto& account = AccountManager::Instance();
  WorldManager::Instance().ChangeWorldFromLoginServer(account.NextServerType, account.LastMatchingType,
                                                      account.NextConnectionInfo.value());
}

void Intro::OnStart() {
  Play()
      .Then([] { return Tavi::UIManager::Instance().Warm(); })
      .Then([this] { return m_playableDirector->WhenEnded(); })
      .Subscribe(EnterFirstWorld, Fail)
      .AddTo(this);
}

Observable<Unit> Intro::Play() {
  return Engine::Assets::Load<Engine::AnimationClip>(flight).Map([this](const auto& clip) {
    m_playableDirector->Play(clip);
    return Unit();
  });
}

}  // namespace Game
