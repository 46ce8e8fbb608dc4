/*
 * Turns pointer positions into the values of scrollbars and sliders, and these values into the
 * anchors of their parts. A press or a drag goes through `Follow` to `SetValue`, which limits the
 * value, redraws with `Show`, and fires an event if the value has changed. A scrollbar's handle
 * covers a share of the track, its size, while a slider's handle marks a single point.
 */
#include "engine/canvas/scrollbar.h"

#include "engine/canvas/image.h"
#include "engine/canvas/theme.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

// Where a screen point lies in the object's rect: from (0, 0) at the lower left to (1, 1) at the upper right.
Vector2 ShareOf(const SceneObject& object, Vector2 screenPoint) {
  // A point outside the rect gives shares below 0 or above 1. The setters limit the values that
  // come from them.
  Rect rect = object.Rect()->Rect();
  return (object.ToLocal(screenPoint).XY() - rect.min) / rect.size;
}

Image& MakePart(SceneObject& parent, const char* name, const Color& color) {
  auto& part = SceneObject::Create(name, &parent).Add<Image>();
  part.OnMadeForField();
  part.SetColor(color);
  part.Object().Rect()->Stretch();
  return part;
}

}  // namespace

void Scrollbar::SetValue(float newValue) {
  newValue = Clamp01(newValue);
  // NaN differs from every number, so the comparison alone would let it through.
  if (newValue == value || std::isnan(newValue)) return;
  value = newValue;
  Show();
  valueChanged.OnNext(value);
}

void Scrollbar::SetSize(float newSize) {
  size = Clamp01(newSize);
  Show();
}

void Scrollbar::Show() {
  if (!handle || !handle->Rect()) return;
  // The value moves the handle only through the room that it leaves free: with size 0.25 and value
  // 0.5, it reaches from 0.375 to 0.625.
  float start = (IsReversed() ? 1 - value : value) * (1 - size);
  Vector2 min, max{1, 1};
  // The bool serves as the axis, 1 for vertical. Across the bar, the handle fills it.
  min[IsVertical()] = start;
  max[IsVertical()] = start + size;
  handle->Rect()->SetAnchors(min, max);
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  Follow(event.position);
}

void Scrollbar::OnDrag(PointerEvent& event) { Follow(event.position); }

void Scrollbar::Follow(Vector2 screenPoint) {
  // A handle that fills the track has no room to move, and the division below would be by zero.
  if (!IsInteractable() || size >= 1) return;
  // Reverses `Show`, with the pointer at the handle's middle: a share of 0.5 at size 0.25 gives
  // (0.5 - 0.125) / 0.75 = 0.5.
  float share = (ShareOf(Object(), screenPoint)[IsVertical()] - size / 2) / (1 - size);
  SetValue(IsReversed() ? 1 - share : share);
}

void Scrollbar::OnMadeForField() {
  Selectable::OnMadeForField();
  // Fits "Vertical" as well as "vertical".
  bool vertical = Object().Name().find("ertical") != std::string::npos;
  if (vertical) direction = ScrollbarDirection::BottomToTop;
  Object().Rect()->SetSize(vertical ? Vector2{12, 240} : Vector2{240, 12});
  auto& track = Object().GetOrAdd<Image>();
  track.radius = 6;
  track.SetColor(Theme::Mist);
  auto& part = MakePart(Object(), "handle", Theme::Quiet.WithAlpha(0.6f));
  part.radius = 6;
  handle = part.Object();
  SetTargetGraphic(&part);
}

void Slider::SetValueSilently(float newValue) {
  if (std::isnan(newValue)) return;
  // `std::clamp` needs a lower end that isn't above the upper one. A range from 10 to 5 therefore
  // gives 10.
  value = std::clamp(newValue, minValue, std::max(minValue, maxValue));
  if (wholeNumbers) value = float(RoundToInt(value));
  Show();
}

void Slider::SetValue(float newValue) {
  float before = value;
  SetValueSilently(newValue);
  // Compared after limiting and rounding: with whole numbers, setting 3.2 when the value is 3
  // fires nothing.
  if (value != before) changed.OnNext(value);
}

void Slider::SetRange(float newMin, float newMax) {
  minValue = newMin;
  maxValue = newMax;
  // Brings the value into the new range, which may fire `changed`. Even if it stays the same, its
  // share of the range may not, so the handle has to move.
  SetValue(value);
}

Observable<float> Slider::Changed() const {
  return Observable<float>::Defer([this, later = changed.AsObservable()] { return later.StartWith(value); });
}

void Slider::Show() {
  float share = InverseLerp(minValue, maxValue, value);
  if (fill && fill->Rect()) fill->Rect()->SetAnchors({0, 0}, {share, 1});
  if (handle && handle->Rect()) handle->Rect()->SetAnchors({share, 0.5f}, {share, 0.5f});
}

void Slider::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  Follow(event.position);
}

void Slider::OnDrag(PointerEvent& event) { Follow(event.position); }

void Slider::Follow(Vector2 screenPoint) {
  if (IsInteractable()) SetValue(Engine::Lerp(minValue, maxValue, ShareOf(Object(), screenPoint).x));
}

void Slider::OnMadeForField() {
  Selectable::OnMadeForField();
  Object().Rect()->SetSize({Theme::ControlSize.x, 40});
  // Takes the presses on the whole slider, since the track and the fill let them through.
  Object().GetOrAdd<TouchArea>();
  auto& track = MakePart(Object(), "track", Theme::Mist);
  track.Object().Rect()->Stretch({0, 14}, {0, 14});
  track.radius = 6;
  auto& filled = MakePart(track.Object(), "fill", Theme::Accent);
  filled.radius = 6;
  fill = filled.Object();
  auto& knob = MakePart(Object(), "handle", Theme::Paper);
  knob.Object().Rect()->Set({0, 0.5f}, {0, 0.5f}, {}, {36, 36});
  knob.radius = 18;
  knob.shadow = 8;
  knob.SetTakesPointers(true);  // also where it sticks out at the slider's ends
  handle = knob.Object();
  SetTargetGraphic(&knob);
}

}  // namespace Engine
