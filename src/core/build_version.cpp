/*
 * Reads up to three numbers separated by dots, and writes all three back.
 */
#include "core/build_version.h"

#include <charconv>
#include <stdexcept>

namespace Tavi {

BuildVersion::BuildVersion(std::string_view version) {
  std::string_view rest = version;
  for (int* part : {&Major, &Minor, &Build}) {
    auto end = rest.find('.');
    auto text = rest.substr(0, end);
    auto [stopped, error] = std::from_chars(text.data(), text.data() + text.size(), *part);
    // `from_chars` stops at the first character that isn't part of the number, so "1a" is caught
    // by the position and an empty part by the error.
    if (error != std::errc() || stopped != text.data() + text.size())
      throw std::invalid_argument("\"" + std::string(version) + "\" is not a version like 1.2.3");
    // "1.2" ends here after Minor, and Build keeps its 0.
    if (end == rest.npos) return;
    rest.remove_prefix(end + 1);
  }
}

std::string BuildVersion::ToString() const {
  return std::to_string(Major) + "." + std::to_string(Minor) + "." + std::to_string(Build);
}

}  // namespace Tavi
