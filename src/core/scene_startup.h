#pragma once
#include "core/localization_manager.h"
#include "core/singletons.h"
#include "engine/camera.h"
#include "engine/reactive_property.h"
#include "engine/scene.h"

namespace Tavi {

struct LetterBoxBars {
  int x = 0, y = 0;  // 1 while there are bars at the sides, or above and below
  bool operator==(const LetterBoxBars&) const = default;
};

// Every scene has one: the place where its own initialisation runs.
class SceneStartup : public SceneSingleton<SceneStartup> {
 public:
  FIELDS(SceneSingleton<SceneStartup>, letterBoxMainCamera, letterBoxBGCamera, letterBoxMinRatio, letterBoxMaxRatio,
         DragThresholdCM)

  // Loads the first scene alone; its start-up clears all services before anything else. Until then no other scene comes
  // up, whoever has asked for it.
  static void RestartGame();
  static void ExitGame();

  // What was to follow in this scene doesn't.
  void GiveUp();

  void ShowLetterBox(Engine::Vector2 screen);
  const Engine::ReactiveProperty<LetterBoxBars>& LetterBox() const { return letterBox; }

  void OnEnable() override;
  void OnDisable() override { GiveUp(); }
  void OnStart() override;

 protected:
  // Called for each scene that is loaded while this one lives: once its objects are created, and a frame later, once
  // they have started. An override calls the base first, and stops when that returns false.
  virtual bool OnAfterAllAwake(Engine::Scene&, Engine::LoadSceneMode) { return true; }
  virtual bool OnAfterAllStart(Engine::Scene&, Engine::LoadSceneMode) { return true; }

  float DragThresholdCM = 0.25f;
  // The scene's own way to its first picture.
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

// The first scene: a clean start, then catalog, language, and on to the launcher.
class SceneStartupEntryBase : public SceneStartup {
 public:
  FIELDS(SceneStartup)

 protected:
  bool OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) override;
  void Load(std::shared_ptr<ILocalizationStrategy> localizationStrategy);
};

// A scene from the catalog, by its key. One value once it is loaded, which is never inside the call.
Engine::Observable<Engine::Ref<Engine::Scene>> LoadScene(const std::string& key, Engine::LoadSceneMode mode);

inline constexpr const char* SceneFileExtension = ".scene.json";

}  // namespace Tavi
