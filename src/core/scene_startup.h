#pragma once
#include "core/localization_manager.h"
#include "core/singletons.h"
#include "engine/camera.h"
#include "engine/reactive_property.h"
#include "engine/scene.h"

namespace Tavi {

struct LetterBoxBars {
  int x = 0, y = 0;  // 1 while there are bars: x for those at the sides, y for those above and below
  bool operator==(const LetterBoxBars&) const = default;
};

// Every scene has one of these, which runs the scene's own initialisation.
class SceneStartup : public SceneSingleton<SceneStartup> {
 public:
  FIELDS(SceneSingleton<SceneStartup>, letterBoxMainCamera, letterBoxBGCamera, letterBoxMinRatio, letterBoxMaxRatio,
         DragThresholdCM)

  // Loads the first scene, which starts by destroying all services. Until then, no other scene is loaded, whoever has
  // asked for it.
  static void RestartGame();
  static void ExitGame();

  // Cancels the rest of the scene's initialisation.
  void GiveUp();

  void ShowLetterBox(Engine::Vector2 screen);
  const Engine::ReactiveProperty<LetterBoxBars>& LetterBox() const { return letterBox; }

  void OnEnable() override;
  void OnDisable() override { GiveUp(); }
  void OnStart() override;

 protected:
  // Called for each scene that is loaded while this one exists: `OnAfterAllAwake` once its objects are created, and
  // `OnAfterAllStart` a frame later, once they have started. An override calls the base first, and stops if that
  // returns false.
  virtual bool OnAfterAllAwake(Engine::Scene&, Engine::LoadSceneMode) { return true; }
  virtual bool OnAfterAllStart(Engine::Scene&, Engine::LoadSceneMode) { return true; }

  float DragThresholdCM = 0.25f;
  // What the scene has to do before it can be shown.
  Engine::SerialSubscription initialising;

 private:
  Engine::Routine WaitForStart(Engine::Ref<Engine::Scene> scene, Engine::LoadSceneMode mode);
  void UpdateDragThreshold();

  Engine::Ref<Engine::Camera> letterBoxMainCamera, letterBoxBGCamera;
  Engine::Vector2 letterBoxMinRatio{16, 9}, letterBoxMaxRatio{20, 9};
  Engine::ReactiveProperty<LetterBoxBars> letterBox;
  Engine::SerialSubscription sceneLoaded;
  Engine::SubscriptionSet starting;
};

class SceneStartupEditorOnly : public SceneStartup {
 public:
  FIELDS(SceneStartup)
};

// Starts the first scene: destroys all services, loads the catalog, fonts and texts, and then the launcher's scene.
class SceneStartupEntryBase : public SceneStartup {
 public:
  FIELDS(SceneStartup)

 protected:
  bool OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) override;
  void Load(std::shared_ptr<ILocalizationStrategy> localizationStrategy);
};

// Loads a scene of the catalog by its key. Emits it once it is loaded, but never inside the call.
Engine::Observable<Engine::Ref<Engine::Scene>> LoadScene(const std::string& key, Engine::LoadSceneMode mode);

inline constexpr const char* SceneFileExtension = ".scene.json";

}  // namespace Tavi
