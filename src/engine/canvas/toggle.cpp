/*
 * Keeps an on-off value and fades a mark in or out with it. Clicks and submits both end in
 * `SetIsOn`, which tells subscribers, while `SetIsOnSilently` only changes the value and the mark.
 */
#include "engine/canvas/toggle.h"

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/canvas/theme.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

void Toggle::OnEnable() {
  Selectable::OnEnable();
  if (mark) mark->CrossFadeAlpha(isOn, 0);
}

void Toggle::SetIsOnSilently(bool value) {
  isOn = value;
  if (mark) mark->CrossFadeAlpha(isOn, IsPresent() ? 0.1f : 0);
}

void Toggle::SetIsOn(bool value) {
  if (isOn == value) return;
  // The value is stored before subscribers are told, so `IsOn` already gives them the new one.
  SetIsOnSilently(value);
  changed.OnNext(value);
}

Observable<bool> Toggle::Changed() const {
  // Deferred, so that `isOn` is read when somebody subscribes, not when `Changed` is called.
  return Observable<bool>::Defer([this, later = changed.AsObservable()] { return later.StartWith(isOn); });
}

void Toggle::OnPointerClick(PointerEvent& event) {
  if (event.button == PointerButton::Left) OnSubmit();
}

void Toggle::OnSubmit() {
  if (IsPresent() && IsInteractable()) SetIsOn(!isOn);
}

void Toggle::OnMadeForField() {
  // Has to come first: it adds the rect that `MakeToggleLook` uses without a test.
  Selectable::OnMadeForField();
  mark = MakeToggleLook(Object());
  SetTargetGraphic(Object().Get<Graphic>());
}

Graphic& MakeToggleLook(SceneObject& object) {
  object.Rect()->SetSize(Theme::ControlSize);
  object.GetOrAdd<TouchArea>();
  auto& box = SceneObject::Create("box", &object).Add<Image>();
  box.OnMadeForField();
  box.Object().Rect()->Set({0, 0.5f}, {0, 0.5f}, {22, 0}, {44, 44});
  box.radius = 12;
  box.SetColor(Theme::Paper);
  box.outline = 2;
  box.outlineColor = Theme::Quiet;
  auto& check = SceneObject::Create("mark", &box.Object()).Add<Image>();
  check.OnMadeForField();
  check.Object().Rect()->Stretch({9, 9}, {9, 9});
  check.radius = 7;
  check.SetColor(Theme::Accent);
  auto& caption = SceneObject::Create("text", &object).Add<Text>();
  caption.OnMadeForField();
  // Replaces the caption "Text", which the call above made from the child's own name, by one from
  // the widget's: "toggleMusic" gives "Music".
  caption.SetText(Theme::CaptionOf(object.Name()));
  caption.Object().Rect()->Stretch({60, 0}, {0, 0});
  return check;
}

}  // namespace Engine
