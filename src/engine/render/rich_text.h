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
// <nobr> keeps words on one line, until </nobr>. <space=…> is a blank, and <> an opening bracket. Anything else in
// pointed brackets is text. Broken bytes read as U+FFFD.
std::vector<RichLetter> ReadRichText(std::string_view text, bool hasTags, const Color& color, bool bold);

// Changes what a player has written so that its tags show as text, and all of it is on one line. Otherwise, players
// could imitate another speaker.
std::string WithoutTags(std::string_view text);

}  // namespace Engine
