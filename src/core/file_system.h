#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

namespace Tavi {

// Paths and asset keys with "/" between their parts.
class FileSystem {
 public:
  // Puts one "/" between the parts, whatever slashes they have there. A leading slash stays.
  static std::string CombinePath(std::initializer_list<std::string_view> parts);
  static std::string CombinePath(const auto&... parts) { return CombinePath({std::string_view(parts)...}); }
  // The part before the last "/", or empty if there is none.
  static std::string GetDirectoryName(std::string_view path);
};

}  // namespace Tavi
