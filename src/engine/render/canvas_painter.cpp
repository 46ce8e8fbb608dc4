/*
 * Turns panels, images and letters into quads in a single vertex list, divided into batches that
 * share a clip, masks and textures. Each drawing method first calls Use, which picks or opens the
 * batch, and then adds quads to the last batch, so the order of the calls is the order of drawing.
 * The transform, the alpha and the mask stack apply to all quads until they are changed, and Clear
 * resets them. The finished lists of two painters can be compared to see whether they show the
 * same.
 */
#include "engine/render/canvas_painter.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/render/font.h"
#include "engine/render/text_layout.h"
#include "engine/render/texture.h"

namespace Engine {

namespace {

constexpr float Far = 1e6f;
constexpr Rect Everywhere{{-Far, -Far}, {2 * Far, 2 * Far}};

// Red is in the lowest byte. Adding a half rounds to the nearest step, so that 0.5 becomes 128.
std::uint32_t Pack(const Color& color) {
  auto byte = [](float share) { return std::uint32_t(Clamp01(share) * 255 + 0.5f); };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Rect Intersection(const Rect& a, const Rect& b) {
  Vector2 min{std::max(a.min.x, b.min.x), std::max(a.min.y, b.min.y)};
  Vector2 max{std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)};
  // Rects that don't meet give a size of zero instead of a negative one.
  return {min, {std::max(0.f, max.x - min.x), std::max(0.f, max.y - min.y)}};
}

template <class Points>
Rect Around(const Points& points) {
  Vector2 min{Far, Far}, max{-Far, -Far};
  for (Vector2 p : points) {
    min = {std::min(min.x, p.x), std::min(min.y, p.y)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y)};
  }
  return {min, max - min};
}

Rect Grown(const Rect& rect, float by) { return {rect.min - Vector2(by, by), rect.size + Vector2(2 * by, 2 * by)}; }

// Where a point lies in a rect: from (0, 0) at the lower left to (1, 1) at the upper right.
Vector2 SharesOf(const Rect& rect, Vector2 p) {
  // An empty side counts as share 0, which avoids dividing by zero.
  return {rect.size.x > 0 ? (p.x - rect.min.x) / rect.size.x : 0,
          rect.size.y > 0 ? (p.y - rect.min.y) / rect.size.y : 0};
}

// The size at which a letter is rendered. Large letters are rendered at a few sizes only and then stretched a little,
// since they would otherwise fill many textures.
int DrawnSize(float pixels, bool changes) {
  // If the size changes, 30 pixels are rendered at 36. Otherwise sizes up to 48 are exact, and
  // larger ones are rounded up to a multiple of 4, such as 50 to 52. The steps end at 80, so
  // larger changing letters follow that rule as well.
  int size = std::clamp(int(pixels + 0.5f), 6, 160);
  if (changes)
    for (int step : {16, 24, 36, 54, 80})
      if (size <= step) return step;
  return size <= 48 ? size : (size + 3) / 4 * 4;
}

}  // namespace

// What the quads of a panel, image or letter have in common.
struct CanvasPainter::Shape {
  // The texture and the colors spread over `rect`, even where the quad that is drawn is larger or
  // smaller.
  Rect rect, uv{};
  Color color, bottomColor;
  // In the same units as `rect`. AddCorners scales them.
  float radius = 0, softness = 0, ring = 0;
  bool hasEdge = true;
};

void CanvasPainter::Clear() {
  transform = {};
  alpha = 1;
  masks.clear();
  // Makes the next Use open a batch, which AddCorners relies on when it takes the last one.
  masksChanged = true;
  vertices.clear();
  batches.clear();
}

void CanvasPainter::PushMask(const Rect& rect, float radius) {
  Vector2 max = rect.Max();
  // Masks are stored after the transform, so later changes to it don't affect them. A rotated mask
  // becomes the upright box around its corners.
  Rect upright = Around(std::initializer_list<Vector2>{transform.Point(rect.min), transform.Point({rect.min.x, max.y}),
                                                       transform.Point(max), transform.Point({max.x, rect.min.y})});
  masks.push_back({upright, radius * transform.Scale()});
  masksChanged = true;
}

void CanvasPainter::PopMask() {
  masks.pop_back();
  masksChanged = true;
}

