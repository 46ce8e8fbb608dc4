/*
 * Measures and places the children of stacks, wrapping columns and grids, one axis at a time: 0 is
 * horizontal, 1 vertical. Each layout uses the same sums for its preferred size and for its
 * placing, so that the two agree. All positions go through `Put`, which turns a distance from the
 * left or top into anchors and offsets.
 */
#include "engine/canvas/stack.h"

#include <algorithm>

#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

float WantedSize(const SceneObject& child, int axis) {
  float wanted = Layout::PreferredSize(child, axis);
  return wanted < 0 ? child.Rect()->Size()[axis] : wanted;
}

}  // namespace

std::vector<SceneObject*> LayoutGroup::Placed() const {
  std::vector<SceneObject*> placed;
  for (auto* child : Object().Children()) {
    if (!child->Rect() || !child->IsActiveSelf() || child->IsDoomed()) continue;
    auto* element = child->Get<LayoutElement>();
    if (!element || !element->IgnoresLayout()) placed.push_back(child);
  }
  return placed;
}

float LayoutGroup::Inner(int axis) const { return Object().Rect()->Size()[axis] - Padding(axis); }

float LayoutGroup::AlignedStart(int axis, float room, float size) const {
  // Vertical alignment is turned round, because 1 means top but the distance is counted from the
  // top. With 100 of room and a size of 40, an alignment of 1 adds 0 to the padding, and 0 adds
  // 60.
  float share = axis ? 1 - alignment.y : alignment.x;
  return LeadingPadding(axis) + (room - size) * share;
}

void LayoutGroup::Put(SceneObject& child, int axis, float start, float size) {
  auto& rect = *child.Rect();
  Vector2 min = rect.AnchorMin(), max = rect.AnchorMax(), delta = rect.SizeDelta(), at = rect.AnchoredPosition();
  // Both anchors meet at the left edge or the top edge, so the size delta is the size itself. The
  // other axis keeps its values.
  min[axis] = max[axis] = float(axis);
  delta[axis] = size;
  // The position is that of the pivot, and up is positive: start 10, size 40 and pivot 0.5 give 30
  // horizontally and -30 vertically.
  at[axis] = axis ? -start - size * (1 - rect.Pivot().y) : start + size * rect.Pivot().x;
  rect.Set(min, max, at, delta);
}

float StackLayout::Total(int axis) const {
  float total = 0, largest = 0;
  auto children = Placed();
  for (auto* child : children) {
    float size = WantedSize(*child, axis);
    total += size;
    largest = std::max(largest, size);
  }
  if (axis != Axis()) return largest;
  // There is one gap fewer than children. The `max` keeps an empty stack at 0 instead of minus one
  // gap.
  return total + spacing * float(std::max<int>(0, int(children.size()) - 1));
}

float StackLayout::PreferredSize(int axis) { return Total(axis) + Padding(axis); }

void StackLayout::PlaceAlong(int axis) {
  auto children = Placed();
  if (axis != Axis()) {
    for (auto* child : children) {
      float size = stretch ? Inner(axis) : WantedSize(*child, axis);
      Put(*child, axis, AlignedStart(axis, Inner(axis), size), size);
    }
    return;
  }
  float flexible = 0;
  for (auto* child : children) flexible += std::max(0.f, Layout::FlexibleSize(*child, axis));
  float left = Inner(axis) - Total(axis);
  // Alignment only matters if no child takes up the spare room.
  float at = flexible > 0 && left > 0 ? LeadingPadding(axis) : AlignedStart(axis, Inner(axis), Total(axis));
  for (auto* child : children) {
    float size = WantedSize(*child, axis);
    // Spare room is shared by weight: 100 left over for weights 1 and 3 adds 25 and 75. If the
    // children need more than there is, they keep their sizes and overflow.
    if (flexible > 0 && left > 0) size += left * std::max(0.f, Layout::FlexibleSize(*child, axis)) / flexible;
    Put(*child, axis, at, size);
    at += size + spacing;
  }
}

std::vector<ColumnLayout::Place> ColumnLayout::Places(Vector2& total) const {
  std::vector<Place> places;
  float room = Inner(1);
  Vector2 pen;
  float columnWidth = 0;
  for (auto* child : Placed()) {
    Vector2 size{WantedSize(*child, 0), WantedSize(*child, 1)};
    // The first child of a column stays even if it is higher than the room, or it would leave an
    // empty column behind.
    if (pen.y > 0 && pen.y + size.y > room) {
      pen = {pen.x + columnWidth + spacing.x, 0};
      columnWidth = 0;
    }
    places.push_back({child, pen, size});
    pen.y += size.y + spacing.y;
    columnWidth = std::max(columnWidth, size.x);
    total = {pen.x + columnWidth, std::max(total.y, pen.y - spacing.y)};
  }
  return places;
}

float ColumnLayout::PreferredSize(int axis) {
  Vector2 total;
  Places(total);
  return total[axis] + Padding(axis);
}

void ColumnLayout::PlaceAlong(int axis) {
  Vector2 total;
  auto places = Places(total);
  float start = AlignedStart(axis, Inner(axis), total[axis]);
  for (auto& place : places) Put(*place.child, axis, start + place.at[axis], place.size[axis]);
}

int GridLayout::Columns() const {
  if (columns > 0) return columns;
  // n columns have n - 1 gaps, so one more gap is added before dividing: 320 wide with cells of
  // 100 and gaps of 10 gives 330 / 110 = 3. The small addend absorbs rounding errors, and the
  // minimum of 1 keeps the divisions by `Columns` valid.
  return std::max(1, int((Inner(0) + spacing.x + 0.001f) / (cellSize.x + spacing.x)));
}

float GridLayout::PreferredSize(int axis) {
  int count = int(Placed().size()), across = std::min(Columns(), count);
  // Rows are rounded up: 7 children in 3 columns need (7 + 2) / 3 = 3.
  int cells = axis ? (count + Columns() - 1) / Columns() : across;
  return float(cells) * (cellSize[axis] + spacing[axis]) - (cells ? spacing[axis] : 0) + Padding(axis);
}

void GridLayout::PlaceAlong(int axis) {
  int index = 0;
  float start = AlignedStart(axis, Inner(axis), PreferredSize(axis) - Padding(axis));
  for (auto* child : Placed()) {
    int cell = axis ? index / Columns() : index % Columns();
    Put(*child, axis, start + float(cell) * (cellSize[axis] + spacing[axis]), cellSize[axis]);
    ++index;
  }
}

}  // namespace Engine
