#pragma once
#include "engine/component.h"

namespace Engine {

// What a component wants for its own object. Negative means that it doesn't say.
class LayoutSizes {
 public:
  virtual float MinSize(int) { return -1; }
  // Along the height, the width is settled already.
  virtual float PreferredSize(int axis) = 0;
  virtual float FlexibleSize(int) { return -1; }
  // The highest that says something counts.
  virtual int LayoutPriority() const { return 0; }
};

// Places others: its children, or its own rect. Called from the top down, the width (axis 0) of all before any height.
class LayoutPlacer {
 public:
  virtual void PlaceAlong(int axis) = 0;
  virtual bool PlacesItself() const { return false; }
};

// Hears of each layout that touches its object.
class LayoutListener {
 public:
  virtual void OnBeforeLayout() {}
  virtual void OnAfterLayout() {}
};

class Layout {
 public:
  // Redoes what changed since the last call.
  static void Update();
  // A whole subtree, now.
  static void Rebuild(SceneObject& tree);

  // What the object's components say together.
  static float MinSize(const SceneObject& object, int axis);
  static float PreferredSize(const SceneObject& object, int axis);
  static float FlexibleSize(const SceneObject& object, int axis);
};

// Overrides what other components of the object want.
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
