#pragma once
#include <filesystem>
#include <memory>
#include <string>

#include "support/game.h"

// A phone whose asset store has one damaged file. Nothing is logged meanwhile.
struct DamagedContent {
  explicit DamagedContent(const std::string& file, const std::string& text = "half a fi");
  ~DamagedContent();

  std::filesystem::path folder;
  std::shared_ptr<Device> device;
};
