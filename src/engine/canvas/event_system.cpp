/*
 * Turns pointer and key input into calls on handler components. Each pointer id has one
 * `PointerEvent`, which remembers from the press until `End` what was hit and what may be clicked
 * or dragged. Targets are found by a hit test, then by climbing from the hit object to the first
 * one with a fitting handler. A click needs the same target at press and release, and dragging an
 * object other than the pressed one rules it out. Submit, text and edit keys go to the one
 * selected object.
 */
#include "engine/canvas/event_system.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/selectable.h"
#include "engine/class_wide.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "engine/screen.h"

namespace Engine {

namespace {

template <class Handler>
bool Handles(const SceneObject& object) {
  for (auto& component : object.Components())
    if (component->IsPresent() && dynamic_cast<Handler*>(component.get())) return true;
  return false;
}

template <class Handler>
SceneObject* FindHandler(SceneObject* from) {
  for (; from; from = from->Parent())
    if (Handles<Handler>(*from)) return from;
  return nullptr;
}

// Calls all handlers on the object. If one throws, that is logged, and the others are still called. A control comes
// last, since what it does may hide the object, and then the others wouldn't be called. `alsoHidden` is for the end of
// a press: components that got its start need it even if they have been hidden since.
template <class Handler, class F>
void Send(SceneObject* object, F call, bool alsoHidden = false) {
  if (!object) return;
  auto handlers = object->GetAll<Handler>();
  std::stable_partition(handlers.begin(), handlers.end(), [](auto* each) { return !dynamic_cast<Selectable*>(each); });
  for (auto* handler : handlers) {
    // The cast goes across from the handler interface to the component that implements it, so each
    // handler must be a component.
    auto* component = dynamic_cast<Component*>(handler);
    // Checked right before each call, since an earlier handler may have hidden this component.
    if (!component->IsPresent() && !alsoHidden) continue;
    try {
      call(*handler);
    } catch (const std::exception& error) {
      Log::Exception(error);
    }
  }
}

}  // namespace

EventSystem& EventSystem::Current() { return ClassWide<EventSystem>(); }

const PointerEvent* EventSystem::Pointer(int id) const {
  auto found = pointers.find(id);
  return found == pointers.end() ? nullptr : found->second.get();
}

std::vector<Graphic*> EventSystem::HitTestAll(Vector2 position) const { return Canvas::GraphicsAt(position); }

Graphic* EventSystem::HitTest(Vector2 position) const {
  auto all = HitTestAll(position);
  return all.empty() ? nullptr : all.front();
}

// Many controls are drawn smaller than a finger needs, which is 9 mm on a 6-inch phone. So a finger that misses all
// controls hits the nearest one that it would touch if controls were at least `room` wide and high.
static Graphic* NearestControl(const EventSystem& events, Vector2 position, float room) {
  Graphic* nearest = nullptr;
  float least = room;
  for (auto* canvas : Canvas::InDrawingOrder())
    for (auto* graphic : canvas->Graphics()) {
      auto* control = graphic->Object().Get<Selectable>();
      if (!control || !control->IsPresent() || !control->IsInteractable()) continue;
      Rect drawn = graphic->Object().Rect()->WorldRect();
      // The point of the drawn rectangle nearest to the finger. The upper ends are pulled in by a
      // pixel so that the hit test below falls inside, and `max` keeps the range valid for
      // controls smaller than that.
      Vector2 inside{std::clamp(position.x, drawn.min.x, std::max(drawn.min.x, drawn.Max().x - 1)),
                     std::clamp(position.y, drawn.min.y, std::max(drawn.min.y, drawn.Max().y - 1))};
      // `reach` is how far the touch area extends beyond each edge. With a room of 60, a control
      // 40 high gets 10 above and 10 below; one larger than the room gets nothing.
      Vector2 way = position - inside, reach = (Vector2(room, room) - drawn.size) * 0.5f;
      if (std::abs(way.x) > std::max(reach.x, 0.f) || std::abs(way.y) > std::max(reach.y, 0.f)) continue;
      auto* seen = events.HitTest(inside);
      // The control must be what is hit at that point, so a finger can't reach one that is covered
      // by something else. Of two equally near controls, the first in drawing order stays.
      if (way.Length() >= least || !seen || !seen->Object().IsDescendantOf(graphic->Object())) continue;
      nearest = graphic;
      least = way.Length();
    }
  return nearest;
}

SceneObject* EventSystem::Under(const PointerEvent& pointer) const {
  auto* exact = HitTest(pointer.position);
  SceneObject* hit = exact ? &exact->Object() : nullptr;
  if (pointer.id == MousePointer) return hit;
  // The screen's diagonal is taken as 6 inches of 25.4 mm. At 1920 by 1080 it is about 2203 pixels
  // long, so 9 mm are about 130 pixels.
  const float room = Screen::Current().Size().Length() * 9 / (6 * 25.4f);
  // A direct hit on a control that isn't large wins without a search. One without a rect counts as
  // size 0, and so as small.
  if (auto* control = FindHandler<PointerDownHandler>(hit)) {
    Vector2 size = control->Rect() ? control->Rect()->WorldRect().size : Vector2();
    if (std::min(size.x, size.y) < room * 3) return hit;  // a larger one may be the background of other controls
  }
  auto* near = NearestControl(*this, pointer.position, room);
  return near ? &near->Object() : hit;
}

void EventSystem::Press(int id, Vector2 position, PointerButton button) {
  auto& slot = pointers[id];
  // A pointer pressed again without a release ends its old press first, without a click, so that
  // handlers still get their closing calls.
  if (slot) End(*slot, false);
  // The mouse keeps hovering between presses. Carrying this over spares the object a second enter
  // call.
  Ref<SceneObject> entered = slot ? slot->entered : nullptr;
  slot = std::make_unique<PointerEvent>();
  PointerEvent& pointer = *slot;
  pointer.id = id;
  pointer.button = button;
  pointer.position = pointer.pressPosition = position;
  pointer.pressTime = Clock::Current().RealTime();
  pointer.entered = entered;

  pointer.hit = Under(pointer);
  Hover(pointer, pointer.hit);
  MoveSelection(pointer);
  pointer.clickTarget = IsMeantForLastScreen(pointer) ? nullptr : FindHandler<PointerClickHandler>(pointer.hit);
  pointer.dragTarget = FindHandler<DragHandler>(pointer.hit);
  auto* pressed = FindHandler<PointerDownHandler>(pointer.hit);
  // If nothing takes the down event, the click target counts as pressed. Dragging that same object
  // then doesn't cost it its click.
  pointer.pressed = pressed ? pressed : pointer.clickTarget.Get();
  Send<PointerDownHandler>(pressed, [&](auto& handler) { handler.OnPointerDown(pointer); });
  Send<PotentialDragHandler>(pointer.dragTarget, [&](auto& handler) { handler.OnPotentialDrag(pointer); });
}

// The second half of a double tap must not press what the first half has just opened.
bool EventSystem::IsMeantForLastScreen(const PointerEvent& pointer) const {
  constexpr double longestPause = 0.3;
  // Only a press on another canvas than that of the last click is held back, so quick clicks
  // within one canvas all count.
  return pointer.hit && pointer.hit->GetInParents<Canvas>() != lastClick.canvas.Get() &&
         pointer.pressTime - lastClick.time < longestPause &&
         Distance(pointer.position, lastClick.position) < 2 * dragThreshold;
}

// A press anywhere else deselects the selected object.
void EventSystem::MoveSelection(PointerEvent& pointer) {
  // Pressing the selected object or something inside it keeps the selection. If nothing is hit,
  // `handler` is null and the selection ends. Nothing new is selected here.
  auto* handler = FindHandler<SelectHandler>(pointer.hit);
  if (handler != selected.Get()) Select(nullptr, &pointer);
}

void EventSystem::Move(int id, Vector2 position) {
  auto& slot = pointers[id];
  // A pointer may move before its first press. It has no drag target then, so it only hovers.
  if (!slot) slot = std::make_unique<PointerEvent>();
  PointerEvent& pointer = *slot;
  pointer.id = id;
  pointer.delta = position - pointer.position;
  pointer.position = position;
  Hover(pointer, Under(pointer));
  // Hovering is updated even without movement, since objects may have moved under the pointer, but
  // a drag needs a real change of place.
  if (pointer.delta.SquaredLength() > 0) {
    BeginDragIfFarEnough(pointer);
    if (pointer.isDragging) Send<DragHandler>(pointer.dragTarget, [&](auto& handler) { handler.OnDrag(pointer); });
  }
  pointer.delta = {};
}

void EventSystem::BeginDragIfFarEnough(PointerEvent& pointer) {
  // The target is checked again, because its drag handlers may have been disabled since the press.
  if (pointer.isDragging || !pointer.dragTarget || !Handles<DragHandler>(*pointer.dragTarget)) return;
  if (pointer.useDragThreshold && Distance(pointer.position, pointer.pressPosition) < dragThreshold) return;
  // Set before the call, so that a handler that moves the pointer doesn't begin the drag twice.
  pointer.isDragging = true;
  Send<DragHandler>(pointer.dragTarget, [&](auto& handler) { handler.OnBeginDrag(pointer); });
  if (pointer.pressed.Get() == pointer.dragTarget.Get()) return;
  // Another object is dragged, so the pressed one is released without a click.
  Send<PointerUpHandler>(
      pointer.pressed, [&](auto& handler) { handler.OnPointerUp(pointer); }, true);
  pointer.pressed = nullptr;
  pointer.clickTarget = nullptr;
}

void EventSystem::Release(int id, Vector2 position) {
  auto found = pointers.find(id);
  if (found == pointers.end()) return;
  found->second->position = position;
  // `End` compares this hit with the click target of the press, so it must be found at the place
  // of the release.
  found->second->hit = Under(*found->second);
  End(*found->second, true);
}

void EventSystem::Cancel(int id) {
  auto found = pointers.find(id);
  if (found != pointers.end()) End(*found->second, false);
}

// Replays a press at `start` but takes away its click. The whole way to `position` counts towards
// the drag threshold, so the drag may begin at once.
void EventSystem::Resume(int id, Vector2 start, Vector2 position) {
  Press(id, start);
  PointerEvent& pointer = *pointers[id];
  pointer.clickTarget = nullptr;
  pointer.position = position;
  BeginDragIfFarEnough(pointer);
  if (pointer.isDragging) Send<DragHandler>(pointer.dragTarget, [&](auto& handler) { handler.OnDrag(pointer); });
}

void EventSystem::End(PointerEvent& pointer, bool mayClick) {
  // A handler may end this pointer itself, for example by blocking all input. So `pressed` and `isDragging` are cleared
  // before the calls, and each handler is called only once.
  Ref<SceneObject> pressed = std::exchange(pointer.pressed, nullptr);
  Send<PointerUpHandler>(
      pressed, [&](auto& handler) { handler.OnPointerUp(pointer); }, true);
  // Pressing one button and releasing over another clicks neither.
  auto* clicked = mayClick ? FindHandler<PointerClickHandler>(pointer.hit) : nullptr;
  if (clicked && clicked == pointer.clickTarget.Get()) {
    // Noted before the handlers run, since a click may open another canvas, and
    // `IsMeantForLastScreen` has to compare with the one that was clicked.
    lastClick = {clicked->GetInParents<Canvas>(), pointer.position, Clock::Current().RealTime()};
    Send<PointerClickHandler>(clicked, [&](auto& handler) { handler.OnPointerClick(pointer); });
  }
  if (std::exchange(pointer.isDragging, false))
    Send<DragHandler>(
        pointer.dragTarget, [&](auto& handler) { handler.OnEndDrag(pointer); }, true);
  // The targets are cleared only after the calls, because handlers receive this event and may read
  // them.
  pointer.hit = pointer.clickTarget = pointer.dragTarget = nullptr;
  // A lifted finger is no longer over anything, while the mouse stays where it is.
  if (pointer.id != MousePointer) Hover(pointer, nullptr);
}

void EventSystem::Hover(PointerEvent& pointer, SceneObject* over) {
  auto* handler = FindHandler<PointerEnterHandler>(over);
  if (handler == pointer.entered.Get()) return;
  SceneObject* left = pointer.entered;
  // Updated before the calls, so that a handler that causes another hover starts from the new
  // state. The old object is told before the new one.
  pointer.entered = handler;
  Send<PointerEnterHandler>(
      left, [&](auto& each) { each.OnPointerExit(pointer); }, true);
  Send<PointerEnterHandler>(handler, [&](auto& each) { each.OnPointerEnter(pointer); });
}

void EventSystem::Scroll(Vector2 position, Vector2 delta) {
  // A temporary event leaves the mouse's stored press or drag untouched. With the mouse's id,
  // `Under` takes the exact hit and doesn't look for near controls.
  PointerEvent pointer;
  pointer.id = MousePointer;
  pointer.position = position;
  pointer.scrollDelta = delta;
  pointer.hit = Under(pointer);
  Send<ScrollHandler>(FindHandler<ScrollHandler>(pointer.hit), [&](auto& handler) { handler.OnScroll(pointer); });
}

void EventSystem::Submit() {
  Send<SubmitHandler>(selected, [](auto& handler) { handler.OnSubmit(); });
}

// A selected object whose typing handlers are all disabled doesn't count as typing.
bool EventSystem::IsTyping() const { return selected && Handles<TypingHandler>(*selected); }

void EventSystem::Type(const std::string& text) {
  Send<TypingHandler>(selected, [&](auto& handler) { handler.OnTyped(text); });
}

void EventSystem::PressEditKey(EditKey key) {
  Send<TypingHandler>(selected, [&](auto& handler) { handler.OnEditKey(key); });
}

void EventSystem::Select(SceneObject* object, PointerEvent* cause) {
  // While the handlers below run, `selecting` makes any further call return at once, so they can't
  // change the selection in the middle of a change.
  if (selecting || object == selected.Get()) return;
  selecting = true;
  SceneObject* before = selected;
  // Already set when `OnDeselect` is called, so that handlers see the new selection.
  selected = object;
  Send<SelectHandler>(before, [&](auto& handler) { handler.OnDeselect(cause); });
  Send<SelectHandler>(object, [](auto& handler) { handler.OnSelect(); });
  selecting = false;
}

}  // namespace Engine
