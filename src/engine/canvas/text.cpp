/*
 * Draws a styled text and tells layouts how much room it needs. `Layout` builds the lines on first
 * use and keeps them until a setter or a new rect size drops them. Setters that can change the
 * wanted size go through `Changed`, which also marks the rect's layout as dirty.
 */
#include "engine/canvas/text.h"

#include "engine/canvas/theme.h"
#include "engine/rect_transform.h"
#include "engine/render/canvas_painter.h"
#include "engine/scene_object.h"

namespace Engine {

void Text::Changed() {
  layout.reset();
  if (auto* rect = Object().Rect()) rect->MarkLayoutDirty();
}

void Text::SetText(std::string value) {
  if (text == value) return;
  text = std::move(value);
  Changed();
}

void Text::SetSize(float value) {
  size = value;
  Changed();
}

void Text::SetBold(bool value) {
  bold = value;
  Changed();
}

void Text::SetFont(std::string name) {
  font = std::move(name);
  // Also calls `Changed`, so the new font needs no call of its own.
  SetBold(font.ends_with("Bold"));
}

void Text::SetWraps(bool value) {
  wraps = value;
  Changed();
}

void Text::SetAlignment(TextAlign newHorizontal, TextAlign newVertical) {
  horizontal = newHorizontal;
  vertical = newVertical;
  // Alignment doesn't change the size that the text needs, so the rect isn't marked.
  layout.reset();
}

TextStyle Text::Style() const {
  TextStyle style;
  style.size = size;
  style.minSize = minSize;
  style.bold = bold;
  style.wraps = wraps;
  style.horizontal = horizontal;
  style.vertical = vertical;
  style.lineSpacing = lineSpacing;
  style.overflow = overflow;
  return style;
}

Vector2 Text::PreferredValues(float width) const {
  Vector2 oneLine = TextLayout::PreferredSize(text, Style());
  if (width <= 0 || oneLine.x <= width || !wraps) return oneLine;
  return {width, TextLayout::PreferredHeight(text, Style(), width)};
}

float Text::WidthOf(const std::string& other) const { return TextLayout::PreferredSize(other, Style()).x; }

float Text::PreferredSize(int axis) {
  // The height depends on the rect's present width, so the width has to be set before the height
  // is asked for.
  return axis == 0 ? PreferredValues().x : PreferredValues(Object().Rect() ? Object().Rect()->Size().x : 0).y;
}

const TextLayout& Text::Layout() {
  if (!layout) layout.emplace(text, Style(), Object().Rect()->Size());
  return *layout;
}

void Text::Paint(CanvasPainter& painter) { painter.Text(Layout(), Object().Rect()->Rect().min, RenderedColor()); }

void Text::OnMadeForField() {
  Graphic::OnMadeForField();
  Object().Rect()->SetSize({Theme::ControlSize.x, Theme::TextSize * 1.5f});
  SetColor(Theme::Ink);
  SetTakesPointers(false);
  text = Theme::CaptionOf(Object().Name());
  // The search is case-sensitive: "textTitle" gets the large bold style, "subtitle" doesn't.
  size = Object().Name().find("Title") != std::string::npos ? Theme::TitleSize : Theme::TextSize;
  bold = size == Theme::TitleSize;
}

}  // namespace Engine
