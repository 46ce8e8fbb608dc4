/*
 * Leads the player from the title to their first world. The server check comes first, then the
 * asset download, then texts and design data, after which the title shows its start. LoginOpenID
 * begins the second half: the choice of a sign-in, the platform's sign-in, the game server's login
 * and the world change. Each stage starts the next from its callback, and `step` holds the one in
 * progress.
 */
#include "game/startup/scene_startup_launcher.h"

#include <system_error>

#include "core/debugger.h"
#include "core/localization_manager.h"
#include "core/runtime_setting.h"
#include "core/settings.h"
#include "engine/application.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/timers.h"
#include "game/data/design/design_manager.h"
#include "game/startup/account_manager.h"
#include "game/startup/front_end_screens.h"
#include "game/startup/save_data_config.h"
#include "game/startup/ui_title.h"
#include "game/world/world_manager.h"
#include "net/error_code.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Log;
using Tavi::Debugger;
using Tavi::ErrorCode;
using Tavi::LogCategory;
using Tavi::UIManager;
using Tavi::UIUserType;

// The operating system that the client reports to the service. It is the same on every platform.
static constexpr int OSType = 3;

// The title has to be in place before this is called, as the pointer is dereferenced at once.
static UITitle& Title() { return *UIManager::Instance().FindUI<UITitle>(UIUserType::Title); }

// Builds the error handler of one stage. The code is captured by value, and the number shown tells
// which stage failed, such as Login_Entry for the server check.
static auto ShowLoginError(ErrorCode code) {
  return [code](std::exception_ptr error) {
    Debugger::LogException(error);
    UIManager::Instance().ShowLoginError(int(code));
  };
}

bool SceneStartupLauncher::OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) {
  if (!SceneStartup::OnAfterAllStart(scene, mode)) return false;
  // Scenes without "_Env" in their name stop here, so the start-up sequence begins with the
  // environment scene.
  if (scene.Name().find("_Env") == std::string::npos) return true;
  // The settings are loaded first, and thereby applied, so that resolution and frame rate are set
  // before the UI is.
  SaveDataConfig::Load();
  AccountManager::Instance().Init();
  UIManager::Instance().Init();
  AskServer();
  return true;
}

// ---------- server check and downloads ----------

void SceneStartupLauncher::AskServer() {
  Title().SetActiveImageLoading(true);
  step.Follow(
      RequestServerInfo(OSType), [this](const ServerInfoResponse& response) { OnResponseServerInfo(response); },
      ShowLoginError(ErrorCode::Login_Entry));
}

void SceneStartupLauncher::OnResponseServerInfo(const ServerInfoResponse& response) {
  auto notice = [](const char* title, const char* content, std::optional<std::string> ok = {}) {
    return UIManager::Instance().ShowPopupNotice(GetString(title), GetString(content), ok);
  };
  switch (response.result) {
    case ServerInfoResult::Success:
      return DownloadAssets();
    case ServerInfoResult::Redirection:
      return Redirect(response.redirectURL);
    case ServerInfoResult::Maintain:
      step.Follow(notice("system_error_maintenace_title", "system_notice_maintenace_contents"), ExitGame);
      return;
    // The handler keeps its own copy of the response, because the reference may be gone by the
    // time the player answers.
    case ServerInfoResult::LowAppVersion:
      // A player who returns from the store without the update reads this notice again.
      step.Follow(notice("system_notice_old_app_title", "system_notice_old_app_content", GetString("system_update")),
                  [=, this] {
                    Engine::Application::Current().OpenUrl(Tavi::AppSettings::Current().storeUrl);
                    OnResponseServerInfo(response);
                  });
  }
}

void SceneStartupLauncher::Redirect(const std::string& url) {
  auto& setting = Tavi::RuntimeSetting::Instance();
  // A redirection is followed in live mode only. In the others it is logged and shown as an entry
  // error.
  if (setting.Mode() != Tavi::ServiceMode::Live) {
    Log::Error("Server Response Error! : Mode = " + std::to_string(int(setting.Mode())) + ", redirectURL = " + url);
    return UIManager::Instance().ShowLoginError(int(ErrorCode::Login_Entry));
  }
  // The flag and the url are set before the check is repeated, so that the second request can use
  // them.
  setting.IsReview = true;
  Tavi::LiveSetting::Instance()->SetInspectionServiceUrl(url);
  AskServer();
}

