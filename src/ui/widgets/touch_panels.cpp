/*
 * Turns pointer events into streams of clicks, drags and pinches. Each panel keeps track of the
 * fingers that are down, and decides by them which events to pass on.
 */
#include "ui/widgets/touch_panels.h"

namespace Tavi {

using Engine::PointerEvent;

void OnPanelClick::OnPointerClick(PointerEvent& event) {
  // A drag has cleared `isDown`, so the click at its end isn't reported.
  if (isDown) inputClick.OnNext(event.position);
  isDown = true;
}

void OnPanelSwipe::OnPointerDown(PointerEvent& event) {
  if (fingerIds.empty()) IsInputting.Set(true);
  fingerIds.push_back(event.id);
  // Later fingers don't move the position.
  if (fingerIds.front() == event.id) dragPosition.OnNext(event.position);
}

void OnPanelSwipe::OnPointerUp(PointerEvent& event) {
  std::erase(fingerIds, event.id);
  if (fingerIds.empty()) IsInputting.Set(false);
}

void OnPanelSwipe::OnBeginDrag(PointerEvent& event) {
  if (IsOnly(event)) dragPosition.OnNext(event.position);
}

void OnPanelSwipe::OnDrag(PointerEvent& event) {
  if (!IsOnly(event)) return;
  dragDelta.OnNext(event.delta);
  dragPosition.OnNext(event.position);
}

void OnPanelPinch::OnPointerDown(PointerEvent& event) {
  // A third finger finds both slots taken and is ignored.
  for (auto*& slot : eventDatas)
    if (!slot) {
      slot = &event;
      return;
    }
}

void OnPanelPinch::OnPointerUp(PointerEvent& event) {
  for (auto*& slot : eventDatas)
    if (slot && slot->id == event.id) slot = nullptr;
}

void OnPanelPinch::OnDrag(PointerEvent& event) {
  bool known = false;
  for (auto* slot : eventDatas) known |= slot && slot->id == event.id;
  auto *a = eventDatas[0], *b = eventDatas[1];
  if (!known || !a || !b) return;
  float now = Engine::Distance(a->position, b->position);
  // Takes back the last move of each finger. If they are now 110 apart and one has just moved 10
  // outwards, this is 100, and the change is 10.
  float before = Engine::Distance(a->position - a->delta, b->position - b->delta);
  pinch.OnNext({(a->position + b->position) * 0.5f, now - before});
}

void OnPanelPinch::OnScroll(PointerEvent& event) { pinch.OnNext({event.position, event.scrollDelta.y}); }

}  // namespace Tavi