CanvasBatch CanvasPainter::NewBatch() const {
  CanvasBatch batch;
  batch.clip = Everywhere;
  // Every mask narrows the clip, but only rounded ones need a place in the list. If the list is
  // full, the outermost rounded mask gives way. Its corners are then no longer rounded, but its
  // box still clips.
  for (const CanvasMask& mask : masks) {
    batch.clip = Intersection(batch.clip, mask.rect);
    if (mask.radius <= 0) continue;
    if (batch.maskCount == CanvasBatch::MaxMasks)
      std::shift_left(batch.masks.begin(), batch.masks.end(), 1);
    else
      ++batch.maskCount;
    batch.masks[std::size_t(batch.maskCount - 1)] = mask;
  }
  // Counted in quads of four vertices.
  batch.first = int(vertices.size() / 4);
  return batch;
}

void CanvasPainter::Use(CanvasContent next, const std::shared_ptr<const Texture>& texture) {
  content = next;
  // Each graphic pushes its masks again, but they are mostly the same as those of the graphic before.
  if (std::exchange(masksChanged, false))
    if (auto batch = NewBatch(); batches.empty() || !batch.HasMasksOf(batches.back())) batches.push_back(batch);
  // Plain quads need no texture, so they fit into any batch with the right masks.
  if (content == CanvasContent::Plain) return;
  // A batch has one place for a letter texture and one for a picture, so that an image and the
  // text on it can share it. Only a second texture of the same sort needs a new batch.
  auto used = content == CanvasContent::Letters ? &CanvasBatch::letters : &CanvasBatch::picture;
  if ((batches.back().*used).texture == texture) return;
  if ((batches.back().*used).texture) batches.push_back(NewBatch());
  batches.back().*used = {texture, texture->Version()};
}

void CanvasPainter::Add(const Shape& shape, const Rect& part) {
  Vector2 min = part.min, max = part.Max();
  // The corners go from the lower left to the upper left, upper right and lower right.
  AddCorners(shape, {min, {min.x, max.y}, max, {max.x, min.y}});
}

void CanvasPainter::AddCorners(const Shape& shape, const Vector2 (&corners)[4]) {
  Vector2 scale{transform.xAxis.Length(), transform.yAxis.Length()}, center = shape.rect.Center();
  // Shapes without an edge get an enormous half size, which puts the edge far away from all their
  // points.
  Vector2 halfSize = shape.hasEdge ? shape.rect.size * 0.5f * scale : Vector2(Far, Far);
  // The radius can't exceed half the shorter side: at scale 1, a rect of 100 x 40 with a radius of
  // 30 gets 20.
  float unit = transform.Scale(), radius = std::min({shape.radius * unit, halfSize.x, halfSize.y});
  Vector2 positions[4];
  for (int i = 0; i < 4; ++i) positions[i] = transform.Point(corners[i]);
  // Quads outside the clip are dropped before anything is counted, so `count` keeps matching the
  // vertices.
  if (!Around(positions).Overlaps(batches.back().clip)) return;
  for (int i = 0; i < 4; ++i) {
    Vector2 shares = SharesOf(shape.rect, corners[i]);
    Color color = Lerp(shape.bottomColor, shape.color, shares.y);
    color.a *= alpha;
    // The offset from the center is scaled but not rotated, just like `halfSize`, so that both can
    // be compared at any angle.
    vertices.push_back({positions[i], shape.uv.min + shape.uv.size * shares, (corners[i] - center) * scale, halfSize,
                        radius, shape.softness * unit, shape.ring * unit, float(content), Pack(color)});
  }
  ++batches.back().count;
}

