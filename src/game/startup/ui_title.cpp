/*
 * Runs the title screen up to the sign-in. The start button stays hidden until ShowStart; a click
 * on it then leads through the terms to the launcher's LoginOpenID.
 */
#include "game/startup/ui_title.h"

#include "core/runtime_setting.h"
#include "engine/application.h"
#include "engine/canvas/text.h"
#include "engine/scene.h"
#include "engine/text_format.h"
#include "game/startup/account_manager.h"
#include "game/startup/scene_startup_launcher.h"

namespace Game {

static const char* NameOf(Tavi::ServiceMode mode) {
  // Indexed by the number of the mode, so the order must match the enum: 1 gives "Develop".
  static constexpr const char* names[] = {"None", "Develop", "QA", "Live"};
  return names[int(mode)];
}

void UITitle::OnCreate() {
  SetActiveImageLoading(false);
  buttonStart->Object().SetActive(false);
}

void UITitle::OnStart() {
  UI::OnStart();
  buttonStart->Clicked().Subscribe([this] { Begin(); }).AddTo(this);
  auto& setting = Tavi::RuntimeSetting::Instance();
  textBuild->Object().SetActive(Engine::Application::Current().IsDevelopmentBuild());
  textBuild->SetText(Engine::Format("{0} : {1}", NameOf(setting.Mode()), setting.GetAppBuildNumber()));
}

void UITitle::ShowStart() {
  SetActiveImageLoading(false);
  buttonStart->Object().SetActive(true);
}

void UITitle::Begin() {
  AccountManager::Instance()
      .ShowTerms()
      .First()
      .Subscribe([this] {
        // Hidden before the launcher goes on, so the player can't press start again during the
        // sign-in.
        buttonStart->Object().SetActive(false);
        if (auto* launcher = Engine::Scenes::Current().FindFirst<SceneStartupLauncher>()) launcher->LoginOpenID();
      })
      .AddTo(this);
}

}  // namespace Game
