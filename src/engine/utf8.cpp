/*
 * Steps through UTF-8 text letter by letter, to count, measure, cut, lower or blank it. The loops
 * ask LengthAt for the size of the letter at their position and move on by that; as it is at least
 * 1, they end even on broken input. ReadLetter and WriteLetter convert between bytes and code
 * points of up to three bytes, so their callers must deal with four-byte letters themselves.
 */
#include "engine/utf8.h"

#include <cctype>
#include <nlohmann/json.hpp>

namespace Engine {

namespace {

// `at` must be below the text's size. A stray continuation byte, or a lead byte whose followers
// are missing or wrong, counts as one byte: 0xC3 0xA9 gives 2, but 0xC3 at the end of the text
// gives 1.
std::size_t LengthAt(std::string_view text, std::size_t at) {
  auto lead = static_cast<unsigned char>(text[at]);
  std::size_t length = lead < 0xC0 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : 1;
  for (std::size_t i = 1; i < length; ++i)
    if (at + i >= text.size() || (static_cast<unsigned char>(text[at + i]) & 0xC0) != 0x80) return 1;
  return length;
}

// Reads a letter of one to three bytes.
char32_t ReadLetter(std::string_view text, std::size_t at, std::size_t length) {
  auto byte = [&](std::size_t i) { return char32_t(static_cast<unsigned char>(text[at + i])); };
  if (length == 1) return byte(0);
  if (length == 2) return (byte(0) & 0x1F) << 6 | (byte(1) & 0x3F);
  return (byte(0) & 0x0F) << 12 | (byte(1) & 0x3F) << 6 | (byte(2) & 0x3F);
}

// Fills in the bytes from the last to the first, six bits at a time. U+00E9 in two bytes gives
// 0xA9, then 0xC0 | 3 = 0xC3. The letter must need exactly `length` bytes, since the text isn't
// resized.
void WriteLetter(std::string& text, std::size_t at, std::size_t length, char32_t letter) {
  if (length == 1) text[at] = char(letter);
  if (length < 2) return;
  for (std::size_t i = length - 1; i > 0; --i, letter >>= 6) text[at + i] = char(0x80 | (letter & 0x3F));
  text[at] = char((length == 2 ? 0xC0 : 0xE0) | letter);
}

// A range of capitals, and how far away their small letters are. Where both alternate, `step` is 2.
struct Capitals {
  char32_t first, last;
  int distance, step;
};
constexpr Capitals capitals[] = {
    {'A', 'Z', 32, 1},     {0xC0, 0xD6, 32, 1},    {0xD8, 0xDE, 32, 1},    {0x100, 0x12E, 1, 2},
    {0x132, 0x136, 1, 2},  {0x139, 0x147, 1, 2},   {0x14A, 0x176, 1, 2},   {0x178, 0x178, -121, 1},
    {0x179, 0x17D, 1, 2},  {0x386, 0x386, 38, 1},  {0x388, 0x38A, 37, 1},  {0x38C, 0x38C, 64, 1},
    {0x38E, 0x38F, 63, 1}, {0x391, 0x3A1, 32, 1},  {0x3A3, 0x3AB, 32, 1},  {0x400, 0x40F, 80, 1},
    {0x410, 0x42F, 32, 1}, {0x1E00, 0x1E94, 1, 2}, {0x1EA0, 0x1EFE, 1, 2}, {0xFF21, 0xFF3A, 32, 1},
};

// The step is counted from the start of the range, since capitals are even in some ranges and odd
// in others: 0x139 becomes 0x13A, while 0x13A stays as it is.
char32_t ToLower(char32_t letter) {
  for (auto& range : capitals)
    if (letter >= range.first && letter <= range.last && (letter - range.first) % range.step == 0)
      return letter + range.distance;
  return letter;
}

// Whether it is punctuation or a symbol, such as a bracket or an arrow. Includes full-width ones.
bool IsMark(char32_t letter) {
  if (letter < 0x80) return !std::isalnum(int(letter));
  auto isIn = [=](char32_t first, char32_t last) { return letter >= first && letter <= last; };
  return isIn(0x80, 0xBF) || isIn(0x2000, 0x2BFF) || isIn(0x3000, 0x303F) || isIn(0xFF00, 0xFF0F);
}

}  // namespace

bool IsUtf8(std::string_view text) try {
  // By default, dump throws a type_error if a string isn't valid UTF-8. Its output isn't needed.
  nlohmann::json(text).dump();
  return true;
} catch (const nlohmann::json::type_error&) {
  return false;
}

int LetterCount(std::string_view text) {
  int count = 0;
  for (std::size_t at = 0; at < text.size(); at += LengthAt(text, at)) ++count;
  return count;
}

std::size_t ByteOfLetter(std::string_view text, int letter) {
  std::size_t at = 0;
  while (letter-- > 0 && at < text.size()) at += LengthAt(text, at);
  return at;
}

std::string ToLower(std::string text) {
  for (std::size_t at = 0, length; at < text.size(); at += length) {
    length = LengthAt(text, at);
    if (length < 4) WriteLetter(text, at, length, ToLower(ReadLetter(text, at, length)));
  }
  return text;
}

std::string BlankMarks(std::string text) {
  for (std::size_t at = 0, length; at < text.size(); at += length) {
    length = LengthAt(text, at);
    bool isPicture = length == 4;
    // The test for four bytes must come first, as ReadLetter can't read such letters.
    if (isPicture || IsMark(ReadLetter(text, at, length))) text.replace(at, length, length, ' ');
  }
  return text;
}

int Utf16Length(std::string_view text) {
  int units = 0;
  for (std::size_t at = 0, length; at < text.size(); at += length) {
    length = LengthAt(text, at);
    units += length == 4 ? 2 : 1;
  }
  return units;
}

std::string CutToUtf16(std::string_view text, int units) {
  std::size_t at = 0;
  while (at < text.size()) {
    auto length = LengthAt(text, at);
    units -= length == 4 ? 2 : 1;
    // Stops before a letter that needs more units than are left. With 2 units, "a" leaves 1, and
    // an emoji after it would lead to -1, so that only the "a" is kept.
    if (units < 0) break;
    at += length;
  }
  return std::string(text.substr(0, at));
}

}  // namespace Engine
