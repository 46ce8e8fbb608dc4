/*
 * Turns UTF-8 text into letters that each carry their own colour and boldness. ReadRichText works
 * from the front of the text: a tag changes the Look or stands for a single letter, and whatever
 * is no tag is taken letter by letter with the Look of that moment. WithoutTags prepares text for
 * this same reader.
 */
#include "engine/render/rich_text.h"

#include <charconv>
#include <optional>

#include "engine/utf8.h"

namespace Engine {

namespace {

constexpr char32_t Broken = 0xFFFD, Unbreakable = 0xA0;

char32_t TakeLetter(std::string_view& text) {
  std::size_t length = ByteOfLetter(text, 1);
  auto lead = static_cast<unsigned char>(text[0]);
  // The shift strips the length mark from the first byte: C3 A9 gives 3 << 6 | 0x29 = 0xE9.
  char32_t letter = length > 1 ? lead & (0x7Fu >> length) : lead < 0x80 ? lead : Broken;
  for (std::size_t i = 1; i < length; ++i) letter = letter << 6 | (text[i] & 0x3F);
  text.remove_prefix(length);
  return letter;
}

std::optional<Color> ReadColor(std::string_view code) {
  if (!code.starts_with('#') || (code.size() != 7 && code.size() != 9)) return {};
  unsigned value = 0;
  auto [end, error] = std::from_chars(code.data() + 1, code.data() + code.size(), value, 16);
  // Rejects codes with a wrong digit at any place, such as #12345G.
  if (error != std::errc() || end != code.data() + code.size()) return {};
  return code.size() == 7 ? Color::FromHex(value) : Color::FromHex(value >> 8, float(value & 255) / 255);
}

// Counts bold and nobr so that they can nest. The list of colours is never empty, as the last one
// can't be popped.
struct Look {
  std::vector<Color> colors;
  int bold, unbroken = 0;

  // Returns whether this was a tag.
  bool Apply(std::string_view tag) {
    if (tag == "b") return ++bold;
    if (tag == "/b") {
      if (bold) --bold;
      return true;
    }
    if (tag == "nobr") return ++unbroken;
    if (tag == "/nobr") {
      if (unbroken) --unbroken;
      return true;
    }
    if (tag == "/color") {
      if (colors.size() > 1) colors.pop_back();
      return true;
    }
    bool namesColor = tag.starts_with("color=");
    auto color = ReadColor(namesColor ? tag.substr(6) : tag);
    if (!color && !namesColor) return false;
    // An unreadable colour repeats the current one, so that its closing tag doesn't end an outer
    // colour.
    colors.push_back(color.value_or(colors.back()));
    return true;
  }
};

}  // namespace

std::vector<RichLetter> ReadRichText(std::string_view text, bool hasTags, const Color& color, bool bold) {
  std::vector<RichLetter> letters;
  letters.reserve(text.size());
  Look look{{color}, bold};
  auto put = [&](char32_t letter) {
    bool keepsTogether = letter == U' ' && look.unbroken;
    letters.push_back({keepsTogether ? Unbreakable : letter, look.colors.back(), look.bold > 0});
  };
  while (!text.empty()) {
    std::size_t end = hasTags && text[0] == '<' ? text.find('>') : std::string_view::npos;
    auto tag = end == std::string_view::npos ? std::string_view() : text.substr(1, end - 1);
    bool isSpace = tag.starts_with("space=");  // it names a width, but a blank is near enough
    bool isBracket = end == 1;
    if (isSpace || isBracket) put(isSpace ? U' ' : U'<');
    // If this is no tag, only the bracket becomes a letter, so a real tag right behind it is still
    // found.
    if (isSpace || isBracket || look.Apply(tag))
      text.remove_prefix(end + 1);
    else
      put(TakeLetter(text));
  }
  return letters;
}

std::string WithoutTags(std::string_view text) {
  std::string plain;
  // A bracket becomes <>, which shows as a bracket again only if ReadRichText is told that the
  // text has tags.
  for (char letter : text) plain += letter == '<' ? "<>" : std::string(1, letter == '\n' ? ' ' : letter);
  return plain;
}

}  // namespace Engine
