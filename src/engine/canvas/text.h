#pragma once
#include <optional>
#include <string>

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"
#include "engine/render/text_layout.h"

namespace Engine {

// Text on a canvas. Tags can change its colour, and don't count as text.
class Text : public Graphic, public LayoutSizes {
 public:
  FIELDS(Graphic, text, size, minSize, bold, wraps, horizontal, vertical, lineSpacing, overflow)

  const std::string& GetText() const { return text; }
  void SetText(std::string value);
  float Size() const { return size; }
  void SetSize(float value);
  void SetBold(bool value);
  void SetWraps(bool value);
  void SetAlignment(TextAlign newHorizontal, TextAlign newVertical = TextAlign::Middle);

  // The size that the text needs if its lines may have this width. With 0, lines only end at the text's own line
  // breaks.
  Vector2 PreferredValues(float width = 0) const;
  // The width of another text in this style, on one line.
  float WidthOf(const std::string& other) const;
  const TextLayout& Layout();
  // The names of font and material, as in the game's font table. A font whose name ends in "Bold" makes the text bold.
  const std::string& Font() const { return font; }
  void SetFont(std::string name);
  std::string fontMaterial;

  float PreferredSize(int axis) override;
  void OnRectSizeChanged() override { layout.reset(); }
  void OnMadeForField() override;

 protected:
  void Paint(CanvasPainter& painter) override;

 private:
  void Changed();
  TextStyle Style() const;

  std::string text, font;
  float size = 26, minSize = 0, lineSpacing = 1;
  bool bold = false, wraps = true;
  TextAlign horizontal = TextAlign::Start, vertical = TextAlign::Middle;
  TextOverflow overflow = TextOverflow::Overflow;
  std::optional<TextLayout> layout;
};

}  // namespace Engine
