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

// Tells the manager how to treat a screen. Belongs on the root of the screen's template.
class UIOption : public Engine::Component {
 public:
  FIELDS(Engine::Component, IsManualHide, ExtraPlaneDistance)
  static constexpr std::string_view NameInFiles = "UIScreenOption";  // "UIOption" is the game's options screen

  bool IsManualHide = false;  // after `Back`, the screen deactivates itself
  int ExtraPlaneDistance = 0;
};

struct UIInfo {
  std::string Name;  // its class
  ScreenId Id;
  Engine::Ref<Engine::SceneObject> Root;
  Engine::Ref<Engine::Canvas> Canvas;
  Engine::Ref<UIOption> Option;
};
using UIInfoPtr = std::shared_ptr<UIInfo>;

// The screens of a scene, by the names of their classes. A file "UI/{name}.json" lays out its screen.
struct UIManagerConfig : Engine::Record {
  FIELDS(Engine::Record, persistentUI, systemUI, userUI, sets, useStartingUserUI, backButtonAudio)

  std::vector<std::string> persistentUI, systemUI, userUI;
  // Names of files "UI/Set/{name}.json", which add to the three lists above.
  std::vector<std::string> sets;
  bool useStartingUserUI = true;
  std::string backButtonAudio;
};

// Owns all screens of its scene: creates them, shows them alone or stacked on others, and goes back.
class UIManager : public SceneSingleton<UIManager> {
 public:
  FIELDS(SceneSingleton<UIManager>, config, camera)

  static constexpr float DefaultPlaneDistance = 100;
  static constexpr int DefaultSortingOrder = 0;

  // Creates a screen from its file or, if there is none, just from its class.
  static Engine::SceneObject& Make(const std::string& name, Engine::SceneObject* parent);
  // Creates all screens and shows the first.
  void Init();
  // Like `Init`, but first activates every screen for a frame, so that all have started before the game goes on.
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
  // Closes a screen that has done its work: now, or as soon as no other screen lies over it.
  void Close(ScreenId id);

  UIInfoPtr FindUI(ScreenId id) const;
  template <class T>
  T* FindUI(ScreenId id) const {
    auto info = FindUI(id);
    return info && info->Root ? info->Root->Get<T>() : nullptr;
  }
  // True for the screen on top, and for those that are stacked beneath it.
  bool IsShown(ScreenId id) const;
  void SetVisibilityUserAll(bool show);
  const Engine::ReactiveProperty<UIInfoPtr>& TopUI() const { return topUI; }
  const Engine::ReactiveProperty<bool>& IsStacked() const { return isStacked; }

  // The popup appears on subscription. A button without a label gets its usual one. An empty title reads "Notice", a
  // missing one stays empty.
  using Label = std::optional<std::string>;
  Engine::Observable<bool> ShowPopupYesOrNo(Label title, std::string content, Label yes = {}, Label no = {});
  Engine::Observable<std::optional<bool>> ShowPopupYesOrExtra(Label title, std::string content, Label yes = {},
                                                              Label extra = {});
  Engine::Observable<Engine::Unit> ShowPopupNotice(Label title, std::string content, Label ok = {});

  // Blocks input until `BackWaiting` has been called as often.
  void ShowWaiting(bool noSpinner = false);
  void BackWaiting(bool all = false);
  int WaitingUICount() const { return waitingUICount; }

  void ShowNetworkError(int code);
  void ShowLoginError(int code);
  // `detail` says what went wrong, if that is known.
  void ShowDownloadError(const std::string& detail = "");
  void ShowDataError(const std::string& detail);
  void ShowAuthError();
  void ShowServerError(bool restart, int code);
  void ShowUnknownError(bool restart, int code);
  // True once an error is shown after which the game restarts.
  bool IsRestarting() const { return isRestarting; }

  bool EnableAndroidBackButton = true;
  // The back key calls `action` instead of going back. A new handler replaces the owner's old one.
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
    std::optional<std::vector<bool>> activeFlags;  // which screens were active, if this push hid them all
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
  bool isRestarting = false;
  std::vector<Stacked> stack;
  std::set<ScreenId> done;  // screens that close as soon as they are on top
  Engine::ReactiveProperty<UIInfoPtr> topUI;
  Engine::ReactiveProperty<bool> isStacked;
  std::vector<std::pair<const void*, std::function<void()>>> backButtonHandlers;
};

namespace ComponentEx {

// Shows a notice without waiting for the answer. Its button works as long as the component exists.
void ShowPopupNotice(Engine::Component& component, UIManager::Label title, std::string content,
                     UIManager::Label ok = {});

}  // namespace ComponentEx

}  // namespace Tavi
