// Numbers in texts read alike on every phone, whatever its locale. White space around them and a leading plus are fine;
// what then isn't wholly a number, or doesn't fit, gives none.
#pragma once
#include <optional>
#include <string_view>

namespace Tavi {

std::optional<int> ParseInt(std::string_view text);
// Commas may group the digits before the point.
std::optional<float> ParseFloat(std::string_view text);

}  // namespace Tavi
