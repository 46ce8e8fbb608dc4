/*
 * Draws progress in two ways: `PanelProgress` moves the right anchor of its fill, and
 * `PanelProgressDeprecated` sets fill amounts, with a second, pulsing bar for a delta. `SetValue`
 * turns amounts into shares for `SetRate` and writes the texts only afterwards, because `SetRate`
 * clears them.
 */
#include "ui/widgets/panel_progress.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/canvas/theme.h"
#include "engine/clock.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "engine/ticks.h"

namespace Tavi {

void PanelProgress::SetRate(float rate) {
  shown = Engine::Clamp01(rate);
  // Only the right edge moves: a rate of 0.25 puts it at a quarter of the parent's width.
  if (rectMask) rectMask->SetAnchors(rectMask->AnchorMin(), {shown, rectMask->AnchorMax().y});
}

void PanelProgress::OnMadeForField() {
  auto& rect = Object().GetOrAdd<Engine::RectTransform>();
  rect.SetSize({Engine::Theme::ControlSize.x * 1.5f, 20});
  auto& track = Object().GetOrAdd<Engine::Image>();
  track.radius = 10;
  track.SetColor(Engine::Theme::Mist);
  auto& fill = Engine::SceneObject::Create("fill", &Object()).Add<Engine::Image>();
  fill.OnMadeForField();
  fill.radius = 10;
  fill.SetColor(Engine::Theme::Accent);
  fill.Object().Rect()->Stretch();
  // Makes the fill the rect that `SetRate` resizes; until then it is stretched over the whole
  // track.
  rectMask = fill.Object().Rect();
}

void PanelProgressBattery::OnUpdate() {
  float level = Engine::Application::Current().BatteryLevel();
  // A negative level is no share of a charge, so the bar stands at half instead of being clamped
  // to empty.
  if (panelProgress) panelProgress->SetRate(level < 0 ? 0.5f : level);
}

void PanelProgressDeprecated::SetValue(std::int64_t max, std::int64_t value, std::int64_t delta, bool isMax,
                                       bool clamp) {
  if (clamp) value = std::min(value, max);
  auto share = [max](std::int64_t part) { return Engine::Clamp01(float(double(part) / double(max))); };
  // A `max` of zero shows a full bar without a delta and avoids the division.
  SetRate(max != 0 && !isMax ? share(value) : 1, max != 0 ? share(delta) : 0, isMax);
  // With max 200, value 150 and delta 100, the shares are 0.75 and 0.5, and the text is "250/200",
  // or "200/200" with `clamp`.
  auto sum = value + delta;
  if (text)
    text->SetText(isMax ? ""
                        : Engine::Format("{0}/{1}",
                                         clamp ? std::clamp<std::int64_t>(sum, 0, std::max<std::int64_t>(max, 0)) : sum,
                                         max));
  if (!panelTextSplit) return;
  // `SetRate` has just hidden this panel, so it has to be shown again.
  panelTextSplit->SetActive(!isMax);
  if (textMax) textMax->SetText(std::to_string(max));
  if (textValue) textValue->SetText(std::to_string(sum));
}

void PanelProgressDeprecated::SetRate(float rate, float delta, bool isMax) {
  // Ends the pulse of an earlier call; a positive delta starts a new one below.
  pulsing.Dispose();
  float share = isMax ? 1 : Engine::Clamp01(rate);
  for (auto* bar : {imageProgressMask.Get(), imageProgressSliced.Get()})
    if (bar) bar->fillAmount = share * progressMultiply;
  if (imageProgressDeltaMask) {
    imageProgressDeltaMask->Object().SetActive(delta > 0);
    // With rate 0.5, delta 0.25 and a multiplier of 0.8, the main bars fill to 0.4 and this one to
    // 0.6.
    imageProgressDeltaMask->fillAmount = (share + delta) * progressMultiply;
    if (delta > 0) Pulse();
  }
  if (text) text->SetText("");
  if (panelTextSplit) panelTextSplit->SetActive(false);
}

void PanelProgressDeprecated::Pulse() {
  constexpr double half = 0.3;
  double start = Engine::Clock::Current().Time();
  pulsing = Engine::EveryFrame().Subscribe([this, start] {
    // Fades out and in again, more slowly at both ends.
    double phase = (Engine::Clock::Current().Time() - start) / half;
    // The alpha starts at 1, reaches 0 after 0.3 seconds and is back at 1 after 0.6.
    if (imageProgressDelta) imageProgressDelta->SetAlpha(float(0.5 + 0.5 * std::cos(phase * Engine::Pi)));
  });
}

void PanelProgressDeprecated::SetText(const std::string& value) {
  if (text) text->SetText(value);
}

}  // namespace Tavi
