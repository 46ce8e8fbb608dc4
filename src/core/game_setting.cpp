/*
 * Remembers the player's graphics choices and writes them to the render settings, the screen and
 * the lights. The rendered size is derived from the display and an optional reference size, and a
 * check in each frame derives it again once the screen differs from the stored values.
 */
#include "core/game_setting.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/render_settings.h"
#include "engine/timers.h"

namespace Tavi {

using Engine::Light;
using Engine::RenderSettings;
using Engine::Screen;

void GameSetting::OnCreate() {
  PersistentSingleton::OnCreate();
  // Shadows are set on the lights that exist at the time of the call, so a newly loaded scene
  // needs another pass.
  Engine::Scenes::Current()
      .Loaded()
      .Subscribe([this] {
        SetBloom(bloom);
        SetSoftShadow(softShadow);
      })
      .AddTo(this);
  Engine::Application::Current()
      .PauseChanged()
      .Subscribe([this](bool paused) {
        if (!paused) OnResume();
      })
      .AddTo(this);
}

void GameSetting::SetFrameRate(FrameRateType type) {
  static constexpr int rates[] = {20, 30, 60, 200};
  frameRate = type;
  // A value outside the table is remembered but not applied.
  if (int(type) < 0 || int(type) > 3) return;
  Screen::Current().SetTargetFrameRate(rates[int(type)]);
  RenderSettings::Current().verticalSync = false;
}

void GameSetting::SetAntiAliasing(bool enabled, bool temporaryDisabled) {
  antiAliasing = enabled;
  RenderSettings::Current().samples = enabled && !temporaryDisabled ? 2 : 1;
}

void GameSetting::SetBloom(bool enabled, bool temporaryDisabled) {
  bloom = enabled;
  RenderSettings::Current().bloom = enabled && !temporaryDisabled;
  RenderSettings::Current().postProcessing = bloom || forcePostProcessing;
}

void GameSetting::SetRenderPostProcessing(bool enabled) { RenderSettings::Current().postProcessing = enabled; }

void GameSetting::SetSoftShadow(bool enabled) {
  softShadow = enabled;
  for (auto* light : Engine::Scenes::Current().FindAll<Light>())
    light->shadows = enabled ? Engine::ShadowKind::Soft : Engine::ShadowKind::Hard;
}

void GameSetting::SetReferenceResolution(std::optional<Resolution> size) {
  referenceSetting = size;
  RefreshResolution();
}

void GameSetting::RefreshResolution() {
  constexpr Resolution unknown{1600, 900};
  auto& screen = Screen::Current();
  display = {screen.DisplayWidth(), screen.DisplayHeight()};
  orientation = screen.Orientation();
  reference = referenceSetting.value_or(display);
  // The reference is checked first, as it may be a copy of an unknown display size. A zero left in
  // either would spoil the aspect ratio that is used as a divisor below.
  if (reference.x == 0 || reference.y == 0) reference = unknown;
  if (display.x == 0 || display.y == 0) display = unknown;

  // The rendered image has the display's aspect ratio, and at most the resolution of the reference and of the display.
  float aspect = display.AspectRatio();
  // With a display of 2000x1000 and a reference of 1600x900, the ratios are 2 and 1.78. The height
  // is then the limit: 900, and the width follows as 1800.
  if (reference.AspectRatio() <= aspect) {
    rendering.y = std::min(reference.y, display.y);
    rendering.x = int(aspect * float(rendering.y));
  } else {
    rendering.x = std::min(reference.x, display.x);
    rendering.y = int(float(rendering.x) / aspect);
  }
  screen.SetResolution(rendering.x, rendering.y);
  changedResolution.OnNext({});
}

void GameSetting::OnLateUpdate() {
  auto& screen = Screen::Current();
  Resolution shown{screen.DisplayWidth(), screen.DisplayHeight()}, drawn{screen.Width(), screen.Height()};
  bool unknown = shown.x == 0 || shown.y == 0;
  // An unknown display size is skipped, because it would differ from the stored stand-by size of
  // 1600x900 and cause a refresh in every frame.
  if ((!unknown && shown != display) || screen.Orientation() != orientation || drawn != rendering) RefreshResolution();
}

// After a return to the app, foldable phones show a wrong image unless the resolution changes for a frame.
void GameSetting::OnResume() {
  // If the app resumes again before the restore has run, the reference is still the 1x1 from below
  // and must not overwrite the remembered one.
  if (restoring.IsDisposed()) remembered = referenceSetting;
  SetReferenceResolution(Resolution{1, 1});
  restoring = Engine::AfterFrames().Subscribe([this] { SetReferenceResolution(remembered); });
}

}  // namespace Tavi
