/*
 * Runs the program in one of two ways: `Play` opens the shared city in a window for a person, and
 * `TakePicture` uses a private city whose time moves with the frames. Both open the city before
 * `Begin`, since a private one only has an address once its server runs. `Begin` passes that
 * address on, loads settings, registers the component classes and starts either the game or the
 * requested scenes. From then on, a callback in `options.screen` reapplies the requested view and
 * moves the demonstration forward.
 */
#include <SDL_main.h>  // on phones, SDL starts the app and calls `main`

#include <cstdio>
#include <exception>
#include <fstream>
#include <memory>
#include <mutex>

#include "core/debugger.h"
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
#include "engine/log.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/timers.h"
#include "engine/world/screen_loop.h"
#include "game/character/character_object_default.h"
#include "game/data/design/localization_strategy.h"
#include "game/register.h"
#include "game/screens/ui_manager_extension.h"
#include "local_city.h"
#include "net/connection_manager.h"
#include "net/error_code.h"
#include "net/upward_calls.h"
#include "options.h"
#include "rules/design/design_table.h"
#include "ui/register.h"
#include "ui/ui_manager.h"

namespace {

// Writes the whole log to a file, but only errors to the terminal.
void LogTo(const std::filesystem::path& path) {
  // The handler outlives this function and may be copied, so it shares the file and the mutex by
  // pointer. The mutex keeps lines whole when several threads log.
  auto file = std::make_shared<std::ofstream>(path);
  auto mutex = std::make_shared<std::mutex>();
  Engine::Log::SetHandler([=](Engine::LogType type, const std::string& text) {
    std::lock_guard lock(*mutex);
    *file << text << std::endl;
    bool isFailure = type == Engine::LogType::Error || type == Engine::LogType::Exception;
    if (isFailure && !Tavi::Analysis::IsKnownMessage(text)) std::fprintf(stderr, "%s\n", text.c_str());
  });
}

void Welcome(const LocalCity& city) {
  std::printf(
      city.IsHost() ? "The city is open at %s.\n" : "You join the city that another window has opened, at %s.\n",
      city.Url().c_str());
  std::printf("What you own is kept in %s; the log is there, too.\n", city.DataFolder().c_str());
  std::fflush(stdout);
}

// If the window that ran the server has closed, this one starts it again. A player who was in the city gets an error
// message that leads back to the start of the game, and from there into the reopened city.
void KeepOpen(LocalCity& city) {
  // Goes on only if this call has made the window the host, so the notice appears once for each
  // takeover.
  if (!city.KeepOpen()) return;
  std::puts("The window that had the city open has closed. From now on, this one keeps it open.");
  std::fflush(stdout);
  auto& connections = Tavi::ConnectionManager::Instance();
  if (!connections.Get(Tavi::ConnectionType::World)) return;
  // Ends pending attempts to reconnect, too, so that they don't run on behind the error message.
  connections.CloseAll();
  Tavi::UpwardCalls::Current().ShowNetworkError(int(Tavi::ErrorCode::NetWork_Reconnect));
}

void WarnOfFullDisk(const LocalCity& city) {
  // The timer can fire before there is a screen manager to show the toast.
  if (city.CanSave() || !Tavi::UIManager::IsInstantiated()) return;
  Game::UIManagerExtension::ShowToast("", Game::GetString("system_error_download_disk"));
}

// Looks at the front of what stands in the middle.
Engine::Camera& CreateCamera() {
  auto& object = Engine::SceneObject::Create("camera");
  object.SetTag("MainCamera");
  object.SetPose({0, 2, 6}, Engine::Quaternion::FromEuler({10, 180, 0}));
  return object.Add<Engine::Camera>();
}

// Runs again and again because a change of scenes brings new cameras and lights, which then get
// the requested view and time of day. A camera is only created here if scenes were named;
// otherwise the view waits until there is one.
void Arrange(const Options& options) {
  auto* camera = Engine::Camera::Main();
  if (!camera && !options.scenes.empty()) camera = &CreateCamera();
  if (options.view && camera) camera->Object().SetPose(options.view->position, options.view->rotation);
  if (!options.day) return;
  for (auto* lighting : Engine::Scenes::Current().FindAll<Tavi::LightingManager>()) lighting->DayFixed = options.day;
}

void Begin(const Options& options, const LocalCity& city) {
  auto& application = Engine::Application::Current();
  application.SetContentFolder(options.checkout / "content/local");
  application.SetCulture(Engine::SystemLanguage());
  application.SetFolders(city.DataFolder(), city.CacheFolder());
  // Selects the language as the game's options do, so that it replaces an earlier choice.
  using enum Tavi::LanguageIsoCode;
  if (!options.language.empty()) Game::LocalizationStrategy().Select(options.language == "ko" ? KO : EN);
  Tavi::AppSettings::Load();
  Tavi::LiveSetting::Instance()->SetHost(city.Url());
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterGame();
  if (options.scenes.empty()) return Tavi::SceneStartup::RestartGame();
  Tavi::LoadSceneFiles(options.checkout / "content/remote", options.scenes);
}

int TakePicture(Options& options) {
  LocalCity city(options.checkout, true);
  city.Open(options.isNewcomer);
  Engine::App app;
  Begin(options, city);
  // The demonstration lives inside the callback and keeps its progress between calls, hence
  // `mutable`. The city's time advances before the demonstration looks.
  options.screen.isReady = [&, demonstration = Demonstration(options.taps, options.layout)]() mutable {
    Arrange(options);
    city.PassFrame();
    return demonstration.IsOver();
  };
  return Engine::RunOnScreen(app, options.screen);
}

int Play(Options& options) {
  LocalCity city(options.checkout, false);
  // The city's constructor has created this folder by locking it. Logging from here on covers the
  // start of the server.
  LogTo(city.DataFolder() / "log.txt");
  city.Open(true);
  Welcome(city);
  // Declared after `city`, and so destroyed before it, while a server run by this window still
  // exists.
  Engine::App app;
  Begin(options, city);
  options.screen.title = "Vornel";
  auto keepingOpen = Engine::Every(1, Engine::TimeKind::Real).Subscribe([&] { KeepOpen(city); });
  auto warning = Engine::Every(60, Engine::TimeKind::Real).Subscribe([&] { WarnOfFullDisk(city); });
  // `isOver` remembers the end, so a finished demonstration isn't asked again. `layer` counts as
  // empty once its object is gone.
  options.screen.beforeFrame = [&, demonstration = Demonstration(options.taps, ""), isOver = false,
                                layer = Engine::Ref<Engine::SceneObject>()]() mutable {
    Arrange(options);
    if (!isOver) isOver = demonstration.IsOver();
    // Each change of worlds removes the screen, so it is shown again.
    if (!options.layout.empty() && !layer && Game::Player()) layer = ShowLayout(options.layout);
  };
  return Engine::RunOnScreen(app, options.screen);
}

}  // namespace

int main(int count, char** arguments) try {
  auto options = ReadOptions(count, arguments);
  // No options means that nothing is left to run, which isn't a failure.
  if (!options) return 0;
  return options->screen.picture.empty() ? Play(*options) : TakePicture(*options);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
