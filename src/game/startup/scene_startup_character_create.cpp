/*
 * Prepares the character creation world and asks new players for a referral code. After the "_Env"
 * scene has started, it loads the appearance data, warms the UI and asks the server whether the
 * code is already dealt with; if not, the popup opens. A code goes to SendCode, an empty one first
 * to AskToSkip, where a yes sends the empty code. The world change goes on without waiting for the
 * player's answer.
 */
#include "game/startup/scene_startup_character_create.h"

#include "core/debugger.h"
#include "engine/scene.h"
#include "game/data/model/cbt_event_model.h"
#include "game/data/model/model_manager.h"
#include "game/festival/cbt_event_panels.h"
#include "game/festival/cbt_event_requests.h"
#include "game/world/world_manager.h"
#include "rules/design/appearance_design.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

bool SceneStartupCharacterCreate::OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) {
  if (!SceneStartup::OnAfterAllStart(scene, mode)) return false;
  // This world has two scenes. Only the one with "_Env" in its name goes past this line, so the
  // setup isn't done twice.
  if (scene.Name().find("_Env") == std::string::npos) return true;
  WorldManager::Instance().Set(*worldObject);
  initialising = DesignManager::LoadCharacterAppearanceCreate()
                     .Then([] { return Tavi::UIManager::Instance().Warm(); })
                     .Then(PacketHandlerWorld::CBTEvent::BetaReferralCodeCheckClient)
                     .Tap([this](bool isDone) {
                       if (!isDone) AskForCode();
                     })
                     .Then([](bool) { return WorldManager::Instance().ChangeWorldPost(); })
                     .Subscribe([] {},
                                [](std::exception_ptr error) {
                                  Tavi::Debugger::LogException(error);
                                  WorldManager::Instance().ShowChangeError();
                                });
  return true;
}

void SceneStartupCharacterCreate::AskForCode() {
  // The back key may have opened a question behind the loading screen. Until that closes, no other can be asked.
  Tavi::UIManager::Instance().BackAll();
  auto& popup = Tavi::UIManager::Instance().Push(Tavi::UIUserType::PopupCodeEvent);
  popup.Get<UIPopupCodeEvent>()
      ->Set()
      .Subscribe([this](const std::string& code) { code.empty() ? AskToSkip() : SendCode(code); })
      .AddTo(this);
}

void SceneStartupCharacterCreate::AskToSkip() {
  Tavi::UIManager::Instance()
      .ShowPopupYesOrNo("", GetString("ui_cbt_event_nonappearance_popup_message"))
      .Subscribe([this](bool yes) {
        if (yes) SendCode("");
      })
      .AddTo(this);
}

void SceneStartupCharacterCreate::SendCode(const std::string& code) {
  using enum PacketHandlerWorld::CBTEvent::BetaReferralCodeErrorCode;
  auto notice = [](const char* key) { return Tavi::UIManager::Instance().ShowPopupNotice("", GetString(key)); };
  auto finish = [] { Tavi::UIManager::Instance().BackAll(); };
  // Captures by copy, because `code` is a reference and the reply comes after this method has
  // returned.
  auto answer = [=, this](auto result) {
    if (result == CodeNotExist) notice("ui_cbt_event_unregistered_popup_message").Subscribe().AddTo(this);
    if (result == Duplicated) notice("ui_cbt_event_reduplication_popup_message").Subscribe().AddTo(this);
    // A refused code ends here after its notice, without closing the screens or storing the code.
    if (result != Success) return;
    ModelManager::Instance().CBTEvent.referralCode = code;
    // A skipped code closes everything at once. With a real code, that waits for the success
    // notice.
    if (code.empty()) return finish();
    notice("ui_cbt_event_success_popup_message").Subscribe(finish).AddTo(this);
  };
  // Newcomers without a code get on even if the server doesn't answer.
  auto giveUp = [=](std::exception_ptr) {
    if (code.empty()) finish();
  };
  sending.Start(PacketHandlerWorld::CBTEvent::BetaReferralCodeClient(code), answer, giveUp);
}

void SceneStartupCharacterCreate::OnDestroy() {
  SceneStartup::OnDestroy();
  // The appearance data was loaded for this scene and is released with it.
  DesignManager::ClearCharacterAppearanceCreate();
}

}  // namespace Game
