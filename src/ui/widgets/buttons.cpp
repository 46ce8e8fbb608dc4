/*
 * Adds behaviour to buttons through their clicks, presses and state changes: swapping, sinking,
 * fading and going back. Subscriptions made in `OnStart` are tied to their component with `AddTo`.
 * `ButtonCustom` caches its images and texts, and in tint mode a change of state writes one alpha
 * to them, except where a `ButtonCustomOption` opts out.
 */
#include "ui/widgets/buttons.h"

#include "engine/clock.h"
#include "engine/scene_object.h"
#include "ui/ui_manager.h"

namespace Tavi {

void ButtonSwap::OnStart() {
  auto* own = Object().Get<Engine::Button>();
  if (!buttonSwap || !own) return;
  buttonSwap->Object().SetActive(false);
  auto showSwap = [this](bool swapped) {
    Object().SetActive(!swapped);
    buttonSwap->Object().SetActive(swapped);
  };
  own->Clicked()
      .Subscribe([this, showSwap] {
        showSwap(true);
        // The swap ends when this button is deselected, so it has to take the selection as soon as
        // it is shown.
        buttonSwap->Select();
      })
      .AddTo(this);
  buttonSwap->Deselected().Subscribe([showSwap] { showSwap(false); }).AddTo(this);
}

void ButtonCustom::OnCreate() {
  if (!Object().Children().empty()) child = Object().Children().front();
  // The resting position is read once here, so repeated presses start from the same place and
  // don't add up.
  if (child) childOriginLocalPosition = child->LocalPosition();
  Rebind();
}

void ButtonCustom::Rebind() {
  images.clear();
  texts.clear();
  for (auto* image : Object().GetAllInTree<Engine::Image>()) images.emplace_back(image);
  for (auto* text : Object().GetAllInTree<Engine::Text>()) texts.emplace_back(text);
}

void ButtonCustom::OnPointerDown(Engine::PointerEvent& event) {
  Button::OnPointerDown(event);
  if (IsInteractable() && child) child->SetLocalPosition(childOriginLocalPosition + Engine::Vector3{0, -2, 0});
}

void ButtonCustom::OnPointerUp(Engine::PointerEvent& event) {
  Button::OnPointerUp(event);
  if (IsInteractable() && child) child->SetLocalPosition(childOriginLocalPosition);
}

void ButtonCustom::ShowState(Engine::SelectionState state, bool instant) {
  Button::ShowState(state, instant);
  if (Transition() != Engine::ControlTransition::ColorTint) return;
  auto& colors = Colors();
  // States other than disabled and pressed share the normal alpha.
  SetAlpha(state == Engine::SelectionState::Disabled  ? colors.disabled.a
           : state == Engine::SelectionState::Pressed ? colors.pressed.a
                                                      : colors.normal.a);
}

void ButtonCustom::SetAlpha(float alpha) {
  for (auto& image : images) {
    auto* option = image ? image->Object().Get<ButtonCustomOption>() : nullptr;
    if (image && !(option && option->IgnoreControlImageAlpha())) image->SetAlpha(alpha);
  }
  for (auto& text : texts) {
    auto* option = text ? text->Object().Get<ButtonCustomOption>() : nullptr;
    if (text && !(option && option->IgnoreControlTextAlpha())) text->SetAlpha(alpha);
  }
}

static double Now() { return Engine::Clock::Current().AwakeTime(); }

// Measured anew at each enabling: with `deafFor` at 0.5, a click 0.2 seconds later is dropped and
// one after 0.5 seconds passes.
void ButtonBack::OnEnable() { shownAt = Now(); }

void ButtonBack::OnStart() {
  if (auto* button = Object().Get<Engine::Button>())
    button->Clicked()
        .Filter([this] { return Now() - shownAt >= deafFor; })
        .Subscribe([] { UIManager::Instance().Back(false); })
        .AddTo(this);
}

}  // namespace Tavi
