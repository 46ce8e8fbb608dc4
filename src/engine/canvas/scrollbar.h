#pragma once
#include "engine/canvas/selectable.h"

namespace Engine {

enum class ScrollbarDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// A handle on a track. `value` says where the view is, and `size` how much of the whole it shows.
class Scrollbar : public Selectable, public DragHandler, public PotentialDragHandler {
 public:
  FIELDS(Selectable, handle, direction, value, size)

  float Value() const { return value; }
  // Fires `ValueChanged` if that changes the value.
  void SetValue(float newValue);
  float Size() const { return size; }
  void SetSize(float newSize);
  Observable<float> ValueChanged() const { return valueChanged.AsObservable(); }

  void OnPotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnMadeForField() override;

 protected:
  void OnCreate() override { Show(); }

 private:
  bool IsVertical() const { return direction >= ScrollbarDirection::BottomToTop; }
  bool IsReversed() const {
    return direction == ScrollbarDirection::RightToLeft || direction == ScrollbarDirection::TopToBottom;
  }
  void Follow(Vector2 screenPoint);
  void Show();

  Ref<SceneObject> handle;
  ScrollbarDirection direction = ScrollbarDirection::LeftToRight;
  float value = 0, size = 0.2f;
  Subject<float> valueChanged;
};

// Lets the player choose a value between two limits.
class Slider : public Selectable, public DragHandler, public PotentialDragHandler {
 public:
  FIELDS(Selectable, handle, fill, minValue, maxValue, value, wholeNumbers)

  float Value() const { return value; }
  // Clamps the value to the limits, and fires `Changed` if that changes it.
  void SetValue(float newValue);
  void SetValueSilently(float newValue);
  void SetRange(float newMin, float newMax);
  // Starts with the current value, and then fires for each change.
  Observable<float> Changed() const;

  void OnPotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnMadeForField() override;

 protected:
  void OnCreate() override { Show(); }

 private:
  void Follow(Vector2 screenPoint);
  void Show();

  Ref<SceneObject> handle, fill;
  float minValue = 0, maxValue = 1, value = 0;
  bool wholeNumbers = false;
  Subject<float> changed;
};

}  // namespace Engine
