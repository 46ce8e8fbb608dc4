/*
 * Fits the present canvases to the screen or to their texture, and paints their graphics from back
 * to front. Each canvas caches its graphics in hierarchy order; `OrderChanged` marks that list as
 * stale, and the next call of `Graphics` collects it again. Hit tests walk the same lists in
 * reverse, so what is painted last is hit first. `UpdateAll` sizes the canvases before the layouts
 * run, because layouts depend on those sizes.
 */
#include "engine/canvas/canvas.h"

#include <algorithm>
#include <tuple>

#include "engine/camera.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"
#include "engine/class_wide.h"
#include "engine/rect_transform.h"
#include "engine/render/frame.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"
#include "engine/screen.h"
#include "engine/world/mesh_renderer.h"

namespace Engine {

namespace {

struct Present {
  std::vector<Canvas*> canvases;
};

// Leaves out nested canvases, which are drawn and hit on their own.
void Collect(SceneObject& object, std::vector<Graphic*>& found, const Canvas* own) {
  if (!object.IsActive() || object.IsDoomed()) return;
  auto* canvas = object.Get<Canvas>();
  // Only a nested canvas that is present is left out. The graphics below a disabled one are
  // collected here.
  if (canvas && canvas != own && canvas->IsPresent()) return;
  for (auto& component : object.Components())
    if (auto* graphic = dynamic_cast<Graphic*>(component.get()); graphic && graphic->IsPresent())
      found.push_back(graphic);
  for (auto* child : object.Children()) Collect(*child, found, own);
}

int DepthOf(const SceneObject& object) { return object.Parent() ? 1 + DepthOf(*object.Parent()) : 0; }

// Whether `a` comes before `b` in the hierarchy. Parents come before their children.
bool IsEarlier(const SceneObject& a, const SceneObject& b) {
  auto *left = &a, *right = &b;
  // The deeper object is lifted to the level of the other. With `a` at depth 4 and `b` at depth 2,
  // `deeper` is 2, so `left` climbs twice and the second loop doesn't run.
  int deeper = DepthOf(a) - DepthOf(b);
  for (int i = 0; i < deeper; ++i) left = left->Parent();
  for (int i = 0; i < -deeper; ++i) right = right->Parent();
  // One is an ancestor of the other, or both are the same object. `a` comes first only if it was
  // the higher one; for the same object the result is false, as sorting requires.
  if (left == right) return deeper < 0;
  while (left->Parent() != right->Parent()) left = left->Parent(), right = right->Parent();
  return left->SiblingIndex() < right->SiblingIndex();
}

}  // namespace

void Canvas::OnPresence(bool present) {
  auto& canvases = ClassWide<Present>().canvases;
  if (present)
    canvases.push_back(this);
  else
    std::erase(canvases, this);
  // The graphics below this canvas join or leave the list of the canvas around it, which must
  // therefore be collected again.
  if (Object().Parent()) OrderChanged(*Object().Parent());
}

bool Canvas::IsRoot() const { return !Object().Parent() || !Object().Parent()->GetInParents<Canvas>(); }

std::vector<Canvas*> Canvas::InDrawingOrder(const Canvas* surface) {
  std::vector<Canvas*> canvases;
  canvases.reserve(ClassWide<Present>().canvases.size());
  for (auto* canvas : ClassWide<Present>().canvases)
    if (canvas->OnSurface() == surface) canvases.push_back(canvas);
  // Tuples compare from left to right, so a later part counts only if the earlier ones are equal.
  // The distance is negated to put farther canvases first: -100 sorts before -50.
  auto key = [](Canvas* canvas) {
    return std::tuple(canvas->mode != CanvasMode::Overlay ? 0 : 1, canvas->sortingOrder, -canvas->planeDistance);
  };
  std::ranges::sort(canvases, [&](auto* a, auto* b) {
    auto left = key(a), right = key(b);
    return left == right ? a != b && IsEarlier(a->Object(), b->Object()) : left < right;
  });
  return canvases;
}

const std::vector<Graphic*>& Canvas::Graphics() {
  if (orderIsStale) {
    graphics.clear();
    Collect(Object(), graphics, this);
    orderIsStale = false;
  }
  return graphics;
}

void Canvas::OrderChanged(const SceneObject& object) {
  if (auto* canvas = object.GetInParents<Canvas>()) canvas->orderIsStale = true;
}

std::vector<Graphic*> Canvas::GraphicsAt(Vector2 screenPoint) {
  std::vector<Graphic*> found;
  auto canvases = InDrawingOrder();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
    auto& graphics = (*canvas)->Graphics();
    for (auto graphic = graphics.rbegin(); graphic != graphics.rend(); ++graphic)
      if ((*graphic)->IsHitBy(screenPoint)) found.push_back(*graphic);
  }
  return found;
}

