#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

namespace Tavi {

// Paths and asset keys with "/" between their parts.
class FileSystem {
 public:
  // One "/" between parts, whatever slashes they bring; a leading one stays.
  static std::string CombinePath(std::initializer_list<std::string_view> parts);
  static std::string CombinePath(const auto&... parts) { return CombinePath({std::string_view(parts)...}); }
  // What stands before the last "/"; empty without one.
  static std::string GetDirectoryName(std::string_view path);
};

}  // namespace Tavi
