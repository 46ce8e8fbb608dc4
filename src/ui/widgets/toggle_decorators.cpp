/*
 * The base class follows the toggle on its own object and hands each state to Show, which
 * subclasses turn into an animator flag, a choice of panels or the look of a text. The first state
 * comes with the subscription.
 */
#include "ui/widgets/toggle_decorators.h"

#include "engine/scene_object.h"
#include "ui/widgets/toggle_custom.h"

namespace Tavi {

ToggleCustom* ToggleDecorator::Toggle() const { return Object().Get<ToggleCustom>(); }

void ToggleDecorator::OnStart() {
  if (auto* toggle = Toggle())
    toggle->OnValueChangedAsObservable().Subscribe([this](bool on) { Show(on); }).AddTo(this);
}

void ToggleAnimator::OnEnable() {
  if (auto* toggle = Toggle()) Show(toggle->isOn());
}

void ToggleAnimator::Show(bool on) {
  if (animator) animator->SetBool(Engine::IdOf("isOn"), on);
}

void ToggleSwap::Show(bool on) {
  if (panelOn) panelOn->SetActive(on);
  if (panelOff) panelOff->SetActive(!on);
}

void ToggleText::Show(bool on) {
  if (text) text->SetColor(on ? textColorOn : textColorOff);
  if (localizedText) localizedText->SetFontKey(on ? fontKeyOn : fontKeyOff);
}

}  // namespace Tavi
