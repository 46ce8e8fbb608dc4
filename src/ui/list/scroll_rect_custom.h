#pragma once
#include "engine/canvas/layout.h"
#include "engine/canvas/pointer_event.h"
#include "engine/canvas/scrollbar.h"
#include "engine/maths.h"
#include "engine/rect_transform.h"

namespace Tavi {

enum class MovementType { Unrestricted, Elastic, Clamped };
enum class ScrollbarVisibility { Permanent, AutoHide, AutoHideAndExpandViewport };

// Moves a content rect inside a viewport: by dragging, wheel, inertia, scrollbars or code. Pulled past its bounds, the
// content springs back.
class ScrollRectCustom : public Engine::Component,
                         public Engine::DragHandler,
                         public Engine::PotentialDragHandler,
                         public Engine::ScrollHandler,
                         public Engine::LayoutSizes,
                         public Engine::LayoutPlacer,
                         public Engine::LayoutListener {
 public:
  FIELDS(Engine::Component, content, viewport, horizontal, vertical, fitsUpTo, movementType, elasticity, inertia,
         decelerationRate, scrollSensitivity, horizontalScrollbar, verticalScrollbar, horizontalScrollbarVisibility,
         verticalScrollbarVisibility, horizontalScrollbarSpacing, verticalScrollbarSpacing)
  static constexpr int LateOrder = -30;

  Engine::RectTransform* Content() const { return content; }
  void SetContent(Engine::RectTransform* rect) { content = rect; }
  // The component's own rect when none is set.
  Engine::RectTransform& Viewport() const;
  void SetViewport(Engine::RectTransform* rect) { viewport = rect; }

  bool horizontal = true, vertical = true;
  float fitsUpTo = 0;  // in a layout, as high as its content up to this height; 0: as high as it is
  MovementType movementType = MovementType::Elastic;
  float elasticity = 0.1f;
  bool inertia = true;
  float decelerationRate = 0.135f, scrollSensitivity = 1;

  Engine::Vector2 Velocity() const { return velocity; }
  void SetVelocity(Engine::Vector2 value) { velocity = value; }
  void StopMovement() { velocity = {}; }
  // From (0, 0) at the content's lower left to (1, 1).
  Engine::Vector2 NormalizedPosition();
  void SetNormalizedPosition(float value, int axis);
  Engine::Observable<Engine::Vector2> ValueChanged() const { return valueChanged.AsObservable(); }

  virtual void SetContentAnchoredPosition(Engine::Vector2 position);
  // A running drag goes on from the moved content.
  void AddContentAnchoredPosition(Engine::Vector2 delta);
  // The running drag moves the content no more.
  void EndDrag() { dragging = false; }

  void OnPotentialDrag(Engine::PointerEvent& event) override;
  void OnBeginDrag(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;
  void OnEndDrag(Engine::PointerEvent& event) override;
  void OnScroll(Engine::PointerEvent& event) override;

  float PreferredSize(int axis) override;
  void OnBeforeLayout() override;
  void PlaceAlong(int axis) override;
  void OnAfterLayout() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 private:
  // One scrollbar with what its own axis needs to know of it.
  struct Bar {
    Engine::Scrollbar* scrollbar;
    ScrollbarVisibility visibility;
    float spacing;
  };
  Bar BarOf(int axis) const;
  bool IsEnabledAlong(int axis) const { return axis ? vertical : horizontal; }
  bool NeedsScrolling(int axis) const;

  void EnsureLayout();
  void UpdateBounds();
  Engine::Vector2 CalculateOffset(Engine::Vector2 delta) const;
  float MoveAlong(int axis, float position, float offset, float deltaTime);
  void UpdateScrollbars(Engine::Vector2 offset);
  void UpdateScrollbarVisibility();
  void StretchScrollbar(int axis);
  bool HasChanged() const;
  void Remember();
  Engine::Vector2 PointIn(Engine::Vector2 screenPoint) const;

  Engine::Ref<Engine::RectTransform> content, viewport;
  Engine::Ref<Engine::Scrollbar> horizontalScrollbar, verticalScrollbar;
  ScrollbarVisibility horizontalScrollbarVisibility{}, verticalScrollbarVisibility{};
  float horizontalScrollbarSpacing = 0, verticalScrollbarSpacing = 0;

  Engine::Vector2 pointerStart, contentStart, velocity, previousPosition;
  Engine::Rect contentBounds, viewBounds, previousContentBounds, previousViewBounds;
  int finger = 0;  // that drags: the last one that began to
  bool dragging = false, layoutWasBuilt = false;
  bool expands[2] = {};
  float thickness[2] = {};  // of the scrollbar along that axis
  Engine::Subject<Engine::Vector2> valueChanged;
  Engine::SubscriptionSet scrollbarEvents;
};

}  // namespace Tavi