// Draws up to three layers from back to front: the shadow, the filling and the outline.
void CanvasPainter::Panel(const Rect& rect, const PanelStyle& style) {
  Use(CanvasContent::Plain);
  // About one pixel in the panel's own units. The quads are larger than their shapes by this much,
  // plus the softness, to leave room for smooth edges. The lower limit avoids dividing by zero.
  float pixel = 1 / std::max(transform.Scale(), 1e-6f);
  Shape shape{.rect = rect, .color = style.shadowColor, .bottomColor = style.shadowColor, .radius = style.radius};
  if (style.shadowColor.a > 0) {
    shape.rect.min += style.shadowOffset;
    shape.radius = style.radius + style.shadowBlur / 2;
    shape.softness = style.shadowBlur;
    Add(shape, Grown(shape.rect, style.shadowBlur + pixel));
  }
  // Under an opaque outline, the filling only reaches to the outline's middle. Otherwise, it would shine through at the
  // edge.
  float inset = style.outlineColor.a >= 1 ? style.outline / 2 : 0;
  // An opaque outline of 4 around a radius of 10 shrinks the filling by 2 on each side and its
  // radius to 8.
  shape.rect = Grown(rect, -inset);
  shape.radius = std::max(0.f, style.radius - inset);
  shape.softness = style.softness;
  shape.color = style.color;
  // A bottom color without any alpha means that there is no gradient.
  shape.bottomColor = style.bottomColor.a > 0 ? style.bottomColor : style.color;
  if (shape.color.a > 0 || shape.bottomColor.a > 0) Add(shape, Grown(shape.rect, style.softness + pixel));
  if (style.outline <= 0) return;
  shape.rect = rect;
  shape.radius = style.radius;
  shape.ring = style.outline;
  shape.color = shape.bottomColor = style.outlineColor;
  Add(shape, Grown(rect, style.softness + pixel));
}

void CanvasPainter::Image(const Rect& rect, const std::shared_ptr<const Texture>& texture, const ImageStyle& style) {
  // A destroyed texture draws nothing, while no texture at all gives a plain rect in the tint.
  if (texture && texture->IsDestroyed()) return;
  Shape shape{.rect = rect, .color = style.tint, .bottomColor = style.tint, .radius = style.radius};
  if (texture) {
    Use(CanvasContent::Picture, texture);
    shape.uv = style.uv;
  } else {
    Use(CanvasContent::Plain);
  }
  // `rest` is where a reversed filling begins: 30% of a width of 100 is drawn from 70 to 100.
  float share = Clamp01(style.fillAmount), rest = style.reversed ? 1 - share : 0;
  const float* borders = style.borders;
  bool isSliced = texture && (borders[0] > 0 || borders[1] > 0 || borders[2] > 0 || borders[3] > 0);
  // Only the drawn part shrinks. The shape keeps its whole rect, so the picture is cut off and not
  // squeezed. A fill method takes precedence over slicing.
  if (style.fill == FillMethod::Horizontal)
    Add(shape, {rect.min + Vector2(rect.size.x * rest, 0), {rect.size.x * share, rect.size.y}});
  else if (style.fill == FillMethod::Vertical)
    Add(shape, {rect.min + Vector2(0, rect.size.y * rest), {rect.size.x, rect.size.y * share}});
  else if (style.fill == FillMethod::Radial)
    AddRadial(shape, style);
  else if (isSliced)
    AddSliced(shape, *texture, style);
  else
    Add(shape, rect);
}

void CanvasPainter::AddSliced(const Shape& whole, const Texture& texture, const ImageStyle& style) {
  const float* borders = style.borders;
  Vector2 low(borders[0], borders[1]), high(borders[2], borders[3]);
  // Where the image is cut into nine parts, from the lower left on: on the canvas, and in the texture.
  Vector2 at[4], uv[4];
  for (int axis = 0; axis < 2; ++axis) {
    // Borders that don't fit shrink in proportion: 30 and 30 in a width of 40 become 20 each, with
    // no middle.
    float size = whole.rect.size[axis], both = low[axis] + high[axis], shrink = both > size ? size / both : 1;
    float pixels = texture.Size()[axis];
    float cuts[4] = {0, low[axis] * shrink, size - high[axis] * shrink, size};
    // In the texture, the borders keep their full size in pixels: 16 of 64 pixels are a share of
    // 0.25.
    float uvs[4] = {0, borders[axis] / pixels, whole.uv.size[axis] - borders[axis + 2] / pixels, whole.uv.size[axis]};
    for (int i = 0; i < 4; ++i) {
      at[i][axis] = whole.rect.min[axis] + cuts[i];
      uv[i][axis] = whole.uv.min[axis] + uvs[i];
    }
  }
  Shape part = whole;
  // The nine parts must join without seams, so none of them may have an edge of its own.
  part.hasEdge = false;
  for (int x = 0; x < 3; ++x)
    for (int y = 0; y < 3; ++y) {
      part.rect = {{at[x].x, at[y].y}, {at[x + 1].x - at[x].x, at[y + 1].y - at[y].y}};
      part.uv = {{uv[x].x, uv[y].y}, {uv[x + 1].x - uv[x].x, uv[y + 1].y - uv[y].y}};
      if (part.rect.size.x > 0 && part.rect.size.y > 0) Add(part, part.rect);
    }
}

