#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>

#include "engine/maths.h"

namespace Engine {

class Texture;

// The image of a letter: its place on a texture, and where to draw it relative to the pen. `offset` and `size` are in
// pixels, at the size for which the letter was rendered.
struct Glyph {
  std::shared_ptr<const Texture> page;
  Rect uv;
  Vector2 offset, size;  // `offset` leads from the pen on the baseline to the lower left
};

// The typeface of the game: Latin and Korean in one, regular and bold.
class Font {
 public:
  static Font& Current();
  Font();
  ~Font();
  Font(const Font&) = delete;

  // Gives all Latin letters one width and all Korean ones twice that, whatever typeface is installed, so that tests get
  // the same layout on every machine. On until a `Renderer` needs the real widths.
  void SetHasFixedWidths(bool value) { fixedWidths = value; }

  float Advance(char32_t letter, float size, bool bold) const;
  float LineHeight(float size) const { return size * 1.25f; }
  // From the top of a line to its baseline. Makes letters look centred in their line.
  float Baseline(float size) const { return size * 0.97f; }

  // Renders the letter when it is first asked for. The outline is the same letter, but fatter on all sides.
  const Glyph& GetGlyph(char32_t letter, int pixels, bool bold, bool isOutline = false);

  // Looks for a font file in the game's content, and then in the system's folders. Empty if there is none.
  static std::filesystem::path Find(std::string_view file);

 private:
  struct Atlas;
  struct Faces;

  std::unique_ptr<Faces> faces;
  std::unique_ptr<Atlas> atlas;
  bool fixedWidths = true;
};

}  // namespace Engine
