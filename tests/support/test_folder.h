#pragma once
#include <filesystem>

// A new folder for temporary files, removed at the end of its test.
class TestFolder : public std::filesystem::path {
 public:
  TestFolder();
  ~TestFolder();
  TestFolder(const TestFolder&) = delete;
  TestFolder& operator=(const TestFolder&) = delete;
};
