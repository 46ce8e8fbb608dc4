/*
 * Takes the player from the platform's sign-in to that of the game server. LoginOpenID leaves the
 * access token and the authorize flag in members, and LoginServer sends them, so it has to wait
 * until LoginOpenID has emitted true. A successful reply sets the next server and then starts the
 * backend's own sign-in. The sign-in type, guest id and consents exist both here and in
 * SaveDataAccount, and a change reaches the device only through Save.
 */
#include "game/startup/account_manager.h"

#include <stdexcept>

#include "core/debugger.h"
#include "core/runtime_setting.h"
#include "engine/log.h"
#include "game/startup/app_tracking_transparency_handler.h"
#include "game/startup/apple_login_manager.h"
#include "game/startup/backend_service.h"
#include "game/startup/login_protocol.h"
#include "game/startup/save_data_account.h"
#include "game/startup/ui_popup_terms.h"
#include "net/web_cache_manager.h"
#include "net/web_client.h"
#include "rules/design/type_design.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Tavi::Debugger;

namespace {

// The server's numbers, counted on from Success = 1 up to Maintenance = 5, so the order of the
// names matters.
enum LoginErrorCode { Success = 1, ServerFull, UserNotWhitelisted, ServerClosed, Maintenance };

// Null for Success and also for unknown numbers. OnServerAnswer tells the two apart by testing for
// Success itself.
const char* RefusalText(int result) {
  switch (result) {
    case ServerFull:
      return "Server is full! Please try again later.";
    case UserNotWhitelisted:
      return "Your account is not registered for the Holder's Session. Please join us for the public session "
             "tomorrow!";
    case ServerClosed:
      return "Server is not open yet.\r\nPlease try again later.";
    case Maintenance:
      return "Server is under maintenance.\r\nPlease try again later.";
    default:
      return nullptr;
  }
}

Observable<LoginAnswer> StartPlatformLogin(Packet::SocialType type, bool silently, const std::string& guestId) {
  switch (type) {
    case Packet::SocialType::Apple:
      Engine::Log::Info("Apple login Start");
      return AppleLoginManager::Instance().LogIn(silently);
    case Packet::SocialType::Google:
      return GoogleLogin::SignIn(silently);
    case Packet::SocialType::Guest:
      // A guest needs no platform, so the answer is there at once.
      return Observable<LoginAnswer>::Return(Tavi::PluginCommandLoginGuestDummy(guestId).Response);
    default:
      throw std::invalid_argument("there is no such way to sign in");
  }
}

}  // namespace

// ---------- what the device remembers ----------

void AccountManager::Init() {
  // Doesn't wait for the player's answer. Loading goes on while the question is open.
  AppTrackingTransparencyHandler::ShowPopup();
  Tavi::WebCacheManager::Instance().Init();
  Load();
}

void AccountManager::Load() {
  SaveDataAccount::LoadIfNot();
  auto& saved = *SaveDataAccount::Content();
  LoginType = saved.LoginType;
  GuestId = saved.GetGuestId();
  isTermsRead = saved.IsTermsRead;
  marketingInfo = saved.MarketingInfo;
  nightPush = saved.NightPush;
}

// Writes all five values, so Load has to come first. Otherwise the defaults, such as an empty
// guest id, would replace what is stored.
void AccountManager::Save() {
  SaveDataAccount::LoadIfNot();
  auto& saved = *SaveDataAccount::Content();
  saved.LoginType = LoginType;
  saved.SetGuestId(GuestId);
  saved.IsTermsRead = isTermsRead;
  saved.MarketingInfo = marketingInfo;
  saved.NightPush = nightPush;
  SaveDataAccount::SaveIfPossible();
}

// Keeps the guest id unless told otherwise, so that the same guest can come back. The terms and
// consents stay in both cases.
void AccountManager::Clear(bool deleteGuest) {
  LoginType = SocialType::None;
  if (deleteGuest) GuestId.clear();
  Save();
}

// ---------- the platform's sign-in ----------

Observable<bool> AccountManager::LoginOpenID(SocialType type, bool silently, bool delayedSave) {
  // Deferred, so GuestId is read when someone subscribes, not when the method is called.
  return Observable<LoginAnswer>::Defer([=, this] { return StartPlatformLogin(type, silently, GuestId); })
      .Map([=, this](const LoginAnswer& answer) { return OnPlatformAnswer(type, answer, delayedSave); })
      .TapError(Tavi::LogError);
}

bool AccountManager::OnPlatformAnswer(SocialType type, const LoginAnswer& answer, bool delayedSave) {
  // Cancelling and platform errors are ordinary outcomes and leave the members as they were. An
  // answer that is neither of these nor a success makes the stream fail.
  if (answer.IsCancel() || answer.IsError()) return false;
  if (!answer.IsSuccess()) throw std::runtime_error("LoginOpenID failed.");
  (delayedSave ? LoginTypeDelayed : LoginType) = type;
  (delayedSave ? AppleUserIdDelayed : AppleUserId) = answer.AppleUserId;
  // With delayedSave, the type and the Apple user id wait in the Delayed members and nothing is
  // stored. The token and the flag below are replaced either way.
  if (!delayedSave) Save();
  AccessToken = answer.AccessToken;
  Authorize = answer.Authorize;
  Debugger::Log(Tavi::LogCategory::Trace,
                std::string("Signed in to the platform, authorize ") + (Authorize ? "True" : "False"));
  return true;
}

