#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>

#include "engine/maths.h"

namespace Engine {

// Where a letter lies in the pages of the atlas, and beside the pen; in pixels of the size it was drawn for.
struct Glyph {
  int page = 0;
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
  bool HasFixedWidths() const { return fixedWidths; }
  void SetHasFixedWidths(bool value) { fixedWidths = value; }

  float Advance(char32_t letter, float size, bool bold) const;
  float Ascent(float size) const { return size * ascent; }
  float LineHeight(float size) const { return size * lineHeight; }

  // Drawn at a size in whole pixels when first asked for.
  const Glyph& GetGlyph(char32_t letter, int pixels, bool bold);

  // The game's own content first, then where packages put it; empty if it is nowhere.
  static std::filesystem::path Find(std::string_view file);

  struct Atlas;
  Atlas& GetAtlas() { return *atlas; }

 private:
  struct Faces;

  std::unique_ptr<Faces> faces;
  std::unique_ptr<Atlas> atlas;
  bool fixedWidths = true;
  float ascent = 0.85f, lineHeight = 1.2f;
};

}  // namespace Engine
