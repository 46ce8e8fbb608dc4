#include "support/scene_files.h"

#include "core/config.h"
#include "engine/application.h"
#include "engine/assets/asset_catalog.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "flow/register.h"
#include "ui/register.h"

SceneFiles::SceneFiles(const std::string& folder, std::initializer_list<std::string> files) {
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterCharacter();
  Engine::Application::Current().SetContentFolder(folder);
  Engine::AssetCatalog::Current().SetRoots(Tavi::Config::Catalog::RemotePath, "");
  Engine::AssetCatalog::Current().Initialize();
  for (auto& file : files)
    Engine::Scenes::Current().Load(file, Engine::Template::Read(folder + "/" + file), Engine::LoadSceneMode::Additive);
  Frames(5);
}
