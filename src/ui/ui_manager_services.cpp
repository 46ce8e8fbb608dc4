// The manager's services for all other code: popups, the waiting overlay, errors, the back key and loading screens.
#include <algorithm>

#include "core/localization_manager.h"
#include "core/scene_startup.h"
#include "core/sound_manager.h"
#include "engine/application.h"
#include "engine/input/input.h"
#include "engine/log.h"
#include "engine/scene_object.h"
#include "ui/loading.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"
#include "ui/ui_popups.h"
#include "ui/ui_waiting.h"

namespace Tavi {

using Engine::Observable;
using Engine::Unit;

// ---------- popups ----------

static std::string Text(const std::string& key) { return LocalizationManager::Instance().GetString(key); }

// Pushes the popup's screen, then calls `ask` on it, which returns the answer.
template <class Popup, class F>
static auto Ask(UISystemType id, UIManager::Label title, F ask) {
  using Result = decltype(ask(std::declval<Popup&>(), title));
  // Runs anew for each subscription, so the arguments are captured by value and outlive the call
  // that made the popup.
  return Result::Defer([=] {
    // The push comes before `ask`. If this popup is already on top, `Show` sends it a Hide event,
    // which ends the earlier question as closed. The new question starts listening only afterwards
    // and isn't answered by that event.
    auto* popup = UIManager::Instance().Push(id).template Get<Popup>();
    if (!popup) throw std::logic_error("the popup's screen has another class than expected");
    return ask(*popup, title && title->empty() ? Text("system_notice") : title);
  });
}

// Gives true for the yes button, and false for the no button or when the popup is hidden without a
// click.
Observable<bool> UIManager::ShowPopupYesOrNo(Label title, std::string content, Label yes, Label no) {
  return Ask<UIPopupYesOrNo>(UISystemType::PopupYesOrNo, title, [=](UIPopupYesOrNo& popup, const Label& shown) {
    return popup.Set(shown, content, yes, no);
  });
}

// Keeps a dismissed popup apart from the second button: yes gives true, extra gives false, and
// hiding the popup without a click gives an empty optional.
Observable<std::optional<bool>> UIManager::ShowPopupYesOrExtra(Label title, std::string content, Label yes,
                                                               Label extra) {
  return Ask<UIPopupYesOrExtra>(
      UISystemType::PopupYesOrExtra, title,
      [=](UIPopupYesOrExtra& popup, const Label& shown) { return popup.Set(shown, content, yes, extra); });
}

Observable<Unit> UIManager::ShowPopupNotice(Label title, std::string content, Label ok) {
  return Ask<UIPopupNotice>(UISystemType::PopupNotice, title,
                            [=](UIPopupNotice& popup, const Label& shown) { return popup.Set(shown, content, ok); });
}

void ComponentEx::ShowPopupNotice(Engine::Component& component, UIManager::Label title, std::string content,
                                  UIManager::Label ok) {
  UIManager::Instance().ShowPopupNotice(title, content, ok).Subscribe().AddTo(&component);
}

// ---------- waiting ----------

void UIManager::ShowWaiting(bool noSpinner) {
  if (auto* waiting = FindUI<UIWaiting>(UISystemType::Waiting)) {
    // Loading screens have a spinner of their own.
    bool isLoading = std::ranges::any_of(SingletonManager::ToArray(),
                                         [](auto* singleton) { return dynamic_cast<IUILoading*>(singleton); });
    waiting->Object().SetActive(true);
    // The latest call decides about the spinner, even if earlier ones are still waiting.
    waiting->Set(noSpinner || isLoading);
  }
  // Counted even if there is no overlay to show, since the input is blocked either way. After two
  // calls the count is 2, so the first `BackWaiting` leaves the input disabled and the second one
  // releases it.
  ++waitingUICount;
  Engine::Input::Current().SetAllEnabled(false);
}

void UIManager::BackWaiting(bool all) {
  waitingUICount = all ? 0 : waitingUICount - 1;
  // One call too many would give -1. It is logged and set back to 0, since the next `ShowWaiting`
  // would otherwise count to 0 instead of 1 and the following `BackWaiting` would fail again.
  if (waitingUICount < 0) {
    Engine::Log::Error("UIManager.BackWaiting : waitingUICount < 0, waitingUICount = " +
                       std::to_string(waitingUICount));
    waitingUICount = 0;
  }
  if (waitingUICount == 0) ReleaseInput();
}

// Input devices outlive the scene, so they must be enabled again even if the overlay is gone.
void UIManager::ReleaseInput() {
  if (auto waiting = FindUI(UISystemType::Waiting); waiting && waiting->Root)
    waiting->Root->SetActive(false);
  else if (Engine::Application::Current().IsDevelopmentBuild())
    Engine::Log::Warning("Can't find Waiting UI");
  Engine::Input::Current().SetAllEnabled(true);
}

// ---------- errors ----------

void UIManager::ShowError(const std::string& titleKey, const std::string& contentKey, std::optional<int> code,
                          bool restart, const std::string& detail) {
  // A code is formatted into the text. Errors without one use their text as it is.
  auto content = code ? LocalizationManager::Instance().GetStringFormat(contentKey, *code) : Text(contentKey);
  if (!detail.empty()) content += "\n" + detail;
  // Before a restart, the player only reads the first error, since that names the cause.
  if (isRestarting) return Engine::Log::Error(content);
  // Set before the popup is pushed, so that errors which arise from here on are only logged. An
  // error without a restart leaves it false, and later ones still get their own popup.
  isRestarting = restart;
  // Closing a connection ends its requests without an error. So a screen may go on waiting, and cover the notice.
  if (restart && waitingUICount > 0) BackWaiting(true);
  // Runs when the player presses the button and also when the notice is hidden in another way,
  // since `ShowPopupNotice` answers in both cases.
  auto close = [restart] {
    if (restart) SceneStartup::RestartGame();
  };
  // The game restarts even if the popup that announces this can't be shown.
  auto failed = [close, content](std::exception_ptr) {
    Engine::Log::Error(content);
    close();
  };
  ShowPopupNotice(Text(titleKey), content).Subscribe(close, failed).AddTo(this);
}

void UIManager::ShowNetworkError(int code) {
  ShowError("system_error_network_title", "system_error_network_content", code, true);
}
void UIManager::ShowLoginError(int code) {
  ShowError("system_error_login_title", "system_error_login_content", code, true);
}
// There is no code to format here, so `detail` is what tells one failure from another. It goes on
// a line of its own below the text.
void UIManager::ShowDownloadError(const std::string& detail) {
  ShowError("system_error_download_title", "system_error_download_content", {}, true, detail);
}
void UIManager::ShowDataError(const std::string& detail) {
  ShowError("system_error_data_title", "system_error_data_content", {}, true, detail);
}
void UIManager::ShowAuthError() { ShowError("system_error_auth_title", "system_error_auth_content", {}, true); }
void UIManager::ShowServerError(bool restart, int code) {
  // The text depends on what follows the notice: the key ending in 2 is used when the game
  // restarts, the other when it goes on.
  auto content = restart ? "system_error_server_content2" : "system_error_server_content";
  ShowError("system_error_server_title", content, code, restart);
}
void UIManager::ShowUnknownError(bool restart, int code) {
  ShowError("system_error_title", restart ? "system_error_content2" : "system_error_content", code, restart);
}

// ---------- the back key ----------

void UIManager::AddBackButtonHandler(const void* owner, std::function<void()> action) {
  // Keeps one handler per owner. A replaced handler moves to the end of the list and so runs last.
  RemoveBackButtonHandler(owner);
  backButtonHandlers.emplace_back(owner, std::move(action));
}

void UIManager::RemoveBackButtonHandler(const void* owner) {
  std::erase_if(backButtonHandlers, [&](auto& each) { return each.first == owner; });
}

// Decides in a fixed order. While something is waiting, the key does nothing. Custom handlers come
// next and apply even if `EnableAndroidBackButton` is false. Only without any handler does the key
// go back or, with nothing beneath the top, ask about leaving the game.
void UIManager::CheckAndroidBackButton() {
  if (!Engine::Input::Current().WasKeyPressed(Engine::Key::Escape) || waitingUICount > 0) return;
  if (!backButtonHandlers.empty()) {
    // Runs over a copy, because an action may close its screen, and handlers set through
    // `SetCustomBackButtonHandler` are removed when their screen is no longer on top.
    for (auto& [owner, action] : std::vector(backButtonHandlers)) action();
    return;
  }
  if (!EnableAndroidBackButton) return;
  // Going back doesn't wait for the sound, which plays once its clip has loaded.
  if (!config.backButtonAudio.empty())
    Engine::Assets::Load<Engine::AudioClip>(config.backButtonAudio)
        .Subscribe([](const AudioClipPtr& clip) { SoundManager::Instance().PlaySFX(clip); })
        .AddTo(this);
  if (stack.empty())
    TryExitByAndroidBackButton();
  else
    Back(false);
}

void UIManager::TryExitByAndroidBackButton() {
  if (!FindUI(UISystemType::PopupYesOrNo)) return;  // the scene is still loading
  ShowPopupYesOrNo(Text("system_alert_exit_title"), Text("system_alert_exit_content"), Text("system_exit"),
                   Text("system_stay"))
      .Subscribe([](bool exits) {
        // False comes from the stay button and from a dismissed popup alike, and the game goes on
        // in both cases.
        if (exits) SceneStartup::ExitGame();
      })
      .AddTo(this);
}

// ---------- loading screens ----------

void UIManager::PrepareLoading(Engine::SceneObject& ui) {
  // The screen's component must be both a singleton and a loading screen for the functions below
  // to find it. Both checks come before the first change, so a screen that fails them stays where
  // it was.
  auto* singleton = ui.Get<ISingleton>();
  if (!singleton) throw std::logic_error("UIManager.PrepareLoading: not exists IDontDestroyOnLoad");
  if (!ui.Get<IUILoading>()) throw std::logic_error("UIManager.PrepareLoading: not exists IUILoading");
  // Taken out of the manager's tree, since it would otherwise be destroyed together with its
  // parent.
  ui.SetParent(nullptr);
  ui.SurviveSceneLoads();
  // From here on `ForLoadingScreens` reaches the screen, and `ShowWaiting` leaves out its own
  // spinner.
  SingletonManager::Add(*singleton);
}

template <class F>
static void ForLoadingScreens(F call) {
  // Singletons of other kinds fail the cast and are skipped. Without a loading screen the callers
  // do nothing.
  for (auto* singleton : SingletonManager::ToArray())
    if (auto* loading = dynamic_cast<IUILoading*>(singleton)) call(*singleton, *loading);
}

void UIManager::DestroyLoading() {
  ForLoadingScreens([](ISingleton& singleton, IUILoading&) {
    auto* screen = dynamic_cast<Engine::Component*>(&singleton);
    // Has to happen while the object still exists, because `Leave` finds the screen by its root
    // and sends it events. Without a manager there is no stack to clean up, and the screen is just
    // destroyed.
    if (screen && IsInstantiated()) Instance().Leave(screen->Object());
    SingletonManager::RemoveAndDestroy(&singleton);
  });
}

void UIManager::AddLoadingProgressRate(float rate) {
  ForLoadingScreens([rate](ISingleton&, IUILoading& loading) { loading.AddRate(rate); });
}

void UIManager::SetLoadingProgressRate(float rate) {
  ForLoadingScreens([rate](ISingleton&, IUILoading& loading) { loading.SetRate(rate); });
}

}  // namespace Tavi