// Draws slices of an eighth of a turn, so that they reach into the corners.
void CanvasPainter::AddRadial(const Shape& shape, const ImageStyle& style) {
  Vector2 center = shape.rect.Center(), half = shape.rect.size * 0.5f;
  // Finds the point on the rect's border for an angle, starting at the top and going clockwise, or
  // the other way if reversed. Dividing by the larger part moves the point from the circle to a
  // square: an eighth of a turn gives (1, 1), the upper right corner.
  auto edge = [&](float turns) {
    float angle = turns * 2 * Pi, x = std::sin(angle), y = std::cos(angle);
    return center + Vector2(style.reversed ? -x : x, y) / std::max(std::fabs(x), std::fabs(y)) * half;
  };
  float amount = Clamp01(style.fillAmount);
  // An amount of 0.3 gives slices up to 0.125, 0.25 and 0.3.
  for (float from = 0; from < amount; from += 0.125f) {
    Vector2 end = edge(std::min(from + 0.125f, amount));
    // The last corner is doubled, which turns the quad into a triangle.
    AddCorners(shape, {center, edge(from), end, end});
  }
}

void CanvasPainter::Text(const TextLayout& layout, Vector2 min, const Color& tint) {
  // Spaces and control characters have nothing to draw.
  for (const PlacedLetter& letter : layout.Letters())
    if (letter.letter > ' ') AddLetter(letter, min + letter.pen, layout.FontSize(), letter.color * tint);
}

// Has to be called before Text if the outline should lie behind the letters.
void CanvasPainter::TextOutline(const TextLayout& layout, Vector2 min, const Color& color) {
  for (const PlacedLetter& letter : layout.Letters())
    if (letter.letter > ' ') AddLetter(letter, min + letter.pen, layout.FontSize(), color, true);
}

void CanvasPainter::AddLetter(const PlacedLetter& letter, Vector2 pen, float size, const Color& tint, bool isOutline) {
  float unit = transform.Scale();
  if (unit <= 0 || size <= 0) return;
  int drawn = DrawnSize(size * unit, changesSize);
  const Glyph& glyph = Font::Current().GetGlyph(letter.letter, drawn, letter.bold, isOutline);
  if (!glyph.page) return;
  Use(CanvasContent::Letters, glyph.page);
  // Leads from rendered pixels back to canvas units: size 20 at a scale of 2 is rendered at 40,
  // which gives 0.5.
  float scale = size / float(drawn);
  Rect rect{pen + glyph.offset * scale, glyph.size * scale};
  // Text that isn't rotated is sharp on whole pixels.
  if (transform.xAxis.y == 0 && transform.yAxis.x == 0) {
    // Rounding happens in pixels, and the shift is then converted back: 10.3 at a scale of 2 moves
    // the letter by -0.15.
    Vector2 at = transform.Point(rect.min);
    rect.min += Vector2(std::round(at.x) - at.x, std::round(at.y) - at.y) / unit;
  }
  Add({.rect = rect, .uv = glyph.uv, .color = tint, .bottomColor = tint, .hasEdge = false}, rect);
}

bool CanvasPainter::ShowsSameAs(const CanvasPainter& other) const {
  static_assert(sizeof(CanvasVertex) == 13 * sizeof(float));  // no padding, which could differ
  auto isSame = [](const CanvasBatch& a, const CanvasBatch& b) {
    // `first` needn't be compared, since it follows from the counts of the batches before.
    return a.letters == b.letters && a.picture == b.picture && a.HasMasksOf(b) && a.count == b.count;
  };
  // The sizes must be equal before the bytes are compared, or the comparison could read past the
  // end of the other list.
  return vertices.size() == other.vertices.size() &&
         !std::memcmp(vertices.data(), other.vertices.data(), vertices.size() * sizeof(CanvasVertex)) &&
         std::ranges::equal(batches, other.batches, isSame);
}

}  // namespace Engine
