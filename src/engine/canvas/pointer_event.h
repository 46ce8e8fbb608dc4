#pragma once
#include <string>

#include "engine/maths.h"
#include "engine/ref.h"

namespace Engine {

class SceneObject;

// The `id` of the mouse, which also hovers while no button is down. Fingers have the ids that the system gives them.
inline constexpr int MousePointer = -1;

enum class PointerButton { Left, Right, Middle };

// A finger or a mouse button, from press to release. All events in between get the same record, so handlers may keep
// its address while the finger is down.
struct PointerEvent {
  int id = 0;
  PointerButton button = PointerButton::Left;
  Vector2 position, delta, pressPosition, scrollDelta;
  double pressTime = 0;  // real time
  bool isDragging = false;
  // `OnPotentialDrag` can clear it, so that the drag starts at the slightest movement.
  bool useDragThreshold = true;

  Ref<SceneObject> hit;      // the graphic under the pointer
  Ref<SceneObject> pressed;  // gets `OnPointerUp`
  Ref<SceneObject> clickTarget, dragTarget, entered;
};

// Components implement these to react to pointers. Each kind of event goes to the nearest object with an enabled
// handler for it: the hit graphic's own, or one of its ancestors.
class PointerDownHandler {
 public:
  virtual void OnPointerDown(PointerEvent&) = 0;
};
class PointerUpHandler {
 public:
  virtual void OnPointerUp(PointerEvent&) = 0;
};
class PointerClickHandler {
 public:
  virtual void OnPointerClick(PointerEvent&) = 0;
};
class PointerEnterHandler {
 public:
  virtual void OnPointerEnter(PointerEvent&) = 0;
  virtual void OnPointerExit(PointerEvent&) = 0;
};
class PotentialDragHandler {
 public:
  virtual void OnPotentialDrag(PointerEvent&) = 0;
};
class DragHandler {
 public:
  virtual void OnBeginDrag(PointerEvent&) {}
  virtual void OnDrag(PointerEvent&) = 0;
  virtual void OnEndDrag(PointerEvent&) {}
};
class ScrollHandler {
 public:
  virtual void OnScroll(PointerEvent&) = 0;
};
class SelectHandler {
 public:
  virtual void OnSelect() = 0;
  // Gets the press that took the selection away, or null if it was something else.
  virtual void OnDeselect(PointerEvent*) = 0;
};
class SubmitHandler {
 public:
  virtual void OnSubmit() = 0;
};

enum class EditKey { Backspace, Delete, Left, Right, Home, End };

// Gets what is typed while its object is selected.
class TypingHandler {
 public:
  virtual void OnTyped(const std::string& text) = 0;
  virtual void OnEditKey(EditKey key) = 0;
};

}  // namespace Engine