// Rethrows the error to learn its type. File errors of the standard library derive from
// system_error and give the message about the disk; others give an empty text.
static std::string WhyNotStored(std::exception_ptr error) try {
  std::rethrow_exception(error);
} catch (const std::system_error&) {
  return GetString("system_error_download_disk");
} catch (...) {
  return "";
}

void SceneStartupLauncher::DownloadAssets() {
  auto* download = UIManager::Instance().FindUI<UIDownload>(UIUserType::Download);
  // The second callback opens the download screen, so it isn't pushed before DownloadAsset calls
  // for it.
  step.Follow(
      DownloadAsset([download](float rate) { download->SetProgress(rate); },
                    [] { UIManager::Instance().Push(UIUserType::Download, false); }),
      [this] {
        // Switched on before the download screen closes, so that the title shows activity while
        // LoadData runs.
        Title().SetActiveImageLoading(true);
        UIManager::Instance().Close(UIUserType::Download);
        LoadData();
      },
      [](std::exception_ptr error) {
        Debugger::LogException(error);
        UIManager::Instance().ShowDownloadError(WhyNotStored(error));
      });
}

void SceneStartupLauncher::LoadData() {
  Log::Info("LocalizationManager.LoadString");
  // The texts are loaded before the design data. Both are in one chain, so an error in either
  // reaches ShowDataError.
  step.Follow(
      Tavi::LocalizationManager::Instance().LoadString(false).Then([] {
        Log::Info("DesignManager.Init");
        return DesignManager::Init();
      }),
      [] { Title().ShowStart(); },
      [](std::exception_ptr error) {
        Debugger::LogException(error);
        UIManager::Instance().ShowDataError(Engine::TextOf(error));
      });
}

// ---------- signing in ----------

void SceneStartupLauncher::LoginOpenID() {
  // Sign-ins that fail without an error come back to this point, from the platform as well as from
  // the game server.
  step.Follow(Title().ShowLoginSelect(), [this](const LoginChoice& choice) { LoginPlatform(choice); });
}

void SceneStartupLauncher::LoginPlatform(const LoginChoice& choice) {
  step.Follow(
      AccountManager::Instance().LoginOpenID(choice.type, choice.silently, false),
      [this](bool signedIn) {
        if (signedIn) return LoginServer();
        // The logout comes before the new choice, because PanelLoginSelect answers at once with a
        // type that is still stored, and the same attempt would be repeated.
        step.Follow(AccountManager::Instance().Logout(false), [this] { LoginOpenID(); });
      },
      ShowLoginError(ErrorCode::Login_OpenID));
}

void SceneStartupLauncher::LoginServer() {
  // Spaces out the attempts after a refused login. A stored choice is made without the player, so
  // without the pause the requests could follow each other in a rapid loop.
  constexpr double pause = 1;
  Debugger::Log(LogCategory::Trace, "LoginServer is called.");
  step.Follow(
      AccountManager::Instance().LoginServer(),
      [this](bool success) {
        Debugger::Log(LogCategory::Trace,
                      std::string("LoginServer is received : success = ") + (success ? "True" : "False"));
        if (success) return MovetoWorld();
        UIManager::Instance().ShowWaiting();
        // Finally removes the waiting screen also when `step` is replaced or destroyed before the
        // time is up.
        step = Engine::After(pause).Finally([] { UIManager::Instance().BackWaiting(); }).Subscribe([this] {
          LoginOpenID();
        });
      },
      ShowLoginError(ErrorCode::Login_LoginPacket));
}

// Called after a successful LoginServer, which must have filled NextConnectionInfo, since it is
// dereferenced here without a check.
void SceneStartupLauncher::MovetoWorld() {
  auto& account = AccountManager::Instance();
  WorldManager::Instance().ChangeWorldFromLoginServer(account.NextServerType, account.LastMatchingType,
                                                      *account.NextConnectionInfo);
}

}  // namespace Game
