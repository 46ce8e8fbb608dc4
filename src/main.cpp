#include <unistd.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <system_error>
#include <vector>

#include "core/config.h"
#include "core/lighting_manager.h"
#include "core/scene_startup.h"
#include "core/settings.h"
#include "engine/app.h"
#include "engine/application.h"
#include "engine/assets/asset_catalog.h"
#include "engine/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/input_events.h"
#include "engine/rect_transform.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/world/screen_loop.h"
#include "flow/register.h"
#include "server/local_server.h"
#include "ui/register.h"

namespace {

struct Options {
  Engine::ScreenOptions screen;
  std::string language;
  std::vector<std::string> taps;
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
    if (name == "--picture") options.screen.picture = value;
    if (name == "--size") std::sscanf(value.c_str(), "%dx%d", &options.screen.width, &options.screen.height);
    if (name == "--language") options.language = value;
    if (name == "--tap") options.taps = Split(value);
    if (name == "--screen") options.layout = value;
    if (name == "--scene") options.scenes.push_back(value);
    if (name == "--day") options.day = std::stof(value);
    if (name == "--view") options.view = ReadView(value);
  }
  return options;
}

// Taps one thing after the other, each once it can be seen, then lets the picture settle. "field=words" types too,
// "name?" only waits.
class Demonstration {
 public:
  Demonstration(std::vector<std::string> taps, std::string layout) : taps(std::move(taps)), layout(std::move(layout)) {}

  bool IsOver() {
    if (next == taps.size()) {
      if (settled == 30 && !layout.empty()) ShowLayout();
      return ++settled > 90;
    }
    auto name = taps[next].substr(0, taps[next].find_first_of("=?"));
    auto* object = Engine::Scenes::Current().FindByName(name);
    seen = object ? seen + 1 : 0;  // some show up for a single frame while a world is prepared
    if (seen < 10) return false;
    seen = 0;
    if (object->Rect() && !taps[next].ends_with('?')) Tap(object->Rect()->WorldRect().Center());
    if (taps[next].find('=') != std::string::npos) Type(taps[next].substr(name.size() + 1));
    ++next;
    return false;
  }

 private:
  void ShowLayout() const {
    auto file = Engine::Application::Current().ContentFolder() / "UI" / (layout + ".json");
    auto content = Engine::Template::Read(file);
    if (!content) throw std::runtime_error("there is no screen " + layout);
    auto& screen = content->Instantiate();
    screen.Get<Engine::Canvas>()->sortingOrder = 1000;
  }
  static void Tap(Engine::Vector2 point) {
    for (auto kind : {Engine::WindowEventKind::TouchDown, Engine::WindowEventKind::TouchUp}) {
      Engine::WindowEvent event{kind};
      event.position = point;
      Engine::InputEvents::Current().Post(event);
    }
  }

  static void Type(const std::string& text) {
    Engine::WindowEvent typed{Engine::WindowEventKind::Text}, enter{Engine::WindowEventKind::KeyDown};
    typed.text = text;
    enter.key = Engine::Key::Enter;
    for (auto& event : {typed, enter}) Engine::InputEvents::Current().Post(event);
  }

  std::vector<std::string> taps;
  std::string layout;
  std::size_t next = 0;
  int seen = 0, settled = 0;
};

// The first game on a machine brings the city with it, the next ones join.
std::unique_ptr<Server::LocalServer> StartServer() try {
  return std::make_unique<Server::LocalServer>("content/remote", std::uint16_t(8610));
} catch (const std::system_error&) {
  return nullptr;
}

// Those who join, and those who only want a picture, are somebody new.
void UseNewProfile() {
  auto folder = std::filesystem::temp_directory_path() / ("tavi-" + std::to_string(::getpid()));
  Engine::Application::Current().SetFolders(folder / "data", folder / "cache");
}

// What scenes name lies in the content folder, as the asset store would serve it.
void LoadScenes(const std::vector<std::string>& files) {
  Engine::Application::Current().SetContentFolder("content/remote");
  Engine::AssetCatalog::Current().SetRoots(Tavi::Config::Catalog::RemotePath, "");
  Engine::AssetCatalog::Current().Initialize();
  auto mode = Engine::LoadSceneMode::Single;
  for (auto& file : files) {
    auto content = Engine::Template::Read(file);
    if (!content) throw std::runtime_error("there is no scene " + file);
    Engine::Scenes::Current().Load(file, content, std::exchange(mode, Engine::LoadSceneMode::Additive));
  }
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
  auto server = StartServer();
  Engine::App app;
  auto& application = Engine::Application::Current();
  application.SetContentFolder("content/local");
  application.SetCulture(options.language.empty() ? Engine::SystemLanguage() : options.language);
  if (!server || !options.screen.picture.empty()) UseNewProfile();
  Tavi::AppSettings::Load();
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterGame();
  if (options.scenes.empty())
    Tavi::SceneStartup::RestartGame();
  else
    LoadScenes(options.scenes);
  options.screen.isReady = [&options, demonstration = Demonstration(options.taps, options.layout)]() mutable {
    Arrange(options);
    return demonstration.IsOver();
  };
  return Engine::RunOnScreen(app, options.screen);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
