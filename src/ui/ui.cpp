#include "ui/ui.h"

#include "core/game_setting.h"
#include "engine/assets/assets.h"
#include "engine/canvas/canvas.h"
#include "engine/input/input_action.h"
#include "engine/scene_object.h"
#include "ui/ui_manager.h"

namespace Tavi {

// If the display is wider than the layout was designed for, the layout keeps its height and gains width. If it is
// narrower, the layout keeps its width and gains height.
static void MatchScreen(Engine::CanvasScaler& scaler) {
  auto reference = scaler.referenceResolution;
  float designed = reference.y == 0 ? 0 : reference.x / reference.y;
  scaler.matchWidthOrHeight = GameSetting::Instance().RenderingAspectRatio() >= designed ? 1 : 0;
}

void UI::OnStart() {
  auto* scaler = Object().Get<Engine::CanvasScaler>();
  if (!scaler) return;
  MatchScreen(*scaler);
  GameSetting::Instance().ChangedResolution().Subscribe([scaler] { MatchScreen(*scaler); }).AddTo(this);
}

void UI::DisableAndroidBackButton() {
  OnUITopAsObservable(Object())
      .Subscribe([](bool onTop) { UIManager::Instance().EnableAndroidBackButton = !onTop; })
      .AddTo(this);
}

void UI::SetCustomBackButtonHandler(std::function<void()> action) {
  OnUITopAsObservable(Object())
      .Subscribe([this, action](bool onTop) {
        if (onTop)
          UIManager::Instance().AddBackButtonHandler(this, action);
        else
          UIManager::Instance().RemoveBackButtonHandler(this);
      })
      .AddTo(this);
}

void UI::UseInputAction(Engine::Component& part, const std::string& inputAction, bool showOnly) {
  using Actions = std::shared_ptr<const Engine::InputActionSet>;
  // Screens share action sets, so a set is only disabled by a screen that has enabled it.
  auto enable = [wasOnTop = std::make_shared<bool>(false)](const Actions& actions, bool onTop) {
    if (onTop != *wasOnTop) actions->SetEnabled(onTop);
    return *wasOnTop = onTop;
  };
  Engine::CombineLatest(enable, Engine::Assets::Load<Engine::InputActionSet>(inputAction),
                        OnUITopAsObservable(part.Object(), showOnly))
      .Subscribe()
      .AddTo(&part);
}

}  // namespace Tavi
