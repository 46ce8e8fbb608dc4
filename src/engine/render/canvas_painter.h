#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths.h"
#include "engine/render/matrix.h"

namespace Engine {

class TextLayout;
class Texture;

// A rounded rect that needs no artwork. Lengths are in the units of the rect.
struct PanelStyle {
  Color color = Color::White();
  Color bottomColor = Color::Clear();  // the colour runs to this one, unless it is clear
  float radius = 0;
  float softness = 0;  // how far the edge fades, beside the pixel that smooths it
  float outline = 0;
  Color outlineColor = Color::Black();
  Color shadowColor = Color::Clear();
  Vector2 shadowOffset{0, -4};
  float shadowBlur = 12;
};

enum class FillMethod { None, Horizontal, Vertical, Radial };

struct ImageStyle {
  Color tint = Color::White();
  Rect uv{{0, 0}, {1, 1}};
  // Sliced: the texture's borders in its pixels, which keep their size: left, bottom, right, top.
  float borders[4] = {0, 0, 0, 0};
  float borderScale = 1;
  // Which share is shown: from the left or the bottom, or clockwise from the top; `reversed` from the other end.
  FillMethod fill = FillMethod::None;
  float fillAmount = 1;
  bool reversed = false;
  float radius = 0;  // cuts the image to a rounded rect
};

// One corner of a quad. Its shape is a rounded rect about the middle of the quad, measured in screen pixels.
struct CanvasVertex {
  Vector2 position, uv;
  Vector2 fromCenter, halfSize;
  float radius, softness, ring;  // a ring of this width, or the whole shape at 0
  std::uint32_t color;
};

struct CanvasMask {
  Rect rect;
  float radius = 0;
};

// Quads that are drawn in one go.
struct CanvasBatch {
  std::shared_ptr<const Texture> texture;  // a page of letters when there is none
  int page = 0;
  Rect clip;                      // nothing shows outside
  std::vector<CanvasMask> masks;  // those with round corners
  int first = 0, count = 0;       // quads
};

// Takes down what a canvas shows, back to front, in screen pixels from the bottom left. Needs no display.
class CanvasPainter {
 public:
  CanvasPainter();

  // From the units of the calls below to screen pixels.
  void SetTransform(const Transform2D& value) { transform = value; }
  const Transform2D& GetTransform() const { return transform; }
  // Multiplied with the alpha of all that follows.
  void SetAlpha(float value) { alpha = value; }

  // Until the mask is taken off, things show inside it only; masks within masks show what lies in all of them. A
  // turned mask counts with the upright rect around it.
  void PushMask(const Rect& rect, float radius = 0);
  void PopMask();

  void Panel(const Rect& rect, const PanelStyle& style);
  void Image(const Rect& rect, const std::shared_ptr<const Texture>& texture, const ImageStyle& style = {});
  // Where the layout's own rect begins.
  void Text(const TextLayout& layout, Vector2 min, const Color& tint = Color::White());
  // Any four corners, clockwise from the bottom left.
  void Quad(const Vector2 (&corners)[4], const Color& color);

  const std::vector<CanvasVertex>& Vertices() const { return vertices; }
  const std::vector<CanvasBatch>& Batches() const { return batches; }

 private:
  struct Shape;

  void AddQuad(const Shape& shape);
  void UseTexture(const std::shared_ptr<const Texture>& texture, int page = 0);
  void Slice(const Rect& rect, const Texture& texture, const ImageStyle& style, Shape shape);
  void Radial(const Rect& rect, const ImageStyle& style, Shape shape);

  Transform2D transform;
  float alpha = 1;
  std::vector<CanvasMask> masks;
  std::vector<CanvasVertex> vertices;
  std::vector<CanvasBatch> batches;
};

}  // namespace Engine
