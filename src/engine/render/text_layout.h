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
  Vector2 pen;  // on the baseline, from the lower left of the box
  float advance;
  Color color;
  bool bold;
};

// Breaks text into lines and places its letters in a box. Needs no display.
class TextLayout {
 public:
  explicit TextLayout(std::string_view text = {}, const TextStyle& style = {}, Vector2 box = {});

  // The size of the text if lines only end at its own line breaks.
  static Vector2 PreferredSize(std::string_view text, const TextStyle& style);
  // The height of the text if lines are broken at this width.
  static float PreferredHeight(std::string_view text, const TextStyle& style, float width);

  // The part of the box that the text takes up.
  const Rect& Rendered() const { return rendered; }
  // Smaller than the style's size if the text had to shrink.
  float FontSize() const { return fontSize; }
  int LineCount() const { return int(lines.size()); }
  // Includes blanks and line ends, but not the letters that an ellipsis has replaced.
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