float Canvas::ScaleFactor() const { return Object().Scale().x; }

void Canvas::FitScreen() {
  auto& screen = Screen::Current();
  auto* scaler = Object().Get<CanvasScaler>();
  float scale = scaler ? scaler->ScaleFor(screen.Size()) : 1;
  auto& rect = Object().GetOrAdd<RectTransform>();
  Vector2 size = screen.Size() / scale;
  // Puts the lower left corner at (0, 0), whatever the pivot is.
  Vector3 position = screen.Size() * rect.Pivot();
  if (rect.Size() != size || rect.SizeDelta() != size) rect.SetSizeDelta(size);
  if (Object().LocalPosition() != position) Object().SetLocalPosition(position);
  if (Object().LocalScale().x != scale) Object().SetLocalScale({scale, scale, scale});
}

void Canvas::FitSurface() {
  Object().SetHasOwnSpace(true);
  auto& rect = Object().GetOrAdd<RectTransform>();
  Vector3 corner = rect.Size() * rect.Pivot();
  if (Object().LocalPosition() != corner) Object().SetLocalPosition(corner);
  int width = std::clamp(RoundToInt(rect.Size().x), 1, Texture::MaxSize);
  int height = std::clamp(RoundToInt(rect.Size().y), 1, Texture::MaxSize);
  // A texture that already has the right size is kept, so the canvas isn't painted again without
  // need.
  if (!surface || (painted && painted->Width() == width && painted->Height() == height)) return;
  painted = std::make_shared<Texture>(width, height);
  // Without a last painting, `PaintSurface` fills the new texture even if the camera is far away.
  shown = nullptr;
  surface->WritableMaterial().SetMainTexture(painted);
}

const Canvas* Canvas::OnSurface() const {
  if (mode == CanvasMode::Surface) return this;
  auto* parent = Object().Parent();
  auto* outer = parent ? parent->GetInParents<Canvas>() : nullptr;
  // A canvas nested in a surface belongs to that surface at any depth. Null stands for the screen.
  return outer ? outer->OnSurface() : nullptr;
}

void Canvas::UpdateAll() {
  // The loop runs over a copy, so a change to the list during fitting doesn't invalidate its
  // iterators.
  for (auto* canvas : std::vector(ClassWide<Present>().canvases))
    if (canvas->mode == CanvasMode::Surface)
      canvas->FitSurface();
    else if (canvas->IsRoot())
      canvas->FitScreen();
  Layout::Update();
}

void Canvas::PaintAll(CanvasPainter& painter) {
  for (auto* canvas : InDrawingOrder())
    for (auto* graphic : canvas->Graphics()) graphic->PaintMasked(painter);
}

void Canvas::PaintSurface(Frame& frame) {
  auto* camera = Camera::Main();
  bool isNear = camera && surface && Distance(camera->Object().Position(), surface->Object().Position()) < readableFrom;
  if (painted && (isNear || !shown)) {
    if (!next) next = std::make_shared<CanvasPainter>();
    next->Clear();
    for (auto* canvas : InDrawingOrder(this))
      for (auto* graphic : canvas->Graphics()) graphic->PaintMasked(*next);
    // `version` rises only if the new painting differs from the last one. The swap keeps the older
    // painter for the next round, so none has to be allocated then.
    if (!shown || !next->ShowsSameAs(*shown)) {
      std::swap(shown, next);
      ++version;
    }
  }
  if (shown) frame.surfaces.push_back({painted, shown, version});
}

void Canvas::PaintSurfaces(Frame& frame) {
  for (auto* canvas : ClassWide<Present>().canvases)
    if (canvas->mode == CanvasMode::Surface) canvas->PaintSurface(frame);
}

float CanvasScaler::ScaleFor(Vector2 screen) const {
  // Logarithms make doubling and halving cancel out. A screen twice as wide and half as high as
  // the reference gives 1 and -1, so a match of 0.5 leads to 2^0 = 1.
  float width = std::log2(screen.x / referenceResolution.x), height = std::log2(screen.y / referenceResolution.y);
  return std::exp2((1 - matchWidthOrHeight) * width + matchWidthOrHeight * height);
}

}  // namespace Engine
