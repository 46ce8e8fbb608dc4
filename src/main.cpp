#include <SDL_main.h>  // phones begin elsewhere, and come here

#include <cstdio>
#include <exception>
#include <optional>
#include <string>
#include <vector>

#include "core/lighting_manager.h"
#include "core/runtime_setting.h"
#include "core/scene_files.h"
#include "core/scene_startup.h"
#include "core/settings.h"
#include "demonstration.h"
#include "engine/app.h"
#include "engine/application.h"
#include "engine/camera.h"
#include "engine/device.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/world/screen_loop.h"
#include "game/character/character_object_default.h"
#include "game/register.h"
#include "local_city.h"
#include "ui/register.h"

namespace {

struct Options {
  std::filesystem::path checkout = ".";
  Engine::ScreenOptions screen;
  std::string language;
  std::vector<std::string> taps;
  bool isNewcomer = false;          // on pictures, too, the player makes their character first
  std::string layout;               // a screen to look at, over whatever the taps have led to
  std::vector<std::string> scenes;  // files to look at, instead of the game
  std::optional<float> day;         // 0 is noon, 0.5 midnight
  std::optional<Engine::Pose> view;
};

std::vector<std::string> Split(const std::string& text) {
  std::vector<std::string> parts;
  for (std::size_t start = 0, end; start <= text.size(); start = end + 1) {
    end = std::min(text.find(',', start), text.size());
    if (end > start) parts.push_back(text.substr(start, end - start));
  }
  return parts;
}

Engine::Pose ReadView(const std::string& text) {
  Engine::Vector3 position, euler;
  std::sscanf(text.c_str(), "%f,%f,%f,%f,%f", &position.x, &position.y, &position.z, &euler.x, &euler.y);
  return {position, Engine::Quaternion::FromEuler(euler)};
}

Options ReadOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i + 1 < count; i += 2) {
    std::string name = arguments[i], value = arguments[i + 1];
    if (name == "--checkout") options.checkout = value;
    if (name == "--picture") options.screen.picture = value;
    if (name == "--size") std::sscanf(value.c_str(), "%dx%d", &options.screen.width, &options.screen.height);
    if (name == "--language") options.language = value;
    if (name == "--tap") options.taps = Split(value);
    if (name == "--newcomer") options.isNewcomer = value == "yes";
    if (name == "--screen") options.layout = value;
    if (name == "--scene") options.scenes.push_back(value);
    if (name == "--day") options.day = std::stof(value);
    if (name == "--view") options.view = ReadView(value);
  }
  return options;
}

void Arrange(const Options& options) {
  auto* camera = Engine::Camera::Main();
  if (options.view && camera) camera->Object().SetPose(options.view->position, options.view->rotation);
  if (!options.day) return;
  for (auto* lighting : Engine::Scenes::Current().FindAll<Tavi::LightingManager>()) lighting->DayFixed = options.day;
}

}  // namespace

int main(int count, char** arguments) try {
  auto options = ReadOptions(count, arguments);
  bool isPicture = !options.screen.picture.empty();
  LocalCity city(options.checkout, isPicture, !isPicture || options.isNewcomer);
  Engine::App app;
  auto& application = Engine::Application::Current();
  application.SetContentFolder(options.checkout / "content/local");
  application.SetCulture(options.language.empty() ? Engine::SystemLanguage() : options.language);
  application.SetFolders(city.DataFolder(), city.CacheFolder());
  Tavi::AppSettings::Load();
  Tavi::LiveSetting::Instance()->SetHost(city.Url());
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterGame();
  if (options.scenes.empty()) {
    Tavi::SceneStartup::RestartGame();
  } else {
    Tavi::LoadSceneFiles(options.checkout / "content/remote", options.scenes);
  }
  options.screen.isReady = [&, demonstration = Demonstration(options.taps, options.layout)]() mutable {
    Arrange(options);
    city.PassFrame();
    return demonstration.IsOver();
  };
  // Over each world anew.
  if (!options.layout.empty())
    options.screen.beforeFrame = [&, layer = Engine::Ref<Engine::SceneObject>()]() mutable {
      if (!layer && Game::Player()) layer = ShowLayout(options.layout);
    };
  return Engine::RunOnScreen(app, options.screen);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
