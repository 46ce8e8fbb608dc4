#pragma once
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace Engine {

enum class TextAlign { Start, Middle, End };  // left or top, middle, right or bottom
enum class TextOverflow { Overflow, Ellipsis };

struct TextStyle {
  float size = 24;
  float minSize = 0;  // when set, text that doesn't fit shrinks down to it
  bool bold = false;
  bool wraps = true;
  bool hasTags = true;  // <color=#RRGGBB> and <b> change the look and aren't text
  TextAlign horizontal = TextAlign::Start, vertical = TextAlign::Start;
  float lineSpacing = 1;
  TextOverflow overflow = TextOverflow::Overflow;
  Color color = Color::White();
};

struct PlacedLetter {
  char32_t letter;
  Vector2 pen;  // on the base line, from the lower left of the box
  float advance;
  Color color;
  bool bold;
};

// Text in its lines and places. Needs no display.
class TextLayout {
 public:
  explicit TextLayout(std::string_view text = {}, const TextStyle& style = {}, Vector2 box = {});

  // In one line for each paragraph.
  static Vector2 PreferredSize(std::string_view text, const TextStyle& style);
  // As high as it gets within a width.
  static float PreferredHeight(std::string_view text, const TextStyle& style, float width);

  // What the visible text takes.
  const Rect& Rendered() const { return rendered; }
  // Smaller than the style's when it had to shrink.
  float FontSize() const { return fontSize; }
  int LineCount() const { return int(lines.size()); }
  // One for each letter of the text, blanks and line ends included; what the ellipsis replaced is left out.
  const std::vector<PlacedLetter>& Letters() const { return letters; }

 private:
  struct Line {
    int first, end;
    float width;
  };

  void SetSize(float size);
  void Break(const TextStyle& style, float width);
  void EndLine(int first, int end);
  Vector2 Needed(const TextStyle& style) const;
  bool Fits(const TextStyle& style, Vector2 box) const;
  void Shrink(const TextStyle& style, Vector2 box);
  void Shorten(const TextStyle& style, Vector2 box);
  void Place(const TextStyle& style, Vector2 box);

  std::vector<PlacedLetter> letters;
  std::vector<Line> lines;
  Rect rendered;
  float fontSize = 0;
};

}  // namespace Engine
