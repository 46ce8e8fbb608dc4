#pragma once
#include <string>
#include <string_view>

namespace Tavi {

// "major.minor.build"; parts that are absent are 0.
struct BuildVersion {
  BuildVersion() = default;
  // Throws when a part is not a decimal number.
  explicit BuildVersion(std::string_view version);
  std::string ToString() const;

  int Major = 0, Minor = 0, Build = 0;
};

}  // namespace Tavi
