/*
 * Turns pointer, selection and enable events into one of five states, and shows it as a tint,
 * another sprite or an animator trigger. The handlers change flags and call `Refresh`, which takes
 * the result of `State` and passes it to the virtual `ShowState`. The event system knows which
 * object is selected, and `isSelected` is a copy of that.
 */
#include "engine/canvas/selectable.h"

#include "engine/animation/animator.h"
#include "engine/assets/assets.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/image.h"
#include "engine/canvas/theme.h"
#include "engine/clock.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

// The order of the tests is the priority: a selected control under the pointer is Selected, not
// Highlighted, and one that isn't interactable is Disabled even while pressed.
SelectionState Selectable::State() const {
  if (!interactable) return SelectionState::Disabled;
  if (pointerDown) return SelectionState::Pressed;
  if (isSelected) return SelectionState::Selected;
  return pointerInside ? SelectionState::Highlighted : SelectionState::Normal;
}

void Selectable::OnEnable() {
  if (!targetGraphic) targetGraphic = Object().Get<Graphic>();
  // `OnDisable` cleared this flag, so it has to be read again.
  isSelected = EventSystem::Current().Selected() == &Object();
  appearedIn = Clock::Current().FrameCount();
  Refresh(true);
}

void Selectable::OnDisable() {
  pointerInside = pointerDown = isSelected = false;
  // `true` shows the state even if the object no longer counts as present, so that no pressed look
  // stays behind.
  Refresh(true);
}

void Selectable::SetInteractable(bool value) {
  if (interactable == value) return;
  interactable = value;
  if (!value && EventSystem::Current().Selected() == &Object()) EventSystem::Current().Select(nullptr);
  Refresh();
}

void Selectable::Select() { EventSystem::Current().Select(&Object()); }

void Selectable::OnPointerDown(PointerEvent& event) {
  if (event.button != PointerButton::Left) return;
  if (interactable) EventSystem::Current().Select(&Object(), &event);
  // Also set while the control isn't interactable: `State` still says Disabled, but becomes
  // Pressed if the control is made interactable before the button is released.
  pointerDown = true;
  Refresh();
}

void Selectable::OnPointerUp(PointerEvent& event) {
  if (event.button != PointerButton::Left) return;
  pointerDown = false;
  Refresh();
}

void Selectable::OnPointerEnter(PointerEvent&) {
  pointerInside = true;
  Refresh();
}

void Selectable::OnPointerExit(PointerEvent&) {
  pointerInside = false;
  Refresh();
}

void Selectable::OnSelect() {
  isSelected = true;
  Refresh();
}

void Selectable::OnDeselect(PointerEvent*) {
  isSelected = false;
  Refresh();
  // Comes last, so that subscribers who ask for the state find the control deselected.
  deselected.OnNext({});
}

void Selectable::Refresh(bool instant) {
  // Until the frame in which the control appears has been drawn, nobody has seen a state from which it could fade.
  bool isNew = Clock::Current().FrameCount() == appearedIn;
  if (IsPresent() || instant) ShowState(State(), instant || isNew);
}

void Selectable::Animate(SelectionState state) {
  static constexpr NameId triggers[] = {IdOf("Normal"), IdOf("Highlighted"), IdOf("Pressed"), IdOf("Selected"),
                                        IdOf("Disabled")};
  auto* animator = Object().Get<Animator>();
  if (!animator) return;
  // Otherwise a trigger still pending from an earlier state could play after the new one.
  for (auto trigger : triggers) animator->ResetTrigger(trigger);
  animator->SetTrigger(triggers[int(state)]);
}

void Selectable::ShowState(SelectionState state, bool instant) {
  if (transition == ControlTransition::Animation) return Animate(state);
  Graphic* graphic = targetGraphic;
  if (!graphic) return;
  if (transition == ControlTransition::ColorTint) {
    // In the order of `SelectionState`, whose number is the index: Pressed is 2 and picks
    // `colors.pressed`.
    const Color* all[] = {&colors.normal, &colors.highlighted, &colors.pressed, &colors.selected, &colors.disabled};
    graphic->CrossFadeColor(*all[int(state)], instant ? 0 : colors.fadeDuration);
  } else if (transition == ControlTransition::SpriteSwap) {
    const std::string keys[] = {"", sprites.highlighted, sprites.pressed, sprites.selected, sprites.disabled};
    SwapSprite(keys[int(state)]);
  }
}

void Selectable::SwapSprite(const std::string& key) {
  auto* image = dynamic_cast<Image*>(targetGraphic.Get());
  if (!image) return;
  image->SetOverrideSprite(nullptr);
  // Stops an earlier load, whose sprite could otherwise arrive late and cover that of the newer
  // state.
  loadingSprite.Dispose();
  if (key.empty()) return;
  loadingSprite =
      Assets::Load<Sprite>(key).Subscribe([shown = Ref<Image>(image)](const std::shared_ptr<const Sprite>& sprite) {
        if (shown) shown->SetOverrideSprite(sprite);
      });
}

void Selectable::OnMadeForField() { Object().GetOrAdd<RectTransform>(); }

void Selectable::ShowAsPaper() {
  auto& face = Object().GetOrAdd<Image>();
  face.radius = Theme::Radius;
  face.SetColor(Theme::Paper);
  face.outline = 2;
  face.outlineColor = Theme::Quiet.WithAlpha(0.5f);
  SetTargetGraphic(&face);
}

}  // namespace Engine
