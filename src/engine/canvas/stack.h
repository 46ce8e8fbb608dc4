#pragma once
#include "engine/canvas/layout.h"

namespace Engine {

// Places children in rows, columns or grids, in sibling order. Leaves out inactive ones and those about to be
// destroyed. A child that doesn't say what size it wants keeps its own.
class LayoutGroup : public Component, public LayoutSizes, public LayoutPlacer {
 public:
  FIELDS(Component, paddingMin, paddingMax, alignment)

  Vector2 paddingMin, paddingMax;  // left and bottom, right and top
  Vector2 alignment{0, 1};         // of children that don't fill the room: 0 is left or bottom, 1 right or top

 protected:
  std::vector<SceneObject*> Placed() const;
  // `start` is measured from the left or from the top.
  static void Put(SceneObject& child, int axis, float start, float size);
  float Inner(int axis) const;
  float LeadingPadding(int axis) const { return axis ? paddingMax.y : paddingMin.x; }
  float Padding(int axis) const { return paddingMin[axis] + paddingMax[axis]; }
  // Where aligned content starts, measured as in `Put`.
  float AlignedStart(int axis, float room, float size) const;
};

class StackLayout : public LayoutGroup {
 public:
  FIELDS(LayoutGroup, spacing, stretch)

  float spacing = 0;
  bool stretch = true;  // children are as wide as a column, or as high as a row

  float PreferredSize(int axis) override;
  void PlaceAlong(int axis) override;

 protected:
  virtual int Axis() const = 0;

 private:
  float Total(int axis) const;
};

class HorizontalLayout : public StackLayout {
 public:
  FIELDS(StackLayout)
  int Axis() const override { return 0; }
};

class VerticalLayout : public StackLayout {
 public:
  FIELDS(StackLayout)
  int Axis() const override { return 1; }
};

// Fills columns from the top, and starts the next one when a column is full. Children keep the size that they want.
class ColumnLayout : public LayoutGroup {
 public:
  FIELDS(LayoutGroup, spacing)

  Vector2 spacing;

  float PreferredSize(int axis) override;
  void PlaceAlong(int axis) override;

 private:
  struct Place {
    SceneObject* child;
    Vector2 at, size;
  };
  std::vector<Place> Places(Vector2& total) const;
};

// Cells of one size, row by row from the top left.
class GridLayout : public LayoutGroup {
 public:
  FIELDS(LayoutGroup, cellSize, spacing, columns)

  Vector2 cellSize{100, 100}, spacing;
  int columns = 0;  // 0 is as many as fit

  float PreferredSize(int axis) override;
  void PlaceAlong(int axis) override;

 private:
  int Columns() const;
};

}  // namespace Engine
