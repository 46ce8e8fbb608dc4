#pragma once
#include <string>

#include "engine/maths.h"
#include "engine/ref.h"

namespace Engine {

class SceneObject;

// The mouse hovers also when no button is down; fingers count from 0.
inline constexpr int MousePointer = -1;

enum class PointerButton { Left, Right, Middle };

// One finger or mouse button, from its press to its release. The record is the same for all events in between, so
// handlers may keep its address while the finger is down.
struct PointerEvent {
  int id = 0;
  PointerButton button = PointerButton::Left;
  Vector2 position, delta, pressPosition, scrollDelta;
  double pressTime = 0;  // real time
  bool isDragging = false;
  // A potential-drag handler clears it to have the drag begin without the threshold.
  bool useDragThreshold = true;

  Ref<SceneObject> hit;      // the graphic under the pointer
  Ref<SceneObject> pressed;  // has heard the press
  Ref<SceneObject> clickTarget, dragTarget, entered;
};

// What components implement to hear of pointers. The nearest ancestor of the hit graphic (itself included) with a
// handler that is enabled gets the event; each kind is sought on its own.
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
  // With the press that took the selection away, if it was one.
  virtual void OnDeselect(PointerEvent*) = 0;
};
class SubmitHandler {
 public:
  virtual void OnSubmit() = 0;
};

enum class EditKey { Backspace, Delete, Left, Right, Home, End };

// Typing goes to the selected object.
class TypingHandler {
 public:
  virtual void OnTyped(const std::string& text) = 0;
  virtual void OnEditKey(EditKey key) = 0;
};

}  // namespace Engine
