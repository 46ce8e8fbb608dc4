#pragma once
#include <utility>
#include <vector>

#include "engine/canvas/pointer_event.h"
#include "engine/component.h"
#include "engine/reactive_property.h"

namespace Tavi {

// Panels that report touches on them, in screen pixels.

class OnPanelClick : public Engine::Component,
                     public Engine::PointerDownHandler,
                     public Engine::PointerClickHandler,
                     public Engine::DragHandler {
 public:
  FIELDS(Engine::Component)
  Engine::Observable<Engine::Vector2> InputClick() const { return inputClick.AsObservable(); }

  void OnPointerDown(Engine::PointerEvent&) override { isDown = true; }
  void OnDrag(Engine::PointerEvent&) override { isDown = false; }
  void OnPointerClick(Engine::PointerEvent& event) override;

 private:
  Engine::Subject<Engine::Vector2> inputClick;
  bool isDown = false;
};

// Reports drags by a single finger. While several are down, it reports none.
class OnPanelSwipe : public Engine::Component,
                     public Engine::PointerDownHandler,
                     public Engine::PointerUpHandler,
                     public Engine::DragHandler {
 public:
  FIELDS(Engine::Component)
  Engine::Observable<Engine::Vector2> DragDelta() const { return dragDelta.AsObservable(); }
  Engine::Observable<Engine::Vector2> DragPosition() const { return dragPosition.AsObservable(); }
  Engine::ReactiveProperty<bool> IsInputting;

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnBeginDrag(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;

 private:
  bool IsOnly(const Engine::PointerEvent& event) const { return fingerIds == std::vector{event.id}; }

  Engine::Subject<Engine::Vector2> dragDelta, dragPosition;
  std::vector<int> fingerIds;
};

// Reports pinches and the mouse wheel: the position, and by how much the distance between two fingers has grown.
class OnPanelPinch : public Engine::Component,
                     public Engine::PointerDownHandler,
                     public Engine::PointerUpHandler,
                     public Engine::DragHandler,
                     public Engine::ScrollHandler {
 public:
  FIELDS(Engine::Component)
  using Change = std::pair<Engine::Vector2, float>;
  Engine::Observable<Change> Pinch() const { return pinch.AsObservable(); }

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;
  void OnScroll(Engine::PointerEvent& event) override;

 private:
  Engine::Subject<Change> pinch;
  // The event system updates these as long as their fingers are down.
  Engine::PointerEvent* eventDatas[2] = {};
};

}  // namespace Tavi
