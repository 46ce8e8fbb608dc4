#include "game/drawing/unsaved_picture.h"

#include <string>

#include "core/save_data.h"
#include "engine/files.h"
#include "engine/log.h"
#include "game/startup/account_manager.h"

namespace Game {

static std::filesystem::path FileOf(int imageIndex) {
  auto name = std::to_string(AccountManager::Instance().UserIdx) + "_" + std::to_string(imageIndex) + ".png";
  return Tavi::SaveFile::Dir() / "unsaved" / name;
}

// After each stroke: whoever has no room left on the device draws on without it.
void UnsavedPicture::Keep(int imageIndex, std::span<const std::uint8_t> png) try {
  auto file = FileOf(imageIndex);
  std::filesystem::create_directories(file.parent_path());
  Engine::WriteFile(file, {reinterpret_cast<const char*>(png.data()), png.size()});
} catch (const std::exception& error) {
  Engine::Log::Warning(error.what());
}

void UnsavedPicture::Forget(int imageIndex) {
  std::error_code ignored;
  std::filesystem::remove(FileOf(imageIndex), ignored);
}

std::vector<std::uint8_t> UnsavedPicture::Load(int imageIndex) {
  auto png = Engine::ReadFile(FileOf(imageIndex)).value_or("");
  return {png.begin(), png.end()};
}

}  // namespace Game
