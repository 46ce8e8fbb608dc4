#pragma once
#include <string>
#include <string_view>

namespace Tavi {

// For query values and cache file names: the result holds no slash. A space becomes "+".
std::string EscapeUrl(std::string_view text);
std::string UnescapeUrl(std::string_view text);

}  // namespace Tavi
