#pragma once
#include "engine/component.h"

namespace Engine {

// The sizes that a component wants for its object. Negative means that it doesn't care.
class LayoutSizes {
 public:
  virtual float MinSize(int) { return -1; }
  // When this is asked for the height (axis 1), the width is final already.
  virtual float PreferredSize(int axis) = 0;
  virtual float FlexibleSize(int) { return -1; }
  // If several components of an object want a size, those with the highest priority decide.
  virtual int LayoutPriority() const { return 0; }
};

// Sets the rects of its children, or its own. Called from the top of the tree down, for all widths (axis 0) before any
// height.
class LayoutPlacer {
 public:
  virtual void PlaceAlong(int axis) = 0;
  virtual bool PlacesItself() const { return false; }
};

// Is called before and after each layout that includes its object.
class LayoutListener {
 public:
  virtual void OnBeforeLayout() {}
  virtual void OnAfterLayout() {}
};

class Layout {
 public:
  // Updates the layouts that have changed since the last call.
  static void Update();
  // Lays out a whole subtree immediately.
  static void Rebuild(SceneObject& tree);

  // What the object's components want together, or negative if they don't care.
  static float MinSize(const SceneObject& object, int axis);
  static float PreferredSize(const SceneObject& object, int axis);
  static float FlexibleSize(const SceneObject& object, int axis);
};

// Overrides the sizes that other components of the object want.
class LayoutElement : public Component, public LayoutSizes {
 public:
  FIELDS(Component, ignoreLayout, minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight)

  bool IgnoresLayout() const { return ignoreLayout; }
  float MinHeight() const { return minHeight; }
  void SetMinHeight(float value);

  float MinSize(int axis) override { return axis ? minHeight : minWidth; }
  float PreferredSize(int axis) override { return axis ? preferredHeight : preferredWidth; }
  float FlexibleSize(int axis) override { return axis ? flexibleHeight : flexibleWidth; }
  int LayoutPriority() const override { return 1; }

 private:
  bool ignoreLayout = false;
  float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1;
  float flexibleWidth = -1, flexibleHeight = -1;
};

// Gives its own object the size that its content prefers.
class FitToContent : public Component, public LayoutPlacer {
 public:
  FIELDS(Component, horizontal, vertical)

  void PlaceAlong(int axis) override;
  bool PlacesItself() const override { return true; }

  bool horizontal = false, vertical = true;
};

}  // namespace Engine
