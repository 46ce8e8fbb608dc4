#pragma once
#include <array>

#include "engine/component.h"

namespace Engine {

// The place of a canvas object within the rectangle of its parent. The anchors are shares of that rectangle, from 0 to
// 1. An offset and a size are added to them.
class RectTransform : public Component {
 public:
  FIELDS(Component, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta)

  Vector2 AnchorMin() const { return anchorMin; }
  Vector2 AnchorMax() const { return anchorMax; }
  Vector2 Pivot() const { return pivot; }
  // The offset of the pivot from its place between the anchors.
  Vector2 AnchoredPosition() const { return anchoredPosition; }
  // How much larger the object is than the area between its anchors.
  Vector2 SizeDelta() const { return sizeDelta; }
  void SetAnchors(Vector2 min, Vector2 max);
  void SetPivot(Vector2 value);
  void SetAnchoredPosition(Vector2 value);
  void SetSizeDelta(Vector2 value);
  // Sets all four at once, so that children and layouts are only updated once.
  void Set(Vector2 newAnchorMin, Vector2 newAnchorMax, Vector2 newAnchoredPosition, Vector2 newSizeDelta);

  Vector2 Size() const { return size; }
  // Sets the whole size, whatever the anchors are.
  void SetSize(Vector2 value);
  // Fills the parent, except for the margins.
  void Stretch(Vector2 marginMin = {}, Vector2 marginMax = {});

  // The object's rectangle in its own coordinates, with the pivot at the origin.
  Engine::Rect Rect() const { return {Vector2() - pivot * size, size}; }
  // Bottom-left, top-left, top-right, bottom-right.
  std::array<Vector3, 4> WorldCorners() const;
  // The smallest upright box around the corners, in screen pixels.
  Engine::Rect WorldRect() const;

  // Makes the next layout arrange the object again.
  void MarkLayoutDirty();

  // These are called by scene objects, copies, templates and layouts.
  void Place();
  void PositionWritten();
  void ParentChanged();
  void SiblingsChanged();
  bool LayoutIsDirty() const { return layoutIsDirty; }
  void LayoutDone() { layoutIsDirty = false; }

 private:
  Vector2 AnchorPoint() const;
  Vector2 ParentSize() const;
  void SizeChanged();

  Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vector2 anchoredPosition, sizeDelta{100, 100};
  Vector2 size{100, 100};
  bool layoutIsDirty = false;
};

}  // namespace Engine