Observable<Unit> AccountManager::Logout(bool guestDelete) {
  return Observable<Unit>::Defer([=, this] {
    // Must run before Clear, which sets LoginType to None. LogoutOpenID needs the type to choose
    // the platform.
    LogoutOpenID();
    try {
      Clear(guestDelete);
    } catch (const std::exception& error) {
      // A failed save is only logged, so the stream still emits. LoginType is already None in
      // memory by then.
      Debugger::LogException(error);
    }
    return Observable<Unit>::Return({});
  });
}

// Only logs the platform's errors, so that the player can always sign out.
void AccountManager::LogoutOpenID() try {
  BackendAccountManager::Logout();
  if (LoginType == SocialType::Apple) AppleLoginManager::Instance().SignOut();
  if (LoginType == SocialType::Google) GoogleLogin::Disconnect();
} catch (const std::exception& error) {
  Debugger::LogException(error);
}

// ---------- the game's sign-in ----------

Observable<bool> AccountManager::LoginServer() {
  // The request is filled in on subscription, so it takes the token and consents as they are then.
  return Observable<std::shared_ptr<Login>>::Defer([this] {
           auto login = std::make_shared<Login>();
           login->Request.social_type = int(LoginType);
           login->Request.access_token = AccessToken;
           login->Request.apple_login_authorize = Authorize;
           login->Request.marketing_info = marketingInfo;
           login->Request.night_push = nightPush;
           return Tavi::WebClient::RequestService(login, true, true).TapError([this](std::exception_ptr error) {
             Tavi::LogError(error);
             // A failed request also forgets the way of signing in, but not the guest id.
             LoginType = SocialType::None;
             Save();
           });
         })
      .Then([this](const std::shared_ptr<Login>& login) { return OnServerAnswer(*login); });
}

// With result 3, the type is forgotten and saved, the notice appears and the stream gives false.
// With 2, the type stays. With 9, it throws before anything is changed or saved.
Observable<bool> AccountManager::OnServerAnswer(const Login& login) {
  int result = login.Response.result;
  auto* refusal = RefusalText(result);
  if (result != Success && !refusal) throw std::runtime_error("Invalide LoginErrorCode " + std::to_string(result));
  if (result == Success) Accept(login);
  if (result == UserNotWhitelisted) LoginType = SocialType::None;
  // Has to follow Accept, because that is where a guest's new id arrives.
  Save();
  if (!refusal) return Observable<bool>::Return(true);
  return Tavi::UIManager::Instance().ShowPopupNotice("", refusal).MapTo(false);
}

void AccountManager::Accept(const Login& login) {
  auto& reply = login.Response;
  UserIdx = reply.user_index;
  // Sets NextServerType to WorldServer, so it has to come before the branches below, which may
  // replace that.
  SetNextConnectionInfo(reply.connect_info.ip, reply.connect_info.port, reply.connect_info.account_token);
  Tavi::RuntimeSetting::Instance().ImageUrl = reply.image_url;
  // Drops a match left from an earlier sign-in, since only one branch below sets it again.
  LastMatchingType.reset();
  // A new account goes first: even if server_type says ContentsServer, the player creates a
  // character and LastMatchingType stays empty.
  if (reply.new_account) {
    NextServerType = ServerTypeEnum::CharCreateScene;
  } else if (ServerTypeEnum(reply.server_type) == ServerTypeEnum::ContentsServer) {
    NextServerType = ServerTypeEnum::ContentsServer;
    LastMatchingType = TypeDesign::GetMatchingType(Packet::ContentsType(reply.contents_type));
  }
  LoginBackend(login);
  AnalyticsHelper::LogEvent("login", "method", Packet::EnumNameSocialType(LoginType));
}

// The backend gets the platform's tokens, never those of the game's own servers.
void AccountManager::LoginBackend(const Login& login) {
  if (LoginType == SocialType::Apple) {
    auto& apple = AppleLoginManager::Instance();
    // An empty token means that the server has sent no new one, so the stored one stays.
    if (!login.Response.apple_refresh_token.empty()) apple.SetRefreshToken(login.Response.apple_refresh_token);
    // The backend gets the raw nonce, while Apple was given its hash.
    BackendAccountManager::LoginWithAppleSignIn(apple.IdentityToken(), apple.RawNonce());
  } else if (LoginType == SocialType::Google) {
    BackendAccountManager::LoginWithGoogle(AccessToken);
  } else {
    // An empty id leaves the guest with the one they have.
    if (!login.Response.guest_id.empty()) GuestId = login.Response.guest_id;
    BackendAccountManager::LoginWithAnonymous();
  }
}

void AccountManager::SetNextConnectionInfo(const std::string& ip, int port, const std::string& accountToken) {
  NextServerType = ServerTypeEnum::WorldServer;
  NextConnectionInfo.emplace(ip, port, accountToken);
}

Observable<Unit> AccountManager::ShowTerms() {
  // Whoever has agreed before gets the signal at once, without a screen.
  if (isTermsRead) return Observable<Unit>::Return({});
  return Observable<Unit>::Defer([this] {
    auto& screen = Tavi::UIManager::Instance().Push(Tavi::UIUserType::PopupTerms);
    return screen.Get<UIPopupTerms>()->ObserveButtonOK().Tap([this] {
      // Set and stored before the click reaches the subscriber, so a later call won't ask again.
      isTermsRead = true;
      Save();
    });
  });
}

}  // namespace Game
