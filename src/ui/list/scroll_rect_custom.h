#pragma once
#include "engine/canvas/layout.h"
#include "engine/canvas/pointer_event.h"
#include "engine/canvas/scrollbar.h"
#include "engine/maths.h"
#include "engine/rect_transform.h"

namespace Tavi {

enum class MovementType { Unrestricted, Elastic, Clamped };
enum class ScrollbarVisibility { Permanent, AutoHide, AutoHideAndExpandViewport };

// Moves a content rect inside a viewport: by dragging, mouse wheel, inertia, scrollbars or code. Content that is pulled
// past its end springs back.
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
  // The component's own rect if no viewport is set.
  Engine::RectTransform& Viewport() const;
  void SetViewport(Engine::RectTransform* rect) { viewport = rect; }

  bool horizontal = true, vertical = true;
  float fitsUpTo = 0;  // if above 0: a layout makes this as high as its content, up to this height
  MovementType movementType = MovementType::Elastic;
  float elasticity = 0.1f;
  bool inertia = true;
  float decelerationRate = 0.135f, scrollSensitivity = 1;

  Engine::Vector2 Velocity() const { return velocity; }
  void SetVelocity(Engine::Vector2 value) { velocity = value; }
  void StopMovement() { velocity = {}; }
  // (0, 0) shows the content's lower left corner, (1, 1) its upper right one.
  Engine::Vector2 NormalizedPosition();
  void SetNormalizedPosition(float value, int axis);
  Engine::Observable<Engine::Vector2> ValueChanged() const { return valueChanged.AsObservable(); }

  virtual void SetContentAnchoredPosition(Engine::Vector2 position);
  // Also works during a drag, which goes on from there.
  void AddContentAnchoredPosition(Engine::Vector2 delta);
  // From now on, the current drag has no effect.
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
  // The scrollbar of an axis, with its settings.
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
  int finger = 0;  // the one that drags; if there are several, the last to begin
  bool dragging = false, layoutWasBuilt = false;
  bool expands[2] = {};
  float thickness[2] = {};  // of each axis's scrollbar
  Engine::Subject<Engine::Vector2> valueChanged;
  Engine::SubscriptionSet scrollbarEvents;
};

}  // namespace Tavi
