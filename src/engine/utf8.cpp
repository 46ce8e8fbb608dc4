#include "engine/utf8.h"

namespace Engine {

namespace {

std::size_t LengthAt(std::string_view text, std::size_t at) {
  auto lead = static_cast<unsigned char>(text[at]);
  std::size_t length = lead < 0xC0 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : 1;
  for (std::size_t i = 1; i < length; ++i)
    if (at + i >= text.size() || (static_cast<unsigned char>(text[at + i]) & 0xC0) != 0x80) return 1;
  return length;
}

}  // namespace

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
  for (char& c : text)
    if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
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
    if (units < 0) break;
    at += length;
  }
  return std::string(text.substr(0, at));
}

}  // namespace Engine
