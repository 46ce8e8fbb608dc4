#include "core/scene_files.h"

#include <utility>

#include "core/config.h"
#include "engine/application.h"
#include "engine/assets/asset_catalog.h"
#include "engine/scene.h"
#include "engine/template.h"

namespace Tavi {

void LoadSceneFiles(const std::filesystem::path& contentFolder, const std::vector<std::string>& files) {
  Engine::Application::Current().SetContentFolder(contentFolder);
  Engine::AssetCatalog::Current().SetRoots(Config::Catalog::RemotePath, "");
  Engine::AssetCatalog::Current().Initialize();
  auto mode = Engine::LoadSceneMode::Single;
  for (auto& file : files)
    Engine::Scenes::Current().Load(file, Engine::Template::Read(file),
                                   std::exchange(mode, Engine::LoadSceneMode::Additive));
}

}  // namespace Tavi
