/*
 * Joins and splits paths purely as text.
 */
#include "core/file_system.h"

#include <algorithm>

namespace Tavi {

std::string FileSystem::CombinePath(std::initializer_list<std::string_view> parts) {
  std::string path;
  for (auto& part : parts) {
    // A part of slashes alone becomes empty, since npos + 1 is 0. "/a/" and "\b" give "/a" and
    // "/b".
    auto text = part.substr(0, part.find_last_not_of("/\\") + 1);
    if (&part != parts.begin()) {
      text.remove_prefix(std::min(text.find_first_not_of("/\\"), text.size()));
      path += '/';
    }
    path += text;
  }
  std::ranges::replace(path, '\\', '/');
  return path;
}

std::string FileSystem::GetDirectoryName(std::string_view path) {
  auto last = path.rfind('/');
  return std::string(path.substr(0, last == path.npos ? 0 : last));
}

}  // namespace Tavi
