/*
 * Turns touches into values written to a virtual input device at each control's path. A stick's
 * value stays until the next one or the release, while pinch and swipe send theirs through
 * `SendForOneFrame`, which resets it. The floating stick writes nothing itself: it moves its
 * background and forwards the events to the inner stick.
 */
#include "ui/widgets/on_screen_controls.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/input/input.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "engine/timers.h"

namespace Tavi {

using Engine::Input;
using Engine::Vector2;

void RegisterOnScreenDevice() { Input::Current().RegisterDevice("OnScreenDevice"); }

void OnScreenControl::SendValueToControl(Vector2 value) {
  // Cancels a reset still waiting from `SendForOneFrame`, which would wipe out this newer value.
  disposable.Dispose();
  Input::Current().Write(controlPath, value);
}

void OnScreenControl::SendForOneFrame(Vector2 value) {
  SendValueToControl(value);
  disposable = Engine::AfterFrames().Subscribe([this] { Input::Current().Write(controlPath, {}); });
}

int OnScreenControl::TouchesInProgress() { return Input::Current().TouchCount(); }

// ---------- sticks ----------

Vector2 OnScreenStick::PointIn(Vector2 screenPoint) const {
  auto* parent = Object().Parent();
  // The parent's space is used because the stick's own space moves along while it is dragged.
  return parent ? parent->ToLocal(screenPoint).XY() : screenPoint;
}

void OnScreenStick::OnPointerDown(Engine::PointerEvent& event) {
  // A second press would otherwise read `origin` from the dragged position, and the stick would
  // never return to its place.
  if (IsHeld()) return;
  finger = event.id;
  pressed = PointIn(event.position);
  origin = Object().Rect()->AnchoredPosition();
}

void OnScreenStick::OnDrag(Engine::PointerEvent& event) {
  if (event.id != finger) return;
  Vector2 way = PointIn(event.position) - pressed;
  // With a range of 70, a drag of (0, 140) is cut to (0, 70) and sends (0, 1), while (35, 0) sends
  // (0.5, 0).
  if (way.Length() > movementRange) way = way.Normalized() * movementRange;
  Object().Rect()->SetAnchoredPosition(origin + way);
  SendValueToControl(way / movementRange);
}

void OnScreenStick::OnPointerUp(Engine::PointerEvent& event) {
  if (event.id != finger) return;
  finger.reset();
  Object().Rect()->SetAnchoredPosition(origin);
  SendValueToControl({});
}

void OnScreenStickFloating::OnStart() {
  if (background) positionOrigin = background->AnchoredPosition();
}

void OnScreenStickFloating::OnPointerDown(Engine::PointerEvent& event) {
  if (onScreenStick->IsHeld()) return;
  Vector2 local = Object().ToLocal(event.position).XY();
  // The background moves first, since the stick records the pressed point in its parent's space,
  // which must not shift afterwards.
  background->Object().SetLocalPosition({local, 0});
  onScreenStick->OnPointerDown(event);
}

void OnScreenStickFloating::OnDrag(Engine::PointerEvent& event) { onScreenStick->OnDrag(event); }

void OnScreenStickFloating::OnPointerUp(Engine::PointerEvent& event) {
  onScreenStick->OnPointerUp(event);
  // The release of another finger leaves the stick held, and the background then stays where it
  // is.
  if (!onScreenStick->IsHeld()) background->SetAnchoredPosition(positionOrigin);
}

// ---------- pinch and swipe ----------

void OnScreenPinch::OnPointerDown(Engine::PointerEvent&) {
  ++touchCount;
  // -1 means that no distance is known yet, so a change of fingers isn't taken for a pinch.
  prevDistance = -1;
  // This control may have missed the release of a finger, so the device's own count decides.
  if (touchCount >= 3 && TouchesInProgress() == 2) touchCount = 2;
}

void OnScreenPinch::OnPointerUp(Engine::PointerEvent&) {
  touchCount = std::max(touchCount - 1, 0);
  SendValueToControl({});
}

void OnScreenPinch::OnDrag(Engine::PointerEvent&) {
  if (touchCount != 2) return;
  std::vector<Vector2> fingers;
  for (auto& touch : Input::Current().Touches())
    if (touch.isInProgress) fingers.push_back(touch.position);
  if (fingers.size() < 2) return;
  float distance = Engine::Distance(fingers[0], fingers[1]);
  if (prevDistance == -1) {
    prevDistance = distance;
    return;
  }
  // With a factor of 5, going from 100 to 102 pixels sends 0.4 and to 110 sends 1. Closing fingers
  // give negative values.
  float value = std::clamp(distance - prevDistance, -normalizingFactor, normalizingFactor) / normalizingFactor;
  if (value == 0) return;
  prevDistance = distance;
  SendForOneFrame({value, 0});
}

void OnScreenSwipe::OnPointerDown(Engine::PointerEvent&) {
  ++touchCount;
  // Corrects for missed releases by the device's count, as the pinch does.
  if (touchCount >= 2 && TouchesInProgress() == 1) touchCount = 1;
}

void OnScreenSwipe::OnPointerUp(Engine::PointerEvent&) {
  touchCount = std::max(touchCount - 1, 0);
  SendValueToControl({});
}

void OnScreenSwipe::OnDrag(Engine::PointerEvent& event) {
  if (touchCount != 1) return;
  float factor = deltaNormalizingFactor();
  // A touch screen may report several moves in a frame. These are added up, since only the last value sent is read.
  long frame = Engine::Clock::Current().FrameCount();
  // With a factor of 5, moves of (2, 0) and (1, 0) in one frame send (0.4, 0) and then (0.6, 0).
  moved = frameOfMove == frame ? moved + event.delta : event.delta;
  frameOfMove = frame;
  SendForOneFrame((moved.Length() > factor ? moved.Normalized() * factor : moved) / factor);
}

}  // namespace Tavi
