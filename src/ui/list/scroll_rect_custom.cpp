/*
 * Scrolls a content rect behind a viewport, with axis 0 for horizontal and 1 for vertical
 * throughout. Drag and wheel events place the content at once, while OnLateUpdate adds springing
 * and inertia, then updates the scrollbars and tells listeners if something changed. The steps
 * share viewBounds and contentBounds, both in the viewport's local space, so UpdateBounds has to
 * run again after either rect moves or changes size. In a layout, OnBeforeLayout collects what
 * PlaceAlong needs to make room for scrollbars, and OnAfterLayout stores the outcome as the state
 * that later frames are compared with.
 */
#include "ui/list/scroll_rect_custom.h"

#include <cmath>

#include "engine/clock.h"
#include "engine/scene_object.h"
#include "engine/spring.h"

namespace Tavi {

using Engine::Rect;
using Engine::RectTransform;
using Engine::Vector2;

namespace {

// The rect's bounds in another object's local space.
Rect BoundsIn(const Engine::SceneObject& space, const RectTransform& rect) {
  Vector2 min{INFINITY, INFINITY}, max{-INFINITY, -INFINITY};
  for (auto& corner : rect.WorldCorners()) {
    Vector2 local = space.ToLocal(corner).XY();
    min = {std::min(min.x, local.x), std::min(min.y, local.y)};
    max = {std::max(max.x, local.x), std::max(max.y, local.y)};
  }
  return {min, max - min};
}

// Beyond its end, the content only moves a part of the way that the finger does.
float RubberDelta(float overStretching, float viewSize) {
  // A pull of 100 in a view of 100 gives a share of 1 - 1 / 1.55, so a result of about 35. However
  // far the pull goes, the result stays within viewSize.
  float share = 1 - 1 / (std::fabs(overStretching) * 0.55f / viewSize + 1);
  return std::copysign(share * viewSize, overStretching);
}

}  // namespace

RectTransform& ScrollRectCustom::Viewport() const { return viewport ? *viewport : *Object().Rect(); }

ScrollRectCustom::Bar ScrollRectCustom::BarOf(int axis) const {
  if (axis) return {verticalScrollbar, verticalScrollbarVisibility, verticalScrollbarSpacing};
  return {horizontalScrollbar, horizontalScrollbarVisibility, horizontalScrollbarSpacing};
}

// ---------- bounds ----------

void ScrollRectCustom::EnsureLayout() {
  // OnDisable resets the flag, so the first frame after enabling again also starts from a finished
  // layout.
  if (!layoutWasBuilt) Engine::Layout::Update();
}

void ScrollRectCustom::UpdateBounds() {
  viewBounds = Viewport().Rect();
  if (!content) return;
  contentBounds = BoundsIn(Viewport().Object(), *content);
  // Content that is smaller than the view counts as if it filled it.
  for (int axis : {0, 1}) {
    float excess = viewBounds.size[axis] - contentBounds.size[axis];
    if (excess <= 0) continue;
    // The added size is split by the pivot. With a view of 100, content of 40 and a vertical pivot
    // of 1, excess is 60 and the center moves down by 30, which leaves the upper edge where it
    // was.
    float center = contentBounds.Center()[axis] - excess * (content->Pivot()[axis] - 0.5f);
    contentBounds.size[axis] = viewBounds.size[axis];
    contentBounds.min[axis] = center - viewBounds.size[axis] / 2;
  }
}

// Returns the correction that brings the content's edge back to the view's after a move by delta,
// or zero while the view is covered. If the left edge would be at 5 and the view starts at 0,
// offset.x is -5.
Vector2 ScrollRectCustom::CalculateOffset(Vector2 delta) const {
  if (movementType == MovementType::Unrestricted) return {};
  Vector2 contentMin = contentBounds.min + delta, contentMax = contentBounds.Max() + delta, offset;
  Vector2 viewMin = viewBounds.min, viewMax = viewBounds.Max();
  if (horizontal) {
    if (viewMin.x - contentMin.x < -0.001f)
      offset.x = viewMin.x - contentMin.x;
    else if (viewMax.x - contentMax.x > 0.001f)
      offset.x = viewMax.x - contentMax.x;
  }
  if (vertical) {
    if (viewMax.y - contentMax.y > 0.001f)
      offset.y = viewMax.y - contentMax.y;
    else if (viewMin.y - contentMin.y < -0.001f)
      offset.y = viewMin.y - contentMin.y;
  }
  return offset;
}

// ---------- dragging ----------

Vector2 ScrollRectCustom::PointIn(Vector2 screenPoint) const { return Viewport().Object().ToLocal(screenPoint).XY(); }

void ScrollRectCustom::OnPotentialDrag(Engine::PointerEvent& event) {
  if (event.button == Engine::PointerButton::Left) velocity = {};
}

void ScrollRectCustom::OnBeginDrag(Engine::PointerEvent& event) {
  if (event.button != Engine::PointerButton::Left || !IsPresent() || !content) return;
  UpdateBounds();
  pointerStart = PointIn(event.position);
  contentStart = content->AnchoredPosition();
  finger = event.id;
  dragging = true;
}

void ScrollRectCustom::OnDrag(Engine::PointerEvent& event) {
  if (event.id != finger || !dragging || !content) return;
  UpdateBounds();
  // Counting from the start of the drag, not from the last event, lets the content meet the finger
  // again when it comes back from beyond an end.
  Vector2 position = contentStart + PointIn(event.position) - pointerStart;
  Vector2 offset = CalculateOffset(position - content->AnchoredPosition());
  // This puts the content exactly at its end, and the elastic case then lets it out again by the
  // damped amount. For a pull 100 too far in a view of 100, offset is -100 and the content stays
  // about 35 past its end.
  position += offset;
  if (movementType == MovementType::Elastic)
    for (int axis : {0, 1})
      if (offset[axis] != 0) position[axis] -= RubberDelta(offset[axis], viewBounds.size[axis]);
  SetContentAnchoredPosition(position);
}

void ScrollRectCustom::OnEndDrag(Engine::PointerEvent& event) {
  // The velocity is kept, so that OnLateUpdate can let the content glide on.
  if (event.id == finger) dragging = false;
}

void ScrollRectCustom::OnScroll(Engine::PointerEvent& event) {
  if (!IsPresent() || !content) return;
  UpdateBounds();
  Vector2 delta{event.scrollDelta.x, -event.scrollDelta.y};
  if (vertical && !horizontal) {
    // With one free axis, the stronger wheel direction drives it, so a sideways wheel also scrolls
    // a vertical list.
    if (std::fabs(delta.x) > std::fabs(delta.y)) delta.y = delta.x;
    delta.x = 0;
  }
  if (horizontal && !vertical) {
    if (std::fabs(delta.y) > std::fabs(delta.x)) delta.x = delta.y;
    delta.y = 0;
  }
  Vector2 position = content->AnchoredPosition() + delta * scrollSensitivity;
  if (movementType == MovementType::Clamped) position += CalculateOffset(position - content->AnchoredPosition());
  SetContentAnchoredPosition(position);
  UpdateBounds();
}

// Needs content to be set. A locked axis keeps its coordinate, whatever the caller asks for.
void ScrollRectCustom::SetContentAnchoredPosition(Vector2 position) {
  Vector2 current = content->AnchoredPosition();
  if (!horizontal) position.x = current.x;
  if (!vertical) position.y = current.y;
  if (position == current) return;
  content->SetAnchoredPosition(position);
  UpdateBounds();
}

void ScrollRectCustom::AddContentAnchoredPosition(Vector2 delta) {
  SetContentAnchoredPosition(content->AnchoredPosition() + delta);
  if (!dragging) return;
  // Moving the start along keeps the next OnDrag from undoing the shift, and moving
  // previousPosition along keeps OnLateUpdate from taking the shift for finger speed.
  contentStart += delta;
  previousPosition += delta;
}

// ---------- the frame ----------

float ScrollRectCustom::MoveAlong(int axis, float position, float offset, float deltaTime) {
  float& speed = velocity[axis];
  if (movementType == MovementType::Elastic && offset != 0) {
    position = Engine::SpringTowards(position, position + offset, speed, elasticity, deltaTime);
    if (std::fabs(speed) < 1) speed = 0;
  } else if (inertia) {
    // The power makes the slowdown independent of the frame rate: at a rate of 0.135, a speed of
    // 1000 is down to 135 after one second, in however many frames.
    speed *= std::pow(decelerationRate, deltaTime);
    if (std::fabs(speed) < 1) speed = 0;
    position += speed * deltaTime;
  } else {
    speed = 0;
  }
  return position;
}

void ScrollRectCustom::OnLateUpdate() {
  if (!content) return;
  EnsureLayout();
  UpdateBounds();
  // Unscaled time keeps the content moving while the game's clock is slowed or paused. The tests
  // for more than 0 below also protect the division by it.
  float deltaTime = Engine::Clock::Current().UnscaledDeltaTime();
  Vector2 offset = CalculateOffset({});
  if (deltaTime > 0 && !dragging && (offset != Vector2() || velocity != Vector2())) {
    Vector2 position = content->AnchoredPosition();
    for (int axis : {0, 1}) position[axis] = MoveAlong(axis, position[axis], offset[axis], deltaTime);
    if (movementType == MovementType::Clamped) {
      Vector2 back = CalculateOffset(position - content->AnchoredPosition());
      position += back;
      if (back != Vector2()) velocity = {};
    }
    SetContentAnchoredPosition(position);
  }
  if (deltaTime > 0 && dragging && inertia) {
    Vector2 now = (content->AnchoredPosition() - previousPosition) / deltaTime;
    // Blends toward the latest speed, by a fifth in a frame of 0.02 seconds, so that a single
    // jerky frame before the release doesn't decide the glide alone.
    velocity = Engine::Lerp(velocity, now, deltaTime * 10);
  }
  if (HasChanged()) {
    UpdateScrollbars(offset);
    valueChanged.OnNext(NormalizedPosition());
    Remember();
  }
  UpdateScrollbarVisibility();
}

bool ScrollRectCustom::HasChanged() const {
  return viewBounds != previousViewBounds || contentBounds != previousContentBounds ||
         content->AnchoredPosition() != previousPosition;
}

void ScrollRectCustom::Remember() {
  previousPosition = content ? content->AnchoredPosition() : Vector2();
  previousViewBounds = viewBounds;
  previousContentBounds = contentBounds;
}

// ---------- the position as a share ----------

Vector2 ScrollRectCustom::NormalizedPosition() {
  UpdateBounds();
  Vector2 share;
  for (int axis : {0, 1}) {
    float excess = contentBounds.size[axis] - viewBounds.size[axis],
          before = viewBounds.min[axis] - contentBounds.min[axis];
    // Content of 300 in a view of 100 has an excess of 200; with 50 of it hidden before the view,
    // the share is 0.25. Past an end, the share leaves the range from 0 to 1.
    share[axis] = excess > 0 ? before / excess : before > 0 ? 1 : 0;
  }
  return share;
}

void ScrollRectCustom::SetNormalizedPosition(float value, int axis) {
  if (!content) return;
  EnsureLayout();
  UpdateBounds();
  float excess = contentBounds.size[axis] - viewBounds.size[axis];
  Engine::Vector3 local = content->Object().LocalPosition();
  // The inverse of NormalizedPosition: for 0.25 of an excess of 200, the content's lower edge goes
  // 50 below the view's.
  float target = local[axis] + viewBounds.min[axis] - value * excess - contentBounds.min[axis];
  // A value that only restates the current place ends here, because going on would zero the
  // velocity and stop a glide.
  if (std::fabs(target - local[axis]) <= 0.01f) return;
  local[axis] = target;
  content->Object().SetLocalPosition(local);
  velocity[axis] = 0;
  UpdateBounds();
}

// ---------- scrollbars ----------

bool ScrollRectCustom::NeedsScrolling(int axis) const {
  return contentBounds.size[axis] > viewBounds.size[axis] + 0.01f;
}

void ScrollRectCustom::UpdateScrollbars(Vector2 offset) {
  Vector2 share = NormalizedPosition();
  for (int axis : {0, 1}) {
    auto* bar = BarOf(axis).scrollbar;
    if (!bar) continue;
    float size = contentBounds.size[axis];
    // Pulling past an end shortens the handle: a view of 100, content of 400 and an offset of 20
    // give 0.2 instead of 0.25.
    bar->SetSize(size > 0 ? Engine::Clamp01((viewBounds.size[axis] - std::fabs(offset[axis])) / size) : 1);
    bar->SetValue(share[axis]);
  }
}

void ScrollRectCustom::UpdateScrollbarVisibility() {
  for (int axis : {0, 1}) {
    auto bar = BarOf(axis);
    if (!bar.scrollbar) continue;
    bool permanent = bar.visibility == ScrollbarVisibility::Permanent;
    bar.scrollbar->Object().SetActive(permanent ? IsEnabledAlong(axis) : NeedsScrolling(axis));
  }
}

void ScrollRectCustom::OnEnable() {
  for (int axis : {0, 1})
    if (auto* bar = BarOf(axis).scrollbar)
      bar->ValueChanged()
          .Subscribe([this, axis](float value) { SetNormalizedPosition(value, axis); })
          .AddTo(scrollbarEvents);
  if (auto* rect = Object().Rect()) rect->MarkLayoutDirty();
}

void ScrollRectCustom::OnDisable() {
  // Without this, enabling again would subscribe to the same scrollbars a second time.
  scrollbarEvents.Clear();
  dragging = false;
  velocity = {};
  layoutWasBuilt = false;
}

// ---------- layout ----------

float ScrollRectCustom::PreferredSize(int axis) {
  if (axis == 0 || fitsUpTo <= 0 || !content) return -1;
  // With fitsUpTo at 500, content 320 high gives 320 and content 800 high gives 500.
  return std::min(Engine::Layout::PreferredSize(content->Object(), axis), fitsUpTo);
}

void ScrollRectCustom::OnBeforeLayout() {
  auto isOwnChild = [this](const Engine::Component* part) { return !part || part->Object().Parent() == &Object(); };
  bool allAreChildren =
      viewport && isOwnChild(viewport) && isOwnChild(horizontalScrollbar) && isOwnChild(verticalScrollbar);
  for (int axis : {0, 1}) {
    auto bar = BarOf(axis);
    // Only true if a viewport has been set, which is why PlaceAlong can use it without a test of
    // its own.
    expands[axis] = bar.scrollbar && allAreChildren && bar.visibility == ScrollbarVisibility::AutoHideAndExpandViewport;
    thickness[axis] = bar.scrollbar ? bar.scrollbar->Object().Rect()->Size()[1 - axis] : 0;
  }
}

// Shrinks the viewport to make room for scrollbars that only show when they are needed.
void ScrollRectCustom::PlaceAlong(int axis) {
  if (!content || (!expands[0] && !expands[1])) return;
  // Starts from the full size, so that a scrollbar that is no longer needed gives its room back.
  if (axis == 0) viewport->Stretch();
  UpdateBounds();
  // The room for one bar can make the other one necessary, hence the new bounds after each change
  // and the test of both bars in each call.
  for (int along : {1, 0}) {
    if (!expands[along] || !NeedsScrolling(along)) continue;
    float room = thickness[along] + BarOf(along).spacing;
    Vector2 size = viewport->SizeDelta(), position = viewport->AnchoredPosition();
    int across = 1 - along;
    if (size[across] == -room) continue;
    size[across] = -room;
    // Keeps the left and upper edges in place. With a pivot of 0.5 and a room of 20, x moves by
    // -10 while the width drops by 20, so only the right edge comes in.
    position[across] = (across ? 1 - viewport->Pivot().y : -viewport->Pivot().x) * room;
    viewport->Set({0, 0}, {1, 1}, position, size);
    UpdateBounds();
  }
  StretchScrollbar(axis);
}

void ScrollRectCustom::StretchScrollbar(int axis) {
  auto* bar = BarOf(axis).scrollbar;
  int other = 1 - axis;
  if (!bar || !expands[other]) return;
  auto& rect = *bar->Object().Rect();
  // Ends the bar short of the corner while the other bar is needed.
  float room = NeedsScrolling(other) ? thickness[other] + BarOf(other).spacing : 0;
  Vector2 min = rect.AnchorMin(), max = rect.AnchorMax(), position = rect.AnchoredPosition(), size = rect.SizeDelta();
  min[axis] = 0;
  max[axis] = 1;
  size[axis] = -room;
  position[axis] = axis ? (1 - rect.Pivot().y) * room : -rect.Pivot().x * room;
  rect.Set(min, max, position, size);
}

void ScrollRectCustom::OnAfterLayout() {
  UpdateBounds();
  UpdateScrollbars({});
  // Keeps the next OnLateUpdate from reporting the layout's own changes through valueChanged.
  Remember();
  layoutWasBuilt = true;
}

}  // namespace Tavi
