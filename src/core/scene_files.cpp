#include "core/scene_files.h"

#include <stdexcept>
#include <utility>

#include "core/config.h"
#include "engine/application.h"
#include "engine/assets/asset_catalog.h"
#include "engine/files.h"
#include "engine/scene.h"
#include "engine/template.h"

namespace Tavi {

// Scenes in the content folder get the key that they have in the game, by which they find the files that they build on.
static std::shared_ptr<const Engine::Template> ReadScene(const std::filesystem::path& folder, const std::string& file) {
  auto text = Engine::ReadFile(file);
  if (!text) throw std::runtime_error("there is no file " + file);
  auto inside = std::filesystem::relative(file, folder);
  bool isContent = !inside.empty() && *inside.begin() != "..";
  return Engine::Template::Parse(*text,
                                 isContent ? Config::Catalog::RemotePath + ("/" + inside.generic_string()) : file);
}

void LoadSceneFiles(const std::filesystem::path& contentFolder, const std::vector<std::string>& files) {
  Engine::Application::Current().SetContentFolder(contentFolder);
  Engine::AssetCatalog::Current().SetRoots(Config::Catalog::RemotePath, "");
  Engine::AssetCatalog::Current().AddFolder(Config::Catalog::LocalPath, contentFolder.parent_path() / "local");
  // A scene may build on other files, which can only be found once the catalog is loaded.
  Engine::AssetCatalog::Current().Initialize()->OnCompleted([=] {
    auto mode = Engine::LoadSceneMode::Single;
    for (auto& file : files)
      Engine::Scenes::Current().Load(file, ReadScene(contentFolder, file),
                                     std::exchange(mode, Engine::LoadSceneMode::Additive));
  });
}

}  // namespace Tavi
