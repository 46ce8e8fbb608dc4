/*
 * Computes the size and local position of a canvas object from its anchors, offset and size delta.
 * The setters store their values and call Place, which moves the object and, if its size has
 * changed, places the children too, so that changes travel down the tree. Layouts aren't arranged
 * here but only marked and queued.
 */
#include "engine/rect_transform.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/layout_queue.h"
#include "engine/scene_object.h"

namespace Engine {

// Without a parent rectangle the size is zero. The anchors then have no effect, and `sizeDelta` is
// the whole size.
Vector2 RectTransform::ParentSize() const {
  auto* parent = Object().Parent();
  return parent && parent->Rect() ? parent->Rect()->size : Vector2();
}

// The point from which `anchoredPosition` counts, in the parent's coordinates.
Vector2 RectTransform::AnchorPoint() const {
  auto* parent = Object().Parent();
  // The pivot chooses the point between the anchors: anchors at 0.2 and 0.6 with a pivot of 0.5
  // give a share of 0.4.
  Vector2 share = anchorMin + (anchorMax - anchorMin) * pivot;
  Vector2 corner = parent && parent->Rect() ? parent->Rect()->Rect().min : Vector2();
  return corner + ParentSize() * share;
}

void RectTransform::Place() {
  Vector2 newSize = ParentSize() * (anchorMax - anchorMin) + sizeDelta;
  Vector2 position = AnchorPoint() + anchoredPosition;
  auto& object = Object();
  if (object.localPosition.x != position.x || object.localPosition.y != position.y) {
    object.localPosition = {position.x, position.y, object.localPosition.z};
    object.PoseChanged();
  }
  // An unchanged size ends the walk down the tree here. Children are placed relative to this
  // object, so they move along with it.
  if (newSize.x == size.x && newSize.y == size.y) return;
  size = newSize;
  SizeChanged();
}

void RectTransform::SizeChanged() {
  MarkLayoutDirty();
  auto* parent = Object().Parent();
  if (parent && parent->Rect() && parent->Get<LayoutPlacer>()) parent->Rect()->MarkLayoutDirty();
  for (auto& component : Object().Components()) component->OnRectSizeChanged();
  for (auto* child : Object().Children())
    if (child->Rect()) child->Rect()->Place();
}

// Keeps the local position exactly as it was set, and only adapts the offset.
void RectTransform::PositionWritten() { anchoredPosition = Object().LocalPosition().XY() - AnchorPoint(); }

void RectTransform::MarkLayoutDirty() {
  // The flag keeps the object from being queued again before LayoutDone clears it.
  if (layoutIsDirty) return;
  layoutIsDirty = true;
  LayoutQueue::Current().Add(*this);
}

void RectTransform::SiblingsChanged() {
  auto* parent = Object().Parent();
  if (!parent) return;
  if (parent->Rect()) parent->Rect()->MarkLayoutDirty();
  Canvas::OrderChanged(*parent);
}

void RectTransform::ParentChanged() {
  Place();
  MarkLayoutDirty();
  SiblingsChanged();
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  anchorMin = min;
  anchorMax = max;
  Place();
}

void RectTransform::SetPivot(Vector2 value) {
  pivot = value;
  Place();
  // Needed even if the size is the same: a new pivot shifts the rectangle's corner, from which the
  // children's anchors count.
  SizeChanged();
}

void RectTransform::SetAnchoredPosition(Vector2 value) {
  anchoredPosition = value;
  Place();
}

void RectTransform::SetSizeDelta(Vector2 value) {
  sizeDelta = value;
  Place();
}

void RectTransform::Set(Vector2 newAnchorMin, Vector2 newAnchorMax, Vector2 newAnchoredPosition, Vector2 newSizeDelta) {
  anchorMin = newAnchorMin;
  anchorMax = newAnchorMax;
  anchoredPosition = newAnchoredPosition;
  sizeDelta = newSizeDelta;
  Place();
}

// Reverses the sum in Place. In a parent 200 wide with anchors at 0 and 1, a width of 150 needs a
// delta of -50.
void RectTransform::SetSize(Vector2 value) { SetSizeDelta(value - ParentSize() * (anchorMax - anchorMin)); }

void RectTransform::Stretch(Vector2 marginMin, Vector2 marginMax) {
  anchorMin = {0, 0};
  anchorMax = {1, 1};
  sizeDelta = Vector2() - marginMin - marginMax;
  // Margins of 10 and 30 in a width of 200 leave 160. With a pivot of 0.5, the offset is 5 - 15 =
  // -10, so the object reaches from 10 to 170.
  anchoredPosition = marginMin * (Vector2(1, 1) - pivot) - marginMax * pivot;
  Place();
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
  Engine::Rect rect = Rect();
  Vector2 min = rect.min, max = rect.Max();
  auto& object = Object();
  return {object.ToWorld(min), object.ToWorld({min.x, max.y}), object.ToWorld(max), object.ToWorld({max.x, min.y})};
}

Engine::Rect RectTransform::WorldRect() const {
  auto corners = WorldCorners();
  // Rotation can make any corner the outermost one, so all four are compared.
  Vector2 min = corners[0].XY(), max = min;
  for (auto& corner : corners) {
    min = {std::min(min.x, corner.x), std::min(min.y, corner.y)};
    max = {std::max(max.x, corner.x), std::max(max.y, corner.y)};
  }
  return {min, max - min};
}

}  // namespace Engine
