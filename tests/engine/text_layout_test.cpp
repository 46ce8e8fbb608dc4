/*
 * Checks how a text is laid out in a box: where lines break, how large the text is, what its tags
 * do and how it is aligned, shrunk or cut off. Most tests change the fixture's style, build a
 * TextLayout from it and compare sizes or the lines that come out. The last test asks the font
 * itself for letters that fonts often lack.
 */
#include "engine/render/text_layout.h"

#include <gtest/gtest.h>

#include "engine/render/font.h"
#include "engine/render/rich_text.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

// Latin letters are 10 units wide, Korean ones 20. Lines are 25 units high.
class TextLayoutTest : public testing::Test {
 protected:
  // Writes the layout as a short string: '|' where the pen moves to another height, '~' for the
  // dots at the end and 'K' for other letters outside ASCII. Heights are compared exactly, so
  // letters of one line must share the same value. The layout needs at least one letter, because
  // front() is called on it.
  static std::string Lines(const TextLayout& layout) {
    std::string text;
    float base = layout.Letters().front().pen.y;
    for (const PlacedLetter& letter : layout.Letters()) {
      if (letter.pen.y != base) text += '|';
      base = letter.pen.y;
      if (letter.letter != '\n') text += letter.letter < 128 ? char(letter.letter) : letter.letter == U'…' ? '~' : 'K';
    }
    return text;
  }

  TestApp app;
  TextStyle style{.size = 20};
};

}  // namespace

TEST_F(TextLayoutTest, BreaksLines) {
  struct Case {
    const char *text, *lines;
    float width;
  };
  // "one two" is 7 letters or 70 units wide, so it fits into 70 but not into 60. Spaces at a
  // line's end may stick out: "one  two " would need 90 of the 80 units. Korean words stay whole
  // where they can, while Chinese characters may part anywhere. Even with no width at all each
  // line gets one letter.
  for (const Case& c : {
           Case{"one two", "one |two", 60},
           Case{"one two", "one two", 70},
           Case{"one  two three", "one  two |three", 80},
           Case{"abcdefgh", "abcd|efgh", 40},
           Case{"a\nb", "a|b", 100},
           Case{"가나다라", "KK|KK", 59},
           Case{"日本語.", "KK|K.", 60},  // no full stop alone on a line
           Case{"ok 가나 yes", "ok |KK |yes", 55},
           Case{"ok 日本 yes", "ok K|K |yes", 55},
           Case{"abc", "a|b|c", 0},
       })
    EXPECT_EQ(Lines(TextLayout(c.text, style, {c.width, 100})), c.lines) << c.text;
}

TEST_F(TextLayoutTest, CentredLinesHaveSimilarLengths) {
  style.horizontal = TextAlign::Middle;
  // Filling the first line as far as possible would give "one two three", 130 of 140 units, and
  // leave "four" alone.
  EXPECT_EQ(Lines(TextLayout("one two three four", style, {140, 100})), "one two |three four");
  EXPECT_EQ(Lines(TextLayout("one two three", style, {140, 100})), "one two three");
  EXPECT_EQ(Lines(TextLayout("one\ntwo three four", style, {130, 100})), "one|two three |four");
  // A word wider than the box is still broken where the room ends.
  EXPECT_EQ(Lines(TextLayout("abcdefgh ij", style, {60, 100})), "abcdef|gh ij");
}

TEST_F(TextLayoutTest, MeasuresWhatIsSeen) {
  EXPECT_EQ(TextLayout::PreferredSize("abc", style), Vector2(30, 25));
  // The spaces before the line break don't count, so the width is that of "abc".
  EXPECT_EQ(TextLayout::PreferredSize("abc  \nab", style), Vector2(30, 50));
  EXPECT_EQ(TextLayout::PreferredSize("<color=#FF0000>a</color><#00FF00>b</color><b>c</b>", style), Vector2(30, 25));
  // An unknown tag is plain text, here four letters of 10 units.
  EXPECT_EQ(TextLayout::PreferredSize("a<c>", style), Vector2(40, 25));
  EXPECT_EQ(TextLayout::PreferredSize("", style), Vector2());
  EXPECT_EQ(TextLayout::PreferredHeight("one two", style, 40), 50);
  style.lineSpacing = 2;
  // The spacing stretches the step between lines but not the first line: 25 + 2 * 25 = 75.
  EXPECT_EQ(TextLayout::PreferredHeight("one two", style, 40), 75);
}

