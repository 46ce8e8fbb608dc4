/*
 * Toggles and their group call each other to keep one toggle on. A toggle changes its own state
 * first and then tells the group, which switches the others off through the same Set. The group
 * numbers its toggles in the order in which they registered, and fires when the selected number
 * changes.
 */
#include "ui/widgets/toggle_custom.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/canvas/theme.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Tavi {

void ToggleCustom::Set(bool value, bool sendCallback) {
  if (value == on) return;
  // The state must change before the group hears of it. The others are then switched off while
  // this one counts as on, so none of them takes the branch that turns it on again.
  on = value;
  if (group && on) {
    group->NotifyToggleOn(*this, sendCallback);
  } else if (group && !group->AnyTogglesOn() && !group->allowSwitchOff) {
    on = true;
    group->NotifyToggleOn(*this, sendCallback);
  }
  PlayEffect(toggleTransition == ToggleTransition::None);
  // Sends the state that came out, not the one asked for: switching off the last toggle of a
  // strict group sends true.
  if (sendCallback) onValueChanged.OnNext(bool(on));
}

void ToggleCustom::PlayEffect(bool instant) {
  if (graphic) graphic->CrossFadeAlpha(on ? 1 : 0, instant ? 0 : 0.1f);
}

void ToggleCustom::SetGroup(ToggleGroupCustom* newGroup) {
  SetToggleGroup(newGroup, true);
  PlayEffect(true);
}

void ToggleCustom::SetToggleGroup(ToggleGroupCustom* newGroup, bool setMemberValue) {
  // The old group must let go of the toggle while `group` still points to it. It may then turn on
  // another of its toggles.
  if (group && newGroup != group.Get()) group->UnregisterToggle(*this);
  if (setMemberValue) group = newGroup;
  if (!newGroup) return;
  newGroup->RegisterToggle(*this);
  // If A is on in the group and B joins while on, this switches A off.
  if (on) newGroup->NotifyToggleOn(*this, true);
}

void ToggleCustom::OnEnable() {
  Selectable::OnEnable();
  // The group may come from the fields, so the toggle registers here. Enabling it again adds no
  // second entry, as RegisterToggle looks for it first.
  SetToggleGroup(group, false);
  PlayEffect(true);
}

void ToggleCustom::SetInteractable(bool value) {
  Selectable::SetInteractable(value);
  if (Transition() != Engine::ControlTransition::SpriteSwap) return;
  if (graphic) graphic->SetEnabled(value);
  PlayEffect(toggleTransition == ToggleTransition::None);
}

Engine::Observable<bool> ToggleCustom::OnValueChangedAsObservable() const {
  // Deferring reads `on` when somebody subscribes, not when this method is called.
  return Engine::Observable<bool>::Defer([this, later = onValueChanged.AsObservable()] { return later.StartWith(on); });
}

void ToggleCustom::OnPointerClick(Engine::PointerEvent& event) {
  if (event.button == Engine::PointerButton::Left) OnSubmit();
}

void ToggleCustom::OnSubmit() {
  if (IsPresent() && IsInteractable()) Set(!on, true);
}

// Adds a box with a mark and a caption to a toggle that no file lays out. Returns the mark.
static Engine::Graphic& MakeToggleLook(Engine::SceneObject& object) {
  using namespace Engine;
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
  caption.SetText(Theme::CaptionOf(object.Name()));
  caption.Object().Rect()->Stretch({60, 0}, {0, 0});
  return check;
}

void ToggleCustom::OnMadeForField() {
  Selectable::OnMadeForField();
  graphic = MakeToggleLook(Object());
  SetTargetGraphic(Object().Get<Engine::Graphic>());
}

void ToggleGroupCustom::RegisterToggle(ToggleCustom& toggle) {
  if (std::find(toggles.begin(), toggles.end(), &toggle) == toggles.end()) toggles.emplace_back(toggle);
  // In a strict group with none on, the newcomer is turned on. So the first to register is
  // selected at first.
  if (allowSwitchOff || AnyTogglesOn()) return;
  toggle.Set(true, true);
  NotifyToggleOn(toggle, true);
}

void ToggleGroupCustom::UnregisterToggle(ToggleCustom& toggle) {
  std::erase_if(toggles, [&](auto& each) { return each == &toggle; });
  if (allowSwitchOff || AnyTogglesOn()) return;
  // Skips the null entries of destroyed toggles.
  auto first = std::find_if(toggles.begin(), toggles.end(), [](auto& each) { return each.Get() != nullptr; });
  if (first == toggles.end()) return;
  (*first)->Set(true, true);
  NotifyToggleOn(**first, true);
}

void ToggleGroupCustom::NotifyToggleOn(ToggleCustom& toggle, bool sendCallback) {
  auto found = std::find(toggles.begin(), toggles.end(), &toggle);
  if (found == toggles.end())
    throw std::invalid_argument("Toggle " + toggle.Object().Name() + " is not part of ToggleGroup " + Object().Name());
  int index = int(found - toggles.begin());
  // Goes through a copy, since subscribers called by Set may register or unregister toggles and so
  // change the list.
  for (auto& other : std::vector(toggles))
    if (other && other != &toggle) other->Set(false, sendCallback);
  if (index == selection) return;
  selection = index;
  onValueChanged.OnNext(index);
}

std::vector<ToggleCustom*> ToggleGroupCustom::ActiveToggles() const {
  std::vector<ToggleCustom*> active;
  for (auto& toggle : toggles)
    if (toggle && toggle->isOn()) active.push_back(toggle);
  return active;
}

void ToggleGroupCustom::SetAllTogglesOff(bool sendCallback) {
  // Without this, Set would turn the last toggle on again.
  bool before = std::exchange(allowSwitchOff, true);
  for (auto& toggle : std::vector(toggles))
    if (toggle) toggle->Set(false, sendCallback);
  allowSwitchOff = before;
}

}  // namespace Tavi
