#pragma once
#include <memory>
#include <vector>

#include "engine/component.h"

namespace Engine {

class Camera;
class CanvasPainter;
class Graphic;
class MeshRenderer;
class Texture;
struct Frame;

enum class CanvasMode { Overlay, Camera, Surface };

// The root of a tree of graphics. Its world space is screen pixels, origin bottom-left.
//
// One on a surface keeps its size, a pixel for each unit, and that space, wherever the thing it hangs on is: a renderer
// shows it as its texture, and pointers don't reach it.
class Canvas : public Component {
 public:
  FIELDS(Component, mode, worldCamera, planeDistance, sortingOrder, surface, readableFrom)

  CanvasMode mode = CanvasMode::Overlay;
  Ref<MeshRenderer> surface;
  float readableFrom = 30;  // metres; what changes on a surface farther away can't be seen
  Ref<Camera> worldCamera;
  float planeDistance = 100;
  int sortingOrder = 0;

  // From design units to pixels.
  float ScaleFactor() const;

  // Those on the screen, from the one drawn first to the one in front: cameras' before overlays, lower sorting orders
  // first, then the farther ones, then the earlier in the hierarchy. Or else those on a surface.
  static std::vector<Canvas*> InDrawingOrder(const Canvas* surface = nullptr);
  // That take pointers, topmost first.
  static std::vector<Graphic*> GraphicsAt(Vector2 screenPoint);
  // Size and scale of all roots, then whatever layout has changed.
  static void UpdateAll();
  static void PaintAll(CanvasPainter& painter);
  // Has surfaces painted anew that have changed.
  static void PaintSurfaces(Frame& frame);
  // The graphics of the canvas above this object may have changed their order.
  static void OrderChanged(const SceneObject& object);

  const std::vector<Graphic*>& Graphics();

 private:
  void OnPresence(bool present) override;
  bool IsRoot() const;
  void FitScreen();
  void FitSurface();
  const Canvas* OnSurface() const;
  void PaintSurface(Frame& frame);

  std::vector<Graphic*> graphics;
  bool orderIsStale = true;
  std::shared_ptr<Texture> painted;  // of a surface
  std::shared_ptr<CanvasPainter> shown, next;
  unsigned version = 0;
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
