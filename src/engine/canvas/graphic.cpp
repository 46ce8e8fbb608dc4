/*
 * Draws graphics through the masks of their ancestors, tests screen points against them, and runs
 * the tint fades. `PaintMasked` and `IsHitBy` both get their masks from `RectMask::Above`, so the
 * same list clips what is drawn and what is hit. `CrossFadeColor` only records a fade that takes
 * time; the tint moves when `UpdateFades` goes through the list that all graphics share.
 */
#include "engine/canvas/graphic.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/class_wide.h"
#include "engine/clock.h"
#include "engine/rect_transform.h"
#include "engine/render/canvas_painter.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

struct Fading {
  std::vector<Ref<Graphic>> graphics;
};

}  // namespace

void Graphic::OnMadeForField() { Object().GetOrAdd<RectTransform>(); }

static Transform2D TransformOf(const SceneObject& object) {
  auto& rotation = object.Rotation();
  float turn = rotation.w == 1 ? 0 : rotation.Euler().z;
  return Transform2D::At(object.Position().XY(), turn, object.Scale().XY());
}

void Graphic::PaintMasked(CanvasPainter& painter) {
  auto masks = RectMask::Above(Object());
  for (auto* mask : masks) {
    painter.SetTransform(TransformOf(mask->Object()));
    painter.PushMask(mask->Object().Rect()->Rect(), mask->cornerRadius);
  }
  // Each mask was pushed under its own object's transform, so the graphic's has to be set after
  // them.
  painter.SetTransform(TransformOf(Object()));
  Paint(painter);
  for (std::size_t i = 0; i < masks.size(); ++i) painter.PopMask();
}

void Graphic::OnPresence(bool) { Canvas::OrderChanged(Object()); }

void Graphic::CrossFadeAlpha(float to, float seconds, bool unscaledTime) {
  // During a fade, this keeps the goal's colour, not the half-way tint: a fade from white to red
  // still ends in red, with the new alpha.
  CrossFadeColor((fading ? fadeTo : tint).WithAlpha(to), seconds, unscaledTime);
}

void Graphic::CrossFadeColor(const Color& to, float seconds, bool unscaledTime) {
  fadeFrom = tint;
  fadeTo = to;
  fadeSeconds = seconds;
  fadeElapsed = 0;
  fadeUnscaled = unscaledTime;
  // `fading` keeps the graphic from being listed twice when a new fade replaces a running one.
  if (seconds <= 0)
    tint = to;
  else if (!std::exchange(fading, true))
    ClassWide<Fading>().graphics.push_back(*this);
}

void Graphic::UpdateFades() {
  auto& fades = ClassWide<Fading>().graphics;
  auto& clock = Clock::Current();
  std::erase_if(fades, [&](Graphic* graphic) {
    if (!graphic) return true;
    graphic->fadeElapsed += graphic->fadeUnscaled ? clock.UnscaledDeltaTime() : clock.DeltaTime();
    // Zero seconds get here when an immediate change has replaced a running fade. The tint is set
    // already, and the entry ends below.
    if (graphic->fadeSeconds > 0)
      graphic->tint = Lerp(graphic->fadeFrom, graphic->fadeTo, graphic->fadeElapsed / graphic->fadeSeconds);
    graphic->fading = graphic->fadeElapsed < graphic->fadeSeconds;
    return !graphic->fading;
  });
}

static bool Covers(const SceneObject& object, Vector2 screenPoint) {
  auto* rect = object.Rect();
  // Without a rect nothing is covered, so a mask without one blocks the hits on everything below
  // it.
  if (!rect) return false;
  Vector2 local = object.ToLocal(screenPoint).XY();
  return rect->Rect().Contains(local);
}

bool Graphic::IsHitBy(Vector2 screenPoint) {
  if (!raycastTarget || !Covers(Object(), screenPoint)) return false;
  for (auto* mask : RectMask::Above(Object()))
    if (!Covers(mask->Object(), screenPoint)) return false;
  return true;
}

std::vector<RectMask*> RectMask::Above(const SceneObject& object) {
  std::vector<RectMask*> masks;
  for (auto* at = object.Parent(); at; at = at->Parent())
    if (auto* mask = at->Get<RectMask>(); mask && mask->IsPresent()) masks.push_back(mask);
  // Found from the inside out, but painting pushes the outermost first.
  std::reverse(masks.begin(), masks.end());
  return masks;
}

}  // namespace Engine
