#pragma once
#include <memory>
#include <string>

#include "support/game.h"
#include "support/own_assets.h"

// A phone that downloads from an asset store with one damaged file. Logging is off as long as this object exists.
struct DamagedContent {
  explicit DamagedContent(const std::string& file, const std::string& text = "half a fi");
  ~DamagedContent();

  OwnAssets assets;
  std::shared_ptr<Device> device;
};
