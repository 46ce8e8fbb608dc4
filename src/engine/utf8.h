#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace Engine {

bool IsUtf8(std::string_view text);
// The number of code points. Each byte that isn't UTF-8 counts as a letter.
int LetterCount(std::string_view text);
// The index of the byte where the letter begins. Past the last letter, this is the text's length.
std::size_t ByteOfLetter(std::string_view text, int letter);
// For searches that ignore case: each letter keeps its place and length. Knows Latin, Greek and Cyrillic, also accented
// and full-width letters.
std::string ToLower(std::string text);
// Replaces everything but letters and digits by spaces, one for each byte, so that all positions stay the same.
std::string BlankMarks(std::string text);
// The length in UTF-16 units, in which names and messages are limited.
int Utf16Length(std::string_view text);
// The longest beginning of the text that fits into `units` UTF-16 units, without cutting a letter apart.
std::string CutToUtf16(std::string_view text, int units);

}  // namespace Engine
