/*
 * Paints images as sprites, textures or plain panels. An `Image` with an asset key starts loading
 * in `OnCreate` and paints nothing until the sprite has arrived; with neither key nor sprite it
 * paints a panel. An override sprite wins over both while it is set. `RawImage` is given its
 * texture directly, and paints a panel while it has none.
 */
#include "engine/canvas/image.h"

#include "engine/assets/assets.h"
#include "engine/canvas/theme.h"
#include "engine/rect_transform.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"

namespace Engine {

void Image::OnCreate() {
  if (sprite.empty()) return;
  loading =
      Assets::Load<Sprite>(sprite).Subscribe([this](const std::shared_ptr<const Sprite>& loaded) { shown = loaded; });
}

void Image::SetSprite(std::shared_ptr<const Sprite> value) {
  // Ends the loading first, or a sprite that arrives late would replace this one.
  loading.Dispose();
  shown = std::move(value);
}

void Image::OnMadeForField() {
  Graphic::OnMadeForField();
  Object().Rect()->SetSize({96, 96});
  SetColor(Theme::Mist);
  radius = Theme::Radius;
  SetTakesPointers(false);
}

static Rect Fit(const Rect& rect, Vector2 size) {
  if (size.x <= 0 || size.y <= 0) return rect;
  // The smaller factor keeps the whole sprite inside: 50 x 50 in a rect of 200 x 100 gets the
  // factor 2, and is drawn as 100 x 100 in the middle.
  float scale = std::min(rect.size.x / size.x, rect.size.y / size.y);
  return {rect.Center() - size * scale * 0.5f, size * scale};
}

void Image::Paint(CanvasPainter& painter) {
  Rect rect = Object().Rect()->Rect();
  auto& now = overriding ? overriding : shown;
  if (!now && !sprite.empty()) return;  // still loading
  if (!now) {
    PanelStyle style;
    style.color = RenderedColor();
    style.bottomColor = bottomColor * RenderedTint();
    // At most half the shorter side: a radius of 60 on 96 x 96 becomes 48.
    style.radius = std::min({radius, rect.size.x / 2, rect.size.y / 2});
    style.outline = outline;
    style.outlineColor = outlineColor * RenderedTint();
    style.shadowBlur = shadow;
    if (shadow > 0) style.shadowColor = Theme::Ink.WithAlpha(0.18f * RenderedColor().a);
    // Shortens the panel itself, from 200 to 50 at a fill of 0.25. `fillMethod` and `fillReversed`
    // matter only for sprites.
    if (kind == ImageKind::Filled) rect.size.x *= Clamp01(fillAmount);
    return painter.Panel(rect, style);
  }
  ImageStyle style;
  style.tint = RenderedColor();
  style.uv = now->uv;
  style.radius = radius;
  if (kind == ImageKind::Sliced) std::copy(std::begin(now->borders), std::end(now->borders), style.borders);
  if (kind == ImageKind::Filled) {
    style.fill = fillMethod;
    style.fillAmount = fillAmount;
    style.reversed = fillReversed;
  }
  painter.Image(preserveAspect ? Fit(rect, now->size) : rect, now->texture, style);
}

void RawImage::OnMadeForField() {
  Graphic::OnMadeForField();
  Object().Rect()->SetSize({160, 160});
  SetTakesPointers(false);
  radius = Theme::Radius;
}

void RawImage::Paint(CanvasPainter& painter) {
  Rect rect = Object().Rect()->Rect();
  if (!texture) {
    PanelStyle style;
    style.color = Theme::Mist * RenderedColor();
    style.radius = radius;
    return painter.Panel(rect, style);
  }
  ImageStyle style;
  style.tint = RenderedColor();
  style.uv = {uv.min, uv.size};
  style.radius = radius;
  painter.Image(rect, texture, style);
}

}  // namespace Engine
