#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>

#include "engine/maths.h"

namespace Engine {

class Texture;

// A letter's picture: its place on a page, and beside the pen, in pixels of the size it was drawn for.
struct Glyph {
  std::shared_ptr<const Texture> page;
  Rect uv;
  Vector2 offset, size;  // from the pen on the base line to the lower left
};

// The typeface of the game: Latin and Korean in one, regular and bold.
class Font {
 public:
  static Font& Current();
  Font();
  ~Font();
  Font(const Font&) = delete;

  // Every letter as wide as its kind, whatever typeface is installed: so sizes repeat on every machine. On until
  // something is drawn.
  void SetHasFixedWidths(bool value) { fixedWidths = value; }

  float Advance(char32_t letter, float size, bool bold) const;
  // The same whether widths are fixed or not.
  float LineHeight(float size) const { return size * 1.25f; }
  // From a line's top to the base line: puts letters into the middle for the eye.
  float Baseline(float size) const { return size * 0.97f; }

  // Drawn at a size in whole pixels when first asked for. The outline is the letter itself, fatter all round.
  const Glyph& GetGlyph(char32_t letter, int pixels, bool bold, bool isOutline = false);

  // The game's own content first, then where packages put it; empty if it is nowhere.
  static std::filesystem::path Find(std::string_view file);

 private:
  struct Atlas;
  struct Faces;

  std::unique_ptr<Faces> faces;
  std::unique_ptr<Atlas> atlas;
  bool fixedWidths = true;
};

}  // namespace Engine
