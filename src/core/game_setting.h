/*
 * Holds the graphics settings with their present values and offers the resolutions that result
 * from them. Setters store the choice separately from what is applied, so that an effect can pause
 * without losing the player's choice. Whoever depends on the size can subscribe to its changes.
 */
#pragma once
#include <optional>

#include "core/singletons.h"
#include "engine/reactive_property.h"
#include "engine/screen.h"

namespace Tavi {

// The values serve as indexes into the table of rates in `SetFrameRate`, so both must keep the
// same order.
enum class FrameRateType { Frame20, Frame30, Frame60, Unlimited };
enum class UserNameVisibilityType { ShowAll, ShowMineOnly, HideMineOnly, HideAll };

struct Resolution {
  int x = 0, y = 0;
  bool operator==(const Resolution&) const = default;
  // A height of 0 gives 0 rather than a division by zero.
  float AspectRatio() const { return y ? float(x) / float(y) : 0; }
};

// Applies the player's graphics settings, and adapts the resolution to the display.
class GameSetting : public PersistentSingleton<GameSetting> {
 public:
  FrameRateType FrameRate() const { return frameRate; }
  bool AntiAliasing() const { return antiAliasing; }
  bool Bloom() const { return bloom; }
  bool SoftShadow() const { return softShadow; }

  void SetFrameRate(FrameRateType type);
  void SetAntiAliasing(bool enabled, bool temporaryDisabled = false);
  void SetBloom(bool enabled, bool temporaryDisabled = false);
  void SetSoftShadow(bool enabled);
  // Empty for the display's own resolution.
  void SetReferenceResolution(std::optional<Resolution> size);
  // Turns bloom off while a screen in camera space is open.
  void RefreshForCameraSpaceUI(bool opened) { SetBloom(bloom, opened); }
  // Isn't remembered: the next `SetBloom`, such as after a scene load, sets it anew.
  void SetRenderPostProcessing(bool enabled);

  // Equals the display's resolution if no reference is set. Before the first refresh, all three
  // resolutions are 0x0.
  Resolution ReferenceResolution() const { return reference; }
  Resolution DisplayResolution() const { return display; }
  Resolution RenderingResolution() const { return rendering; }
  float RenderingAspectRatio() const { return rendering.AspectRatio(); }
  Engine::Observable<Engine::Unit> ChangedResolution() const { return changedResolution.AsObservable(); }

  Engine::ReactiveProperty<float> UICommonLeftPadding{1}, UICommonRightPadding{1}, UIMainScale{1},
      UIMainBottomPadding{1};
  Engine::ReactiveProperty<UserNameVisibilityType> UserNameVisibility{UserNameVisibilityType::ShowAll};

  void OnCreate() override;
  void OnLateUpdate() override;
  // The pending restore would otherwise call into the destroyed object.
  void OnDestroy() override { restoring.Dispose(); }

 private:
  void RefreshResolution();
  void OnResume();

  FrameRateType frameRate = FrameRateType::Frame60;
  // While `forcePostProcessing` is true, post-processing stays on without bloom.
  bool antiAliasing = false, bloom = false, softShadow = false, forcePostProcessing = true;
  std::optional<Resolution> referenceSetting, remembered;
  Resolution reference, display, rendering;
  Engine::ScreenOrientation orientation{};
  Engine::Subject<Engine::Unit> changedResolution;
  Engine::SerialSubscription restoring;
};

}  // namespace Tavi
