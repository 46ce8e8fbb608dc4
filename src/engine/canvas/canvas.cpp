#include "engine/canvas/canvas.h"

#include <algorithm>
#include <tuple>

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"
#include "engine/class_wide.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "engine/screen.h"

namespace Engine {

namespace {

struct Present {
  std::vector<Canvas*> canvases;
};

// Nested canvases are drawn, and hit, on their own.
void Collect(SceneObject& object, std::vector<Graphic*>& found, const Canvas* own) {
  if (!object.IsActive() || object.IsDoomed()) return;
  auto* canvas = object.Get<Canvas>();
  if (canvas && canvas != own && canvas->IsPresent()) return;
  for (auto& component : object.Components())
    if (auto* graphic = dynamic_cast<Graphic*>(component.get()); graphic && graphic->IsPresent())
      found.push_back(graphic);
  for (auto* child : object.Children()) Collect(*child, found, own);
}

// The way from the root, to compare places in the hierarchy.
std::vector<int> PathOf(const SceneObject& object) {
  std::vector<int> path;
  for (auto* at = &object; at; at = at->Parent()) path.push_back(at->SiblingIndex());
  std::reverse(path.begin(), path.end());
  return path;
}

}  // namespace

void Canvas::OnPresence(bool present) {
  auto& canvases = ClassWide<Present>().canvases;
  if (present)
    canvases.push_back(this);
  else
    std::erase(canvases, this);
  if (Object().Parent()) OrderChanged(*Object().Parent());
}

bool Canvas::IsRoot() const { return !Object().Parent() || !Object().Parent()->GetInParents<Canvas>(); }

std::vector<Canvas*> Canvas::InDrawingOrder() {
  auto canvases = ClassWide<Present>().canvases;
  auto key = [](Canvas* canvas) {
    return std::tuple(canvas->mode != CanvasMode::Overlay ? 0 : 1, canvas->sortingOrder, -canvas->planeDistance,
                      PathOf(canvas->Object()));
  };
  std::sort(canvases.begin(), canvases.end(), [&](auto* a, auto* b) { return key(a) < key(b); });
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
  Vector3 position = screen.Size() * rect.Pivot();
  if (rect.Size() != size || rect.SizeDelta() != size) rect.SetSizeDelta(size);
  if (Object().LocalPosition() != position) Object().SetLocalPosition(position);
  if (Object().LocalScale().x != scale) Object().SetLocalScale({scale, scale, scale});
}

void Canvas::UpdateAll() {
  for (auto* canvas : std::vector(ClassWide<Present>().canvases))
    if (canvas->IsRoot()) canvas->FitScreen();
  Layout::Update();
}

void Canvas::PaintAll(CanvasPainter& painter) {
  for (auto* canvas : InDrawingOrder())
    for (auto* graphic : canvas->Graphics()) graphic->PaintMasked(painter);
}

float CanvasScaler::ScaleFor(Vector2 screen) const {
  float width = std::log2(screen.x / referenceResolution.x), height = std::log2(screen.y / referenceResolution.y);
  return std::exp2((1 - matchWidthOrHeight) * width + matchWidthOrHeight * height);
}

}  // namespace Engine
