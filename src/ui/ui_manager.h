#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "core/singletons.h"
#include "engine/reactive_property.h"
#include "ui/screen_id.h"

namespace Engine {
class Camera;
class Canvas;
}  // namespace Engine

namespace Tavi {

// What a screen's template may say about how the manager treats it.
class UIOption : public Engine::Component {
 public:
  FIELDS(Engine::Component, IsManualHide, ExtraPlaneDistance)
  static constexpr std::string_view NameInFiles = "UIScreenOption";  // "UIOption" is the game's options screen

  bool IsManualHide = false;  // it hides itself after `Back`
  int ExtraPlaneDistance = 0;
};

// A screen that has been made.
struct UIInfo {
  std::string Name;  // of its class
  ScreenId Id;
  Engine::Ref<Engine::SceneObject> Root;
  Engine::Ref<Engine::Canvas> Canvas;
  Engine::Ref<UIOption> Option;
};
using UIInfoPtr = std::shared_ptr<UIInfo>;

// Which screens a scene has, by the names of their classes. A screen that has a file "UI/{name}.json" looks as it says.
struct UIManagerConfig : Engine::Record {
  FIELDS(Engine::Record, persistentUI, systemUI, userUI, sets, useStartingUserUI, backButtonAudio)

  std::vector<std::string> persistentUI, systemUI, userUI;
  // Shared lists, "UI/Set/{name}.json", with the same three.
  std::vector<std::string> sets;
  bool useStartingUserUI = true;
  std::string backButtonAudio;
};

// Owns all screens of its scene: makes them, shows them as root or stacked, and goes back.
class UIManager : public SceneSingleton<UIManager> {
 public:
  FIELDS(SceneSingleton<UIManager>, config, camera)

  static constexpr float DefaultPlaneDistance = 100;
  static constexpr int DefaultSortingOrder = 0;

  // A screen as its file lays it out, or else from its class alone.
  static Engine::SceneObject& Make(const std::string& name, Engine::SceneObject* parent);
  // Makes all screens and shows the first.
  void Init();
  // The same, with every screen active for a frame, so that all have started before the game goes on.
  Engine::Observable<Engine::Unit> Warm();
  std::optional<ScreenId> CreateUI();
  void ShowStartingUI(std::optional<ScreenId> id);

  Engine::SceneObject& Show(ScreenId id, bool isStack, bool hide);
  Engine::SceneObject& Navigate(ScreenId id) { return Show(id, false, false); }
  Engine::SceneObject& Push(ScreenId id, bool hide = false) { return Show(id, true, hide); }
  void Back(bool noHideNotify = false);
  void Back(int count);
  void BackAll();
  void BackUntil(ScreenId id);
  void BackIf(ScreenId id);
  // A screen that has done its work goes, or does so as soon as nothing lies over it.
  void Close(ScreenId id);

  UIInfoPtr FindUI(ScreenId id) const;
  template <class T>
  T* FindUI(ScreenId id) const {
    auto info = FindUI(id);
    return info && info->Root ? info->Root->Get<T>() : nullptr;
  }
  // On top or beneath others.
  bool IsShown(ScreenId id) const;
  void SetVisibilityUserAll(bool show);
  const Engine::ReactiveProperty<UIInfoPtr>& TopUI() const { return topUI; }
  const Engine::ReactiveProperty<bool>& IsStacked() const { return isStacked; }

  // Cold: nothing is shown until somebody subscribes. Without a text, a button has its usual one.
  using Label = std::optional<std::string>;
  Engine::Observable<bool> ShowPopupYesOrNo(Label title, std::string content, Label yes = {}, Label no = {});
  Engine::Observable<std::optional<bool>> ShowPopupYesOrExtra(Label title, std::string content, Label yes = {},
                                                              Label extra = {});
  Engine::Observable<Engine::Unit> ShowPopupNotice(Label title, std::string content, Label ok = {});

  // Input rests until each has been taken back.
  void ShowWaiting(bool noSpinner = false);
  void BackWaiting(bool all = false);
  int WaitingUICount() const { return waitingUICount; }

  void ShowNetworkError(int code);
  void ShowLoginError(int code);
  // Says what was wrong with it, if that is known.
  void ShowDownloadError(const std::string& detail = "");
  void ShowDataError(const std::string& detail);
  void ShowAuthError();
  void ShowServerError(bool restart, int code);
  void ShowUnknownError(bool restart, int code);

  bool EnableAndroidBackButton = true;
  // Runs instead of going back. One for each owner.
  void AddBackButtonHandler(const void* owner, std::function<void()> action);
  void RemoveBackButtonHandler(const void* owner);
  void TryExitByAndroidBackButton();

  // Loading screens outlive their scene.
  static void PrepareLoading(Engine::SceneObject& ui);
  static void DestroyLoading();
  static void AddLoadingProgressRate(float rate);
  static void SetLoadingProgressRate(float rate);

  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Stacked {
    UIInfoPtr beneath;
    std::optional<std::vector<bool>> activeFlags;  // before a push hid them all
  };
  using Instances = std::map<ScreenId, UIInfoPtr>;
  using Names = std::vector<std::string> UIManagerConfig::*;

  std::optional<ScreenId> CreateAll(const char* root, Names names, Instances& into);
  UIInfoPtr Create(const std::string& name, Engine::SceneObject& parent);
  std::vector<std::string> NamesOf(Names names) const;
  void CheckTarget(const UIInfoPtr& target, ScreenId id) const;
  void PutUnder(const UIInfoPtr& top, bool hide);
  void HideAll(const UIInfoPtr& top);
  bool IsSeen(const UIInfoPtr& screen) const;
  void Leave(Engine::SceneObject& screen);
  void CloseDone();
  Engine::SceneObject& BringToFront(const UIInfoPtr& target);
  void ShowError(const std::string& titleKey, const std::string& contentKey, std::optional<int> code, bool restart,
                 const std::string& detail = "");
  void CheckAndroidBackButton();
  void ReleaseInput();

  UIManagerConfig config;
  Engine::Ref<Engine::Camera> camera;
  Engine::Ref<Engine::SceneObject> userUIRoot;
  Instances persistentInstances, instances;
  std::optional<ScreenId> startingUI;
  int waitingUICount = 0;
  bool isRestarting = false;  // an error is shown that ends the game
  std::vector<Stacked> stack;
  std::set<ScreenId> done;  // about to close
  Engine::ReactiveProperty<UIInfoPtr> topUI;
  Engine::ReactiveProperty<bool> isStacked;
  std::vector<std::pair<const void*, std::function<void()>>> backButtonHandlers;
};

namespace ComponentEx {

// A notice that nobody waits for. It lives as long as the component.
void ShowPopupNotice(Engine::Component& component, UIManager::Label title, std::string content,
                     UIManager::Label ok = {});

}  // namespace ComponentEx

}  // namespace Tavi
