/*
 * Turns a string into letters with pen positions inside a box. The constructor measures the
 * letters, breaks them into lines, then may shrink, even out or shorten them, and places them
 * last, because every earlier step can move or remove letters. Lines are index ranges into
 * `letters`, and their widths are sums of the advances, so a new font size calls for another
 * `Break`, and cutting letters for a repair of the last line. Heights count upwards from the
 * bottom of the box.
 */
#include "engine/render/text_layout.h"

#include "engine/render/font.h"
#include "engine/render/rich_text.h"

namespace Engine {

namespace {

// Serves as a box side too long to matter, and in `Place` as the start of a search for the
// smallest x.
constexpr float NoLimit = 1e9f;
// Boxes often have exactly the width of their text, so sums of widths may exceed them by a rounding error.
constexpr float Rounding = 0.01f;

bool IsBlank(char32_t letter) { return letter == ' ' || letter == '\n' || letter == '\r' || letter == '\t'; }

// Chinese and Japanese letters: a line may end between any two of them. Korean has blanks between its words.
bool IsSyllable(char32_t letter) {
  return (letter >= 0x3041 && letter < 0x3130) || (letter >= 0x3190 && letter < 0xA960) ||
         (letter >= 0xF900 && letter < 0xFB00);
}

// A run of blanks stays with the line before it: in "a b" there is no break before the blank, but
// one after it.
bool MayBreakBetween(char32_t before, char32_t after) {
  if (IsBlank(after)) return false;
  if (IsBlank(before)) return true;
  if (IsSyllable(after)) return IsSyllable(before) || before == ',' || before == '.' || before == '!' || before == '?';
  return false;
}

float Share(TextAlign align) { return align == TextAlign::Start ? 0 : align == TextAlign::Middle ? 0.5f : 1; }

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vector2 box) {
  for (const RichLetter& rich : ReadRichText(text, style.hasTags, style.color, style.bold))
    letters.push_back({rich.letter, {}, 0, rich.color, rich.bold});
  SetSize(style.size);
  Break(style, box.x);
  if (style.minSize > 0) Shrink(style, box);
  // Centred text gets lines of about the same length, so that no single word is left for the last one. It keeps its
  // number of lines.
  if (auto count = lines.size(); style.horizontal == TextAlign::Middle && count > 1) {
    // Halves the range between a width that is too narrow and one that will do. In a box 256 wide,
    // the first try is 128, the next 64 or 192, and after eight the bounds are 1 apart.
    float width = box.x, tooNarrow = 0;
    for (int tries = 0; tries < 8; ++tries) {
      float middle = (tooNarrow + width) / 2;
      Break(style, middle);
      (lines.size() > count || !Fits(style, {middle, NoLimit}) ? tooNarrow : width) = middle;
    }
    // The last try may have been too narrow, so `lines` must be made again from the width that is
    // kept.
    Break(style, width);
  }
  if (style.overflow == TextOverflow::Ellipsis) Shorten(style, box);
  Place(style, box);
}

Vector2 TextLayout::PreferredSize(std::string_view text, const TextStyle& style) {
  if (text.empty()) return {};
  TextStyle free = style;
  free.wraps = false;
  free.minSize = 0;
  free.overflow = TextOverflow::Overflow;
  return TextLayout(text, free, {NoLimit, NoLimit}).Needed(style);
}

float TextLayout::PreferredHeight(std::string_view text, const TextStyle& style, float width) {
  if (text.empty()) return 0;
  // Shrinking and shortening would hide how much room the whole text needs at the style's own
  // size.
  TextStyle free = style;
  free.minSize = 0;
  free.overflow = TextOverflow::Overflow;
  return TextLayout(text, free, {width, NoLimit}).Needed(style).y;
}

// Leaves `lines` with the widths of the old size, so callers run `Break` next.
void TextLayout::SetSize(float size) {
  fontSize = size;
  const Font& font = Font::Current();
  for (PlacedLetter& letter : letters) letter.advance = font.Advance(letter.letter, size, letter.bold);
}

// Fills each line as far as it goes; `chance` is the latest index at which a new line may begin.
// With "ab cd", advances of 10 and a width of 45, the `d` would reach 50, so the line ends at
// index 3. The `c` moves down with it, and the lines are 0 to 3 and 3 to 5, each 20 wide.
void TextLayout::Break(const TextStyle& style, float width) {
  lines.clear();
  int first = 0, chance = 0, count = int(letters.size());
  float x = 0;
  for (int i = 0; i < count; ++i) {
    if (i > first && MayBreakBetween(letters[i - 1].letter, letters[i].letter)) chance = i;
    // Blanks may hang over the edge, as `EndLine` doesn't count them. `i > first` gives each line
    // at least one letter, even in a box narrower than that letter.
    bool isFull = style.wraps && i > first && !IsBlank(letters[i].letter) && x + letters[i].advance > width + Rounding;
    if (isFull) {
      // A chance at or before `first` was used up by an earlier line. The word then fills the
      // whole line, and is cut before this letter.
      int end = chance > first ? chance : i;
      EndLine(first, end);
      first = end;
      x = 0;
      for (int j = first; j < i; ++j) x += letters[j].advance;
    }
    x += letters[i].advance;
    if (letters[i].letter == '\n') {
      EndLine(first, i + 1);
      first = i + 1;
      x = 0;
    }
  }
  // Runs for empty text, too, so `lines` is never empty, which `Shorten` relies on. A text that
  // ends in a line break gets an empty last line.
  EndLine(first, count);
}

// Blanks at the end of a line take no room.
void TextLayout::EndLine(int first, int end) {
  int visible = end;
  while (visible > first && IsBlank(letters[visible - 1].letter)) --visible;
  float width = 0;
  for (int i = first; i < visible; ++i) width += letters[i].advance;
  // `end` still covers the blanks, so that the lines join without gaps and `Place` reaches every
  // letter.
  lines.push_back({first, end, width});
}

Vector2 TextLayout::Needed(const TextStyle& style) const {
  float width = 0;
  for (const Line& line : lines) width = std::max(width, line.width);
  const Font& font = Font::Current();
  // The first line takes its full height, each further one a spacing: three lines of height 20
  // with a spacing of 1.5 need 20 * (1 + 2 * 1.5) = 80.
  float height = font.LineHeight(fontSize) * (1 + float(lines.size() - 1) * style.lineSpacing);
  return {width, height};
}

bool TextLayout::Fits(const TextStyle& style, Vector2 box) const {
  Vector2 needed = Needed(style);
  // A word broken in two doesn't count as fitting.
  for (std::size_t i = 1; i < lines.size(); ++i) {
    // The line end is checked separately, because `MayBreakBetween` refuses a blank as the next
    // letter, and an empty or indented line after a line break isn't a broken word.
    char32_t before = letters[lines[i].first - 1].letter;
    if (lines[i].first < int(letters.size()) && !MayBreakBetween(before, letters[lines[i].first].letter) &&
        before != '\n')
      return false;
  }
  return needed.x <= box.x + Rounding && needed.y <= box.y + Rounding;
}

void TextLayout::Shrink(const TextStyle& style, Vector2 box) {
  while (fontSize > style.minSize && !Fits(style, box)) {
    // Steps are 4% of the size, but at least 0.5, which takes over below 12.5. Stopping exactly at
    // `minSize` ends the loop, even if the text still doesn't fit.
    SetSize(std::max(style.minSize, fontSize - std::max(0.5f, fontSize * 0.04f)));
    Break(style, box.x);
  }
}

void TextLayout::Shorten(const TextStyle& style, Vector2 box) {
  const Font& font = Font::Current();
  float spacing = font.LineHeight(fontSize) * style.lineSpacing;
  // With a box 70 high, lines of 20 and a spacing of 30, 50 / 30 gives one further line, so there
  // is room for 2. One line stays even if the box is too low for it.
  int room = 1 + std::max(0, int((box.y + Rounding - font.LineHeight(fontSize)) / spacing));
  bool isTooHigh = int(lines.size()) > room;
  if (isTooHigh) lines.resize(room);
  Line& last = lines.back();
  if (!isTooHigh && last.width <= box.x + Rounding) return;
  int end = last.end;
  while (end > last.first && IsBlank(letters[end - 1].letter)) --end;
  float width = 0;
  for (int i = last.first; i < end; ++i) width += letters[i].advance;
  // Copied before `letters` is cut, so that the dots take on the colour and weight of the letter
  // they follow.
  PlacedLetter dots = letters[std::max(end - 1, 0)];
  dots.letter = U'…';
  dots.advance = font.Advance(dots.letter, fontSize, dots.bold);
  while (end > last.first && width + dots.advance > box.x + Rounding) width -= letters[--end].advance;
  // Also drops the letters of the lines removed above, so that the dots end both `letters` and the
  // last line.
  letters.resize(end);
  letters.push_back(dots);
  last.end = end + 1;
  last.width = width + dots.advance;
}

void TextLayout::Place(const TextStyle& style, Vector2 box) {
  const Font& font = Font::Current();
  Vector2 needed = Needed(style);
  // In a box 100 high, text of 40 has its top at 100, 70 or 40. Text that is too high gives a
  // negative difference, and in the middle sticks out equally at both ends.
  float top = box.y - (box.y - needed.y) * Share(style.vertical);
  rendered = {{NoLimit, top - needed.y}, needed};
  float base = top - font.Baseline(fontSize);
  for (const Line& line : lines) {
    float x = (box.x - line.width) * Share(style.horizontal);
    // The widest line starts furthest left, so this x and the needed width together span all
    // lines.
    rendered.min.x = std::min(rendered.min.x, x);
    for (int i = line.first; i < line.end; ++i) {
      letters[i].pen = {x, base};
      x += letters[i].advance;
    }
    base -= font.LineHeight(fontSize) * style.lineSpacing;
  }
}

}  // namespace Engine
