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

// The look of a rounded rect that is drawn without a texture. Lengths are in the units of the rect.
struct PanelStyle {
  Color color = Color::White();
  Color bottomColor = Color::Clear();  // a gradient leads to this colour, unless it is clear
  float radius = 0;
  float softness = 0;  // how far the edge fades, in addition to a pixel of anti-aliasing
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
  // The left, bottom, right and top borders, which keep their size when the image is stretched, in pixels of the
  // texture.
  float borders[4] = {0, 0, 0, 0};
  // Shows only a share of the image: from the left, from the bottom, or clockwise from the top. `reversed` runs the
  // other way.
  FillMethod fill = FillMethod::None;
  float fillAmount = 1;
  bool reversed = false;
  float radius = 0;  // cuts the image to a rounded rect
};

// A quad shows its plain colour, or a letter or picture that is tinted with it.
enum class CanvasContent { Plain, Letters, Picture };

// A vertex of a quad that is cut to a rounded rect. Lengths are in screen pixels.
struct CanvasVertex {
  Vector2 position, uv;
  Vector2 fromCenter, halfSize;  // of the rounded rect
  float radius, softness, ring;  // `ring` is the outline's width, or 0 to fill the shape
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

// The quads of one draw call. With its two textures, it can draw the panels, texts and icons of a list together.
struct CanvasBatch {
  static constexpr int MaxMasks = 4;

  CanvasTexture letters, picture;
  Rect clip;  // nothing is drawn outside
  // The masks with round corners. If there are too many, the outermost ones only clip to their rects.
  std::array<CanvasMask, MaxMasks> masks{};
  int maskCount = 0;
  int first = 0, count = 0;  // quads

  bool HasMasksOf(const CanvasBatch& other) const {
    return clip == other.clip && maskCount == other.maskCount && masks == other.masks;
  }
};

// Records what a canvas shows, back to front, in screen pixels from the bottom left. Needs no display.
class CanvasPainter {
 public:
  // Removes everything, but keeps the memory.
  void Clear();

  // Converts the coordinates of the calls below to screen pixels.
  void SetTransform(const Transform2D& value) { transform = value; }
  const Transform2D& GetTransform() const { return transform; }
  // Multiplies the alpha of everything that follows.
  void SetAlpha(float value) { alpha = value; }
  // For text that grows and shrinks all the time. Its letters are rendered at a few sizes only, since they would
  // otherwise fill many textures.
  void SetChangesSize(bool value) { changesSize = value; }

  // Clips what follows to a rect, until `PopMask`. With masks within masks, only what lies in all of them is drawn. A
  // rotated mask clips to the upright rect around it.
  void PushMask(const Rect& rect, float radius = 0);
  void PopMask();

  void Panel(const Rect& rect, const PanelStyle& style);
  void Image(const Rect& rect, const std::shared_ptr<const Texture>& texture, const ImageStyle& style = {});
  // `min` is the lower left of the layout's box.
  void Text(const TextLayout& layout, Vector2 min, const Color& tint = Color::White());
  // Draws the same letters, a little fatter. Beneath a text, they keep it readable on any background.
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
  // Sets what the quads that follow show.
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
