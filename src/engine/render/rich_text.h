#pragma once
#include <string>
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
// <> is an opening bracket that belongs to no tag; anything else in pointed brackets is text. Broken bytes read as
// U+FFFD.
std::vector<RichLetter> ReadRichText(std::string_view text, bool hasTags, const Color& color, bool bold);

// For what players write themselves: it shows as it is, but on one line and without colours, so that nobody can imitate
// another speaker.
std::string WithoutTags(std::string_view text);

}  // namespace Engine
