#pragma once
#include <memory>
#include <string>

#include "support/game.h"
#include "support/test_folder.h"

// A phone whose asset store has one damaged file. Nothing is logged meanwhile.
struct DamagedContent {
  explicit DamagedContent(const std::string& file, const std::string& text = "half a fi");
  ~DamagedContent();

  TestFolder folder;
  std::shared_ptr<Device> device;
};
