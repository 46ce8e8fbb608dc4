#include "support/damaged_content.h"

#include "engine/files.h"
#include "engine/log.h"

DamagedContent::DamagedContent(const std::string& file, const std::string& text) {
  std::filesystem::copy("content/remote", folder, std::filesystem::copy_options::recursive);
  Engine::WriteFile(folder / file, text);
  device = std::make_shared<Device>(folder);
  Engine::Log::SetEnabled(false);
}

DamagedContent::~DamagedContent() { Engine::Log::SetEnabled(true); }
