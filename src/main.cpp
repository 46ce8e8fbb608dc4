#include <cstdio>
#include <exception>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "character/register.h"
#include "core/config.h"
#include "core/lighting_manager.h"
#include "engine/app.h"
#include "engine/application.h"
#include "engine/assets/asset_catalog.h"
#include "engine/camera.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/world/screen_loop.h"
#include "ui/register.h"

namespace {

struct Options : Engine::ScreenOptions {
  std::vector<std::string> scenes;  // files to look at
  std::optional<float> day;         // 0 is noon, 0.5 midnight
  std::optional<Engine::Pose> view;
};

Engine::Pose ReadView(const std::string& text) {
  Engine::Vector3 position, euler;
  std::sscanf(text.c_str(), "%f,%f,%f,%f,%f", &position.x, &position.y, &position.z, &euler.x, &euler.y);
  return {position, Engine::Quaternion::FromEuler(euler)};
}

Options ReadOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i + 1 < count; i += 2) {
    std::string name = arguments[i], value = arguments[i + 1];
    if (name == "--picture") options.picture = value;
    if (name == "--size") std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height);
    if (name == "--scene") options.scenes.push_back(value);
    if (name == "--day") options.day = std::stof(value);
    if (name == "--view") options.view = ReadView(value);
  }
  return options;
}

void LoadScene(const std::string& file, Engine::LoadSceneMode mode) {
  auto text = Engine::ReadFile(file);
  if (!text) throw std::runtime_error("can't read " + file);
  Engine::Scenes::Current().Load(file, Engine::Template::Parse(*text, file), mode);
}

// What scenes name lies in the content folder, as the asset store would serve it.
void LoadScenes(const Options& options) {
  Engine::Application::Current().SetContentFolder(REMOTE_CONTENT);
  Engine::AssetCatalog::Current().SetRoots(Tavi::Config::Catalog::RemotePath, "");
  Engine::AssetCatalog::Current().Initialize();
  for (auto& file : options.scenes)
    LoadScene(file, &file == &options.scenes[0] ? Engine::LoadSceneMode::Single : Engine::LoadSceneMode::Additive);
}

void Arrange(const Options& options) {
  auto* camera = Engine::Camera::Main();
  if (options.view && camera) camera->Object().SetPose(options.view->position, options.view->rotation);
  if (options.day) Tavi::LightingManager::Instance().DayFixed = options.day;
}

}  // namespace

int main(int count, char** arguments) try {
  Engine::App app;
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterCharacter();
  auto options = ReadOptions(count, arguments);
  if (options.scenes.empty())
    LoadScene(SHOWCASE, Engine::LoadSceneMode::Single);
  else
    LoadScenes(options);
  options.isReady = [&options, frames = 0]() mutable {
    if (++frames == 20) Arrange(options);
    return frames > 30;
  };
  return Engine::RunOnScreen(app, options);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
