// Reads numbers in the same way on every phone, whatever its locale. White space around the number and a leading plus
// are allowed. The result is empty if the rest isn't a number, or if the number doesn't fit.
#pragma once
#include <optional>
#include <string_view>

namespace Tavi {

std::optional<int> ParseInt(std::string_view text);
// Commas may group the digits before the point.
std::optional<float> ParseFloat(std::string_view text);

}  // namespace Tavi
