/*
 * Makes a uniquely named folder in the system's temporary directory and deletes it with its
 * content; a failure throws when making it, but not when removing it.
 */
#include "support/test_folder.h"

#include <cerrno>
#include <cstdlib>
#include <system_error>

static std::filesystem::path Make() {
  auto name = (std::filesystem::temp_directory_path() / "tavi-test-XXXXXX").string();
  if (!::mkdtemp(name.data())) throw std::system_error(errno, std::generic_category(), name);
  return name;
}

TestFolder::TestFolder() : path(Make()) {}
TestFolder::~TestFolder() {
  std::error_code ignored;
  std::filesystem::remove_all(*this, ignored);
}