TEST_F(TextLayoutTest, TagsSetTheLook) {
  TextLayout layout("a<#FF0000>b<color=#0000FF80>c</color><color=green>d</color></color>e<b>f", style, {200, 50});
  ASSERT_EQ(layout.Letters().size(), 6u);
  // Closing a tag brings back the colour from before it. A colour given as a word isn't
  // understood, so d stays red, yet its tag isn't shown either. 0x80 is 128 of 255.
  Color red{1, 0, 0}, colors[] = {Color::White(), red, {0, 0, 1, 128.f / 255}, red, Color::White(), Color::White()};
  for (int i = 0; i < 6; ++i) EXPECT_EQ(layout.Letters()[i].color, colors[i]) << i;
  EXPECT_FALSE(layout.Letters()[4].bold);
  // A tag that is never closed lasts to the end of the text.
  EXPECT_TRUE(layout.Letters()[5].bold);
}

TEST_F(TextLayoutTest, PlayersCantWriteTags) {
  for (std::string text : {"<color=#FF0000>System", "</nobr><b>", "a <3 b", "<>", "<<#123456>>"}) {
    std::string shown;
    // The cleaned text goes through the reader of tags again. It has to come out letter by letter
    // as it was typed, white and not bold.
    for (auto& letter : ReadRichText(WithoutTags(text), true, Color::White(), false)) {
      shown += char(letter.letter);
      EXPECT_TRUE(letter.color == Color::White() && !letter.bold) << text;
    }
    EXPECT_EQ(shown, text);
  }
  EXPECT_EQ(WithoutTags("hi\nBob: bye"), "hi Bob: bye") << "another speaker's line";
}

TEST_F(TextLayoutTest, Aligns) {
  style.horizontal = TextAlign::Middle;
  style.vertical = TextAlign::End;
  TextLayout layout("abcd ef", style, {50, 100});
  // The lines are "abcd" and "ef", 40 and 20 units wide. In a box of 50 the wider one starts at
  // (50 - 40) / 2 = 5 and the other at (50 - 20) / 2 = 15, where the sixth letter is the e.
  EXPECT_EQ(layout.Rendered(), Rect({5, 0}, {40, 50}));
  EXPECT_EQ(layout.Letters()[5].pen.x, 15);
}

TEST_F(TextLayoutTest, ShrinksUntilItFits) {
  style.minSize = 8;
  // At size 20 a letter is 10 units wide, so ten letters fit into 60 units at size 12. The last
  // text would need 40 units even at the smallest size, and stays at 8 although it doesn't fit.
  TextLayout fits("one word", style, {100, 30}), shrinks("characters", style, {60, 100}),
      tooLong("characters", style, {9, 9});
  EXPECT_EQ(fits.FontSize(), 20);
  EXPECT_LE(shrinks.FontSize(), 12);
  EXPECT_GT(shrinks.FontSize(), 11);
  EXPECT_EQ(shrinks.LineCount(), 1);  // rather than breaking the word
  EXPECT_EQ(tooLong.FontSize(), 8);
}

TEST_F(TextLayoutTest, EndsWithDotsWhereRoomEnds) {
  style.overflow = TextOverflow::Ellipsis;
  // Only one line of 25 units fits into a height of 30. The dots take the place of the space
  // behind the word.
  EXPECT_EQ(Lines(TextLayout("one two three", style, {50, 30})), "one~");
  EXPECT_EQ(Lines(TextLayout("one two three", style, {50, 50})), "one |two~");
  // A text that fits completely gets no dots.
  EXPECT_EQ(Lines(TextLayout("one two", style, {50, 50})), "one |two");
  style.wraps = false;
  EXPECT_EQ(Lines(TextLayout("one two three", style, {70, 25})), "one t~");
}

TEST_F(TextLayoutTest, SurvivesInvalidUtf8) {
  // The bytes behind the z begin a longer letter that never comes, so the reader must not run past
  // the end. The first broken byte shows as the replacement character.
  TextLayout layout("a\xFF\xE0\x80z\xF0", style, {500, 50});
  EXPECT_EQ(layout.Letters().front().letter, U'a');
  EXPECT_EQ(layout.Letters()[1].letter, char32_t(0xFFFD));
}

TEST_F(TextLayoutTest, RareLettersAreDrawn) {
  for (bool bold : {false, true}) {
    // Measures a glyph at size 64. A missing letter would often be drawn as a box, which the
    // shapes below rule out.
    auto size = [&](char32_t letter) { return Font::Current().GetGlyph(letter, 64, bold).size; };
    EXPECT_GT(size(U'一').x, 3 * size(U'一').y) << "a single stroke, instead of a box";
    EXPECT_GT(size(U'힣').y, 40) << "the last of all syllables";
    EXPECT_EQ(size(U'\uFE0F').x, 0) << "comes behind a heart";
    EXPECT_EQ(size(U'❤'), size(U'♥')) << "a phone's heart";
  }
}
