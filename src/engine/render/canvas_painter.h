#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths.h"
#include "engine/render/matrix.h"

namespace Engine {

class TextLayout;
class Texture;
struct PlacedLetter;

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

// What a quad's colour is multiplied with.
enum class CanvasContent { Plain, Letters, Picture };

// One corner of a quad, which shows what a rounded rect leaves of it. That is measured in screen pixels.
struct CanvasVertex {
  Vector2 position, uv;
  Vector2 fromCenter, halfSize;  // of the rounded rect
  float radius, softness, ring;  // a ring of this width, or the whole shape at 0
  float content;                 // a CanvasContent
  std::uint32_t color;
};

struct CanvasMask {
  Rect rect;
  float radius = 0;

  bool operator==(const CanvasMask&) const = default;
};

struct CanvasTexture {
  std::shared_ptr<const Texture> texture;
  unsigned version = 0;

  bool operator==(const CanvasTexture&) const = default;
};

// Quads that are drawn in one go. They show two textures, so that a list's panels, texts and icons go together.
struct CanvasBatch {
  static constexpr int MaxMasks = 4;

  CanvasTexture letters, picture;
  Rect clip;  // nothing shows outside
  // Those with round corners; of too many, the inner ones. The others still cut to their rects.
  std::array<CanvasMask, MaxMasks> masks{};
  int maskCount = 0;
  int first = 0, count = 0;  // quads

  bool HasMasksOf(const CanvasBatch& other) const {
    return clip == other.clip && maskCount == other.maskCount && masks == other.masks;
  }
};

// Takes down what a canvas shows, back to front, in screen pixels from the bottom left. Needs no display.
class CanvasPainter {
 public:
  // Begins anew, in the same memory.
  void Clear();

  // From the units of the calls below to screen pixels.
  void SetTransform(const Transform2D& value) { transform = value; }
  const Transform2D& GetTransform() const { return transform; }
  // Multiplied with the alpha of all that follows.
  void SetAlpha(float value) { alpha = value; }
  // Letters that grow and shrink all the time are drawn at a few sizes only, or they would fill page after page.
  void SetChangesSize(bool value) { changesSize = value; }

  // Until the mask is taken off, things show inside it only; masks within masks show what lies in all of them. A
  // turned mask counts with the upright rect around it.
  void PushMask(const Rect& rect, float radius = 0);
  void PopMask();

  void Panel(const Rect& rect, const PanelStyle& style);
  void Image(const Rect& rect, const std::shared_ptr<const Texture>& texture, const ImageStyle& style = {});
  // Where the layout's own rect begins.
  void Text(const TextLayout& layout, Vector2 min, const Color& tint = Color::White());
  // The same letters, a little fatter: what lies beneath a text that must be read on any ground.
  void TextOutline(const TextLayout& layout, Vector2 min, const Color& color);

  bool ShowsSameAs(const CanvasPainter& other) const;
  const std::vector<CanvasVertex>& Vertices() const { return vertices; }
  const std::vector<CanvasBatch>& Batches() const { return batches; }

 private:
  struct Shape;

  void Add(const Shape& shape, const Rect& part);
  void AddCorners(const Shape& shape, const Vector2 (&corners)[4]);
  void AddSliced(const Shape& shape, const Texture& texture, const ImageStyle& style);
  void AddRadial(const Shape& shape, const ImageStyle& style);
  void AddLetter(const PlacedLetter& letter, Vector2 pen, float size, const Color& tint, bool isOutline = false);
  CanvasBatch NewBatch() const;
  // For the quads that follow.
  void Use(CanvasContent next, const std::shared_ptr<const Texture>& texture = nullptr);

  Transform2D transform;
  float alpha = 1;
  bool changesSize = false;
  std::vector<CanvasMask> masks;
  bool masksChanged = true;
  CanvasContent content = CanvasContent::Plain;
  std::vector<CanvasVertex> vertices;
  std::vector<CanvasBatch> batches;
};

}  // namespace Engine
