#pragma once
#include <array>

#include "engine/component.h"

namespace Engine {

// A canvas object's place within its parent's rect: anchors as shares of it, then an offset and a size of its own.
class RectTransform : public Component {
 public:
  FIELDS(Component, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta)

  Vector2 AnchorMin() const { return anchorMin; }
  Vector2 AnchorMax() const { return anchorMax; }
  Vector2 Pivot() const { return pivot; }
  // From the anchors' point to the pivot.
  Vector2 AnchoredPosition() const { return anchoredPosition; }
  // What the size has beyond the anchors' span.
  Vector2 SizeDelta() const { return sizeDelta; }
  void SetAnchors(Vector2 min, Vector2 max);
  void SetPivot(Vector2 value);
  void SetAnchoredPosition(Vector2 value);
  void SetSizeDelta(Vector2 value);
  // All at once: what depends on it is told once.
  void Set(Vector2 newAnchorMin, Vector2 newAnchorMax, Vector2 newAnchoredPosition, Vector2 newSizeDelta);

  Vector2 Size() const { return size; }
  // Whatever the anchors are.
  void SetSize(Vector2 value);
  // Covers the parent, less the margins.
  void Stretch(Vector2 marginMin = {}, Vector2 marginMax = {});

  // Its own rect, around its pivot.
  Engine::Rect Rect() const { return {Vector2() - pivot * size, size}; }
  // Bottom-left, top-left, top-right, bottom-right.
  std::array<Vector3, 4> WorldCorners() const;
  // The box around the corners, in screen pixels.
  Engine::Rect WorldRect() const;

  // Has the next layout look at it anew.
  void MarkLayoutDirty();

  // For the scene object, copies and files.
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
