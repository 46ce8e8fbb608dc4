#pragma once
#include <vector>

#include "engine/component.h"

namespace Engine {

class Camera;
class CanvasPainter;
class Graphic;

enum class CanvasMode { Overlay, Camera };

// The root of a tree of graphics. Its world space is screen pixels, origin bottom-left, in both modes.
class Canvas : public Component {
 public:
  FIELDS(Component, mode, worldCamera, planeDistance, sortingOrder)

  CanvasMode mode = CanvasMode::Overlay;
  Ref<Camera> worldCamera;
  float planeDistance = 100;
  int sortingOrder = 0;

  // From design units to pixels.
  float ScaleFactor() const;

  // Those of the scenes, from the one drawn first to the one in front: cameras' before overlays, lower sorting orders
  // first, then the farther ones, then the earlier in the hierarchy.
  static std::vector<Canvas*> InDrawingOrder();
  // That take pointers, topmost first.
  static std::vector<Graphic*> GraphicsAt(Vector2 screenPoint);
  // Size and scale of all roots, then whatever layout has changed.
  static void UpdateAll();
  static void PaintAll(CanvasPainter& painter);
  // The graphics of the canvas above this object may have changed their order.
  static void OrderChanged(const SceneObject& object);

  const std::vector<Graphic*>& Graphics();

 private:
  void OnPresence(bool present) override;
  bool IsRoot() const;
  void FitScreen();

  std::vector<Graphic*> graphics;
  bool orderIsStale = true;
};

// Says how the design's units grow with the screen. Takes effect before the next layout.
class CanvasScaler : public Component {
 public:
  FIELDS(Component, referenceResolution, matchWidthOrHeight)

  Vector2 referenceResolution{1280, 720};
  float matchWidthOrHeight = 0.5f;  // 0: follow the width, 1: the height

  float ScaleFor(Vector2 screen) const;
};

}  // namespace Engine
