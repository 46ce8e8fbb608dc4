#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/canvas/pointer_event.h"

namespace Engine {

class Canvas;
class Graphic;

// Sends input to the components on the canvases: pointers, typing, selection and submission.
class EventSystem {
 public:
  static EventSystem& Current();

  // These call the handlers immediately. Afterwards, the pointer's `delta` is zero again, so that handlers which look
  // at several fingers count each movement only once.
  void Press(int pointer, Vector2 position, PointerButton button = PointerButton::Left);
  void Move(int pointer, Vector2 position);
  void Release(int pointer, Vector2 position);
  // Ends a pointer whose device has been switched off. Handlers still get `OnPointerUp` and `OnEndDrag`, but no click.
  void Cancel(int pointer);
  // Continues a pointer that is still down when its device is switched on again. It can go on dragging, but doesn't
  // click.
  void Resume(int pointer, Vector2 start, Vector2 position);
  void Scroll(Vector2 position, Vector2 delta);
  void Submit();
  // Whether the selected object takes typed text.
  bool IsTyping() const;
  void Type(const std::string& text);
  void PressEditKey(EditKey key);

  SceneObject* Selected() const { return selected; }
  // Does nothing while `OnSelect` or `OnDeselect` runs.
  void Select(SceneObject* object, PointerEvent* cause = nullptr);

  // In pixels.
  float DragThreshold() const { return dragThreshold; }
  void SetDragThreshold(float pixels) { dragThreshold = pixels; }

  // The topmost graphic at a point that takes pointers, or all of them, topmost first.
  Graphic* HitTest(Vector2 position) const;
  std::vector<Graphic*> HitTestAll(Vector2 position) const;

  const PointerEvent* Pointer(int id) const;
  Vector2 MousePosition() const { return Pointer(MousePointer) ? Pointer(MousePointer)->position : Vector2(); }

 private:
  void BeginDragIfFarEnough(PointerEvent& pointer);
  void Hover(PointerEvent& pointer, SceneObject* over);
  void End(PointerEvent& pointer, bool mayClick);
  void MoveSelection(PointerEvent& pointer);
  bool IsMeantForLastScreen(const PointerEvent& pointer) const;
  SceneObject* Under(const PointerEvent& pointer) const;

  struct Click {
    Ref<Canvas> canvas;
    Vector2 position;
    double time = -1;  // real time
  };

  std::map<int, std::unique_ptr<PointerEvent>> pointers;
  Click lastClick;
  Ref<SceneObject> selected;
  float dragThreshold = 10;
  bool selecting = false;
};

}  // namespace Engine
