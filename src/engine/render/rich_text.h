#pragma once
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace Engine {

struct RichLetter {
  char32_t letter;
  Color color;
  bool bold;
};

// The letters of a UTF-8 text, with the look that its tags give them: <color=#RRGGBB>, <#RRGGBB>, </color>, <b>, </b>.
// Anything else in pointed brackets is text. Broken bytes read as U+FFFD.
std::vector<RichLetter> ReadRichText(std::string_view text, bool hasTags, const Color& color, bool bold);

}  // namespace Engine
