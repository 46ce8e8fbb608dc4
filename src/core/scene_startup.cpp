/*
 * Runs what a scene does as it starts, and the way from a restart to the launcher. `RestartGame`
 * marks a restart as due and loads the entry scene, whose `OnAfterAllStart` destroys the services
 * and lifts the mark; `Load` then prepares catalog and texts and loads the launcher. While the
 * mark is set, `LoadScene` drops the scenes that others ask for. The rest fits the drag threshold
 * and the camera's viewport to the screen.
 */
#include "core/scene_startup.h"

#include "core/asset_catalog_manager.h"
#include "core/config.h"
#include "core/debugger.h"
#include "core/game_setting.h"
#include "engine/application.h"
#include "engine/canvas/event_system.h"
#include "engine/class_wide.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/routine.h"
#include "engine/template.h"

namespace Tavi {

using Engine::LoadSceneMode;
using Engine::Observable;
using Engine::Scene;
using Engine::Scenes;

static constexpr const char* EntryScene = "Entry";

namespace {
// Kept class-wide because it has to outlive the scene that a restart replaces. `isDue` holds from
// `RestartGame` until the entry scene has cleared the services.
struct Restart {
  bool isDue = false;
  Engine::SerialSubscription launching;
};
}  // namespace

void SceneStartup::RestartGame() {
  // Read straight from the content folder, without the catalog, and before anything changes: if
  // the file is missing, the exception leaves the running game as it was.
  auto path = Engine::Application::Current().ContentFolder() / "Scene" / (std::string(EntryScene) + SceneFileExtension);
  auto text = Engine::ReadFile(path);
  if (!text) throw std::runtime_error("the scene Entry is missing beside the app");
  auto& restart = Engine::ClassWide<Restart>();
  restart.isDue = true;
  // Ends a launcher load that is still under way, which could otherwise go on to replace the entry
  // scene.
  restart.launching.Dispose();
  Scenes::Current().Load(EntryScene, Engine::Template::Parse(*text, EntryScene), LoadSceneMode::Single);
}

void SceneStartup::ExitGame() { Engine::Application::Current().Quit(); }

void SceneStartup::OnEnable() {
  sceneLoaded = Scenes::Current().Loaded().Subscribe([this](const Engine::SceneLoaded& load) {
    OnAfterAllAwake(*load.scene, load.mode);
    // Several scenes may be waiting at once, so the routines are kept in a set, which `GiveUp`
    // clears.
    starting.Own(StartRoutine(WaitForStart(load.scene, load.mode)));
  });
}

void SceneStartup::GiveUp() {
  sceneLoaded.Dispose();
  starting.Clear();
  initialising.Dispose();
}

// Holds a `Ref`, because the scene may be gone by the next frame. Then the hook isn't called.
Engine::Routine SceneStartup::WaitForStart(Engine::Ref<Scene> scene, LoadSceneMode mode) {
  co_await Engine::NextFrame();
  if (scene) OnAfterAllStart(*scene, mode);
}

void SceneStartup::OnStart() {
  UpdateDragThreshold();
  GameSetting::Instance().ChangedResolution().Subscribe([this] { UpdateDragThreshold(); }).AddTo(this);
}

// Converts the threshold from centimetres to rendered pixels, which differ from the display's when
// the game renders at another resolution. With 480 dpi, 1080 rendered lines on a display of 1440
// and 0.25 cm, this is 480 * 1080 / 1440 * 0.25 / 2.54 = 35.4, cut to 35. A dpi of 0 is replaced
// by 480.
void SceneStartup::UpdateDragThreshold() {
  constexpr float inchToCM = 2.54f;
  auto& setting = GameSetting::Instance();
  float dpi = Engine::Screen::Current().Dpi();
  if (dpi == 0) dpi = 480;
  float display = float(std::max(setting.DisplayResolution().y, 1));
  float pixels = dpi * float(setting.RenderingResolution().y) / display * DragThresholdCM / inchToCM;
  Engine::EventSystem::Current().SetDragThreshold(std::trunc(pixels));
}

// Shrinks the main camera's viewport, in shares of the screen, until its aspect is within the
// limits. With the default limits, a 4:3 screen gets the height 1.333 / 1.778 = 0.75 and starts at
// 0.125, with bars above and below; a 5:2 screen gets the width 2.222 / 2.5 = 0.889, with bars at
// the sides. A limit of zero is not applied. Unless both cameras are there, nothing changes.
void SceneStartup::ShowLetterBox(Engine::Vector2 screen) {
  if (!letterBoxMainCamera || !letterBoxBGCamera) return;
  float aspect = screen.x / screen.y;
  Engine::Vector2 min, size{1, 1};
  LetterBoxBars bars;
  if (letterBoxMinRatio != Engine::Vector2() && aspect < letterBoxMinRatio.x / letterBoxMinRatio.y) {
    size.y = aspect / (letterBoxMinRatio.x / letterBoxMinRatio.y);
    min.y = (1 - size.y) * 0.5f;
    bars.y = 1;
  }
  if (letterBoxMaxRatio != Engine::Vector2() && aspect > letterBoxMaxRatio.x / letterBoxMaxRatio.y) {
    size.x = letterBoxMaxRatio.x / letterBoxMaxRatio.y / aspect;
    min.x = (1 - size.x) * 0.5f;
    bars.x = 1;
  }
  letterBoxMainCamera->viewport.min = min;
  letterBoxMainCamera->viewport.size = size;
  letterBoxBGCamera->Object().SetActive(bars != LetterBoxBars());
  letterBox.Set(bars);
}

Observable<Engine::Ref<Scene>> LoadScene(const std::string& key, LoadSceneMode mode) {
  using Loaded = Engine::Ref<Scene>;
  // The scene's name is the key without folders and extensions: "a/Scene/Launcher_Env.scene.json"
  // gives "Launcher_Env". Without a slash, `rfind` gives npos, and adding 1 wraps to 0, so the
  // whole key is kept.
  auto name = key.substr(key.rfind('/') + 1);
  name = name.substr(0, name.find('.'));
  return Engine::Assets::Load<Engine::Template>(key).Then([=](const std::shared_ptr<const Engine::Template>& content) {
    // Checked only once the content is there, since a restart may have been asked for while it was
    // loading. The caller then gets no scene and no error.
    if (Engine::ClassWide<Restart>().isDue) return Observable<Loaded>::Empty();
    return Observable<Loaded>::Create([=](Engine::Observer<Loaded> observer) {
      return Scenes::Current().Load(
          name, content, mode, [observer](Scene& scene) { observer.Finish(scene); },
          [observer](std::exception_ptr error) { observer.OnError(error); });
    });
  });
}

bool SceneStartupEntryBase::OnAfterAllStart(Scene& scene, LoadSceneMode mode) {
  if (!SceneStartup::OnAfterAllStart(scene, mode)) return false;
  SingletonManager::Clear();
  // Lifted after the services are gone, so that a scene load which reaches its check during their
  // destruction is still dropped.
  Engine::ClassWide<Restart>().isDue = false;
  return true;
}

void SceneStartupEntryBase::Load(std::shared_ptr<ILocalizationStrategy> localizationStrategy) {
  auto launcher = Config::Catalog::LocalPath + "/Scene/Launcher";
  // Replaces a failed load by a null scene, so that the chain goes on: the environment is loaded
  // even if the launcher failed.
  auto logFailure = [](const std::string& key) {
    return [key](std::exception_ptr) -> Observable<Engine::Ref<Scene>> {
      Engine::Log::Error("can't load the scene " + key);
      return Observable<Engine::Ref<Scene>>::Return(nullptr);
    };
  };
  // Loading the launcher destroys this component together with its scene. So the subscription is kept elsewhere, and
  // only a restart ends it.
  auto loadLauncher = [=] {
    Engine::ClassWide<Restart>().launching =
        LoadScene(launcher + SceneFileExtension, LoadSceneMode::Single)
            .Catch(logFailure("Launcher"))
            .Then([=] {
              return LoadScene(launcher + "_Env" + SceneFileExtension, LoadSceneMode::Additive)
                  .Catch(logFailure("Launcher_Env"));
            })
            .Subscribe([] { Scenes::Current().SetActive(*Scenes::Current().All().back()); });
  };
  // Localization starts only after the catalog is ready. If either fails, the error is logged and
  // the launcher isn't loaded. Unlike the launcher's subscription, this one ends with the
  // component.
  AssetCatalogManager::Instance()
      .Init()
      .Then([=] { return LocalizationManager::Instance().Init(localizationStrategy); })
      .Subscribe([=] { loadLauncher(); },
                 [](std::exception_ptr error) {
                   Debugger::LogException(error);
                   Engine::Log::Error("initialization failed");
                 })
      .AddTo(this);
}

}  // namespace Tavi
