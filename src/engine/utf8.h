#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace Engine {

// One letter is one code point. Bytes that aren't UTF-8 count as a letter each.
int LetterCount(std::string_view text);
// Where the letter begins; the text's end for those past it.
std::size_t ByteOfLetter(std::string_view text, int letter);
// Letter by letter, for searches that ignore case: each keeps its place and length. Latin, Greek and Cyrillic, accented
// and full-width letters too.
std::string ToLower(std::string text);
// What is neither a letter nor a digit becomes spaces, as many as it has bytes.
std::string BlankMarks(std::string text);
// In the units in which names and messages are limited.
int Utf16Length(std::string_view text);
// The longest beginning of whole letters that fits.
std::string CutToUtf16(std::string_view text, int units);

}  // namespace Engine
