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

// Draws the graphics of its object and of those below. Its world space is screen pixels from the bottom left.
//
// With the mode `Surface`, a renderer in the world shows the canvas as its texture. Such a canvas keeps its size, with
// a pixel for each unit. Its space doesn't depend on where its object is in the world, and pointers don't reach it.
class Canvas : public Component {
 public:
  FIELDS(Component, mode, worldCamera, planeDistance, sortingOrder, surface, readableFrom)

  CanvasMode mode = CanvasMode::Overlay;
  Ref<MeshRenderer> surface;
  float readableFrom = 30;  // metres; from farther away, changes on a surface can't be seen, so it isn't updated
  Ref<Camera> worldCamera;
  float planeDistance = 100;
  int sortingOrder = 0;

  // How many pixels a design unit has.
  float ScaleFactor() const;

  // The canvases on the screen, or those on a surface, from back to front. Canvases of cameras come before overlays,
  // lower sorting orders before higher ones, farther canvases before nearer ones, and finally those earlier in the
  // hierarchy.
  static std::vector<Canvas*> InDrawingOrder(const Canvas* surface = nullptr);
  // The graphics at this point that take pointers, topmost first.
  static std::vector<Graphic*> GraphicsAt(Vector2 screenPoint);
  // Fits the canvases on the screen to its size, then updates the layouts that have changed.
  static void UpdateAll();
  static void PaintAll(CanvasPainter& painter);
  // Adds the canvases on surfaces to the frame. Only those that have changed are painted again.
  static void PaintSurfaces(Frame& frame);
  // Call this when graphics may have come, gone or moved below this object, so that its canvas lists them again.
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
  std::shared_ptr<Texture> painted;  // the texture that shows a canvas on a surface
  std::shared_ptr<CanvasPainter> shown, next;
  unsigned version = 0;
};

// Says how many pixels a design unit has, depending on the screen's size. Changes take effect before the next layout.
class CanvasScaler : public Component {
 public:
  FIELDS(Component, referenceResolution, matchWidthOrHeight)

  Vector2 referenceResolution{1280, 720};
  float matchWidthOrHeight = 0.5f;  // 0 follows the screen's width, 1 its height

  float ScaleFor(Vector2 screen) const;
};

}  // namespace Engine
