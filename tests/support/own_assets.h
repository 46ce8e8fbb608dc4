#pragma once
#include <string>

#include "support/test_folder.h"

// A copy of the game's assets that the test may change.
struct OwnAssets {
  OwnAssets();
  // `file` is relative to the folder, such as "DesignData/item_data.csv". Throws if it doesn't contain `from`.
  void Change(const std::string& file, const std::string& from, const std::string& to) const;
  // The same for a design table, named without folder and ending.
  void ChangeTable(const std::string& table, const std::string& from, const std::string& to) const;
  void Write(const std::string& file, const std::string& text) const;

  TestFolder folder;
};
