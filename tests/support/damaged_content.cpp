/*
 * Writes the damaged file into its own assets before creating the device that downloads from them.
 */
#include "support/damaged_content.h"

#include "engine/log.h"

DamagedContent::DamagedContent(const std::string& file, const std::string& text) {
  assets.Write(file, text);
  device = std::make_shared<Device>(assets.folder);
  Engine::Log::SetEnabled(false);
}

DamagedContent::~DamagedContent() { Engine::Log::SetEnabled(true); }
