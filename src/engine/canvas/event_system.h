#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/canvas/pointer_event.h"

namespace Engine {

class Graphic;

// Brings pointers, selection and submission to the components on the canvases.
class EventSystem {
 public:
  static EventSystem& Current();

  // Once a finger: its state in this frame. Events are sent inside the call; afterwards its delta is zero again, so
  // that the next finger's handlers see only what is new.
  void Press(int pointer, Vector2 position, PointerButton button = PointerButton::Left);
  void Move(int pointer, Vector2 position);
  void Release(int pointer, Vector2 position);
  // The device is gone: `up` and the drag's end still come, a click doesn't.
  void Cancel(int pointer);
  // The device is back, and the pointer still down: what it drags goes on, but nothing gets clicked.
  void Resume(int pointer, Vector2 start, Vector2 position);
  void Scroll(Vector2 position, Vector2 delta);
  void Submit();
  // Whether what is selected wants to be typed into.
  bool IsTyping() const;
  void Type(const std::string& text);
  void PressEditKey(EditKey key);

  SceneObject* Selected() const { return selected; }
  // Refused while a select or deselect handler runs.
  void Select(SceneObject* object, PointerEvent* cause = nullptr);

  // In pixels.
  float DragThreshold() const { return dragThreshold; }
  void SetDragThreshold(float pixels) { dragThreshold = pixels; }

  // The topmost graphic under a point that takes pointers, or all of them, topmost first.
  Graphic* HitTest(Vector2 position) const;
  std::vector<Graphic*> HitTestAll(Vector2 position) const;

  const PointerEvent* Pointer(int id) const;
  Vector2 MousePosition() const { return Pointer(MousePointer) ? Pointer(MousePointer)->position : Vector2(); }

 private:
  void BeginDragIfFarEnough(PointerEvent& pointer);
  void Hover(PointerEvent& pointer, SceneObject* over);
  void End(PointerEvent& pointer, bool mayClick);
  void MoveSelection(PointerEvent& pointer);
  SceneObject* Under(const PointerEvent& pointer) const;

  std::map<int, std::unique_ptr<PointerEvent>> pointers;
  Ref<SceneObject> selected;
  float dragThreshold = 10;
  bool selecting = false;
};

}  // namespace Engine
