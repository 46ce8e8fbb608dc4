#include <unistd.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <system_error>
#include <vector>

#include "core/runtime_setting.h"
#include "core/scene_startup.h"
#include "core/settings.h"
#include "engine/app.h"
#include "engine/application.h"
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
  std::string language, scene;
  std::vector<std::string> taps;
};

std::vector<std::string> Split(const std::string& text) {
  std::vector<std::string> parts;
  for (std::size_t start = 0, end; start <= text.size(); start = end + 1) {
    end = std::min(text.find(',', start), text.size());
    if (end > start) parts.push_back(text.substr(start, end - start));
  }
  return parts;
}

Options ReadOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i + 1 < count; i += 2) {
    std::string name = arguments[i], value = arguments[i + 1];
    if (name == "--picture") options.screen.picture = value;
    if (name == "--size") std::sscanf(value.c_str(), "%dx%d", &options.screen.width, &options.screen.height);
    if (name == "--language") options.language = value;
    if (name == "--tap") options.taps = Split(value);
    if (name == "--scene") options.scene = value;
  }
  return options;
}

// Taps one thing after the other, each once it can be seen, then lets the picture settle.
class Demonstration {
 public:
  explicit Demonstration(std::vector<std::string> taps) : taps(std::move(taps)) {}

  bool IsOver() {
    if (next == taps.size()) return ++settled > 60;
    auto* object = Engine::Scenes::Current().FindByName(taps[next]);
    if (++waited < 10 || !object) return false;
    waited = 0;
    ++next;
    if (object->Rect()) Tap(object->Rect()->WorldRect().Center());
    return false;
  }

 private:
  static void Tap(Engine::Vector2 point) {
    for (auto kind : {Engine::WindowEventKind::TouchDown, Engine::WindowEventKind::TouchUp}) {
      Engine::WindowEvent event{kind};
      event.position = point;
      Engine::InputEvents::Current().Post(event);
    }
  }

  std::vector<std::string> taps;
  std::size_t next = 0;
  int waited = 0, settled = 0;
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

void Start(const Options& options) {
  if (options.scene.empty()) return Tavi::SceneStartup::RestartGame();
  auto text = Engine::ReadFile(options.scene);
  if (!text) throw std::runtime_error("there is no scene " + options.scene);
  Engine::Scenes::Current().Load("scene", Engine::Template::Parse(*text, options.scene), Engine::LoadSceneMode::Single);
}

}  // namespace

int main(int count, char** arguments) try {
  auto options = ReadOptions(count, arguments);
  auto server = StartServer();
  Engine::App app;
  auto& application = Engine::Application::Current();
  application.SetContentFolder("content/local");
  if (!options.language.empty()) application.SetCulture(options.language);
  if (!server || !options.screen.picture.empty()) UseNewProfile();
  Tavi::AppSettings::Load();
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterGame();
  Start(options);
  options.screen.isReady = [demonstration = Demonstration(options.taps)]() mutable { return demonstration.IsOver(); };
  return Engine::RunOnScreen(app, options.screen);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
