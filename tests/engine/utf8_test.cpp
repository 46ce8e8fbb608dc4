/*
 * Checks the helpers that count, cut and lower UTF-8 texts, by letters and by UTF-16 units.
 * Letters beyond U+FFFF take two units, so "a🏀🏀" has 3 letters but 5 units.
 */
#include "engine/utf8.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Utf8, LengthsInLettersAndUtf16Units) {
  struct {
    const char* text;
    int letters, units;
    const char* cutToThree;
  } cases[] = {
      {"", 0, 0, ""},
      {"abcd", 4, 4, "abc"},
      {"한국어말", 4, 4, "한국어"},
      {"a🏀🏀", 3, 5, "a🏀"},
      {"ab🏀", 3, 4, "ab"},                     // never half an emoji
      {"\xFF\xED\x95", 3, 3, "\xFF\xED\x95"},  // incomplete letters
  };
  for (auto& c : cases) {
    EXPECT_EQ(LetterCount(c.text), c.letters) << c.text;
    EXPECT_EQ(Utf16Length(c.text), c.units) << c.text;
    EXPECT_EQ(CutToUtf16(c.text, 3), c.cutToThree) << c.text;
  }
  // A Korean letter takes three bytes. An index past the end gives the length of the text.
  EXPECT_EQ(ByteOfLetter("한a", 1), 3u);
  EXPECT_EQ(ByteOfLetter("한a", 9), 4u);
}

TEST(Utf8, LowerCaseTextsKeepTheirSize) {
  struct {
    std::string text, small;
  } cases[] = {
      {"Hello, WORLD 1@[`{", "hello, world 1@[`{"},
      {"ÀÖ×ØÞ ß÷ÿŸ", "àö×øþ ß÷ÿÿ"},
      {"ĀāĮįİıĶĹĺŇŊŽž", "āāįįİıķĺĺňŋžž"},
      {"ΆΉΌΏΑΡΣΩΫ", "άήόώαρσωϋ"},
      {"ЀЏАЯя ＡＺ ẸỸ 한국🏀\xFF", "ѐџаяя ａｚ ẹỹ 한국🏀\xFF"},
  };
  for (auto& c : cases) {
    EXPECT_EQ(ToLower(c.text), c.small);
    // A letter whose small form has another length stays as it is, such as İ.
    EXPECT_EQ(c.text.size(), c.small.size());
  }
}
