/*
 * Holds the optional service in class-wide state and turns it on once its dependency check reports
 * "available". Until then, the account and analytics calls return without doing anything, so
 * callers needn't check. SetService has to come before Initialize. Sign-ins report their outcome
 * only to the log.
 */
#include "game/startup/backend_service.h"

#include "core/debugger.h"
#include "engine/class_wide.h"

namespace Game {

using Tavi::Debugger;
using Tavi::LogCategory;
using Tavi::Analysis::CrashReportManager;

namespace {

struct Backend {
  std::shared_ptr<IBackendService> service;
  bool isInit = false;
  Engine::SubscriptionSet running;

  static Backend& Current() { return Engine::ClassWide<Backend>(); }
};

void Trace(const std::string& text) { Debugger::Log(LogCategory::Trace, text); }

// Logs all errors, also those that the service throws at once.
template <class F>
void SignIn(const char* name, bool failToAnonymous, F start) {
  auto onError = [=](std::exception_ptr error) {
    Debugger::Error(LogCategory::Default, std::string(name) + " failed");
    Debugger::LogException(error);
    // The anonymous sign-in passes false for this, or its own failure would start it again without
    // end.
    if (failToAnonymous) BackendAccountManager::LoginWithAnonymous();
  };
  // Defer calls `start` on subscription, so an exception thrown there also reaches onError.
  Backend::Current().running.Own(Engine::Observable<IBackendService::User>::Defer(start).OnMainThread().Subscribe(
      [=](const IBackendService::User& user) {
        Trace(std::string(name) + " signed in: " + user.displayName + " " + user.id);
      },
      onError));
}

void Start(const std::string& status) {
  auto& backend = Backend::Current();
  Trace("The backend's dependencies: " + status);
  if (status != "available") return Debugger::Error(LogCategory::Default, "The backend stays off: " + status);
  // Must be set before the event below, since LogEvent drops events while it is false.
  backend.isInit = true;
  Tavi::Analysis::SetCrashReports(backend.service->CrashReports());
  CrashReportManager::Initialize();
  AnalyticsHelper::LogEvent("app_open");
}

}  // namespace

void BackendServiceManager::SetService(std::shared_ptr<IBackendService> service) {
  Backend::Current().service = std::move(service);
}

void BackendServiceManager::Initialize() {
  auto& backend = Backend::Current();
  if (!backend.service) return Trace("There is no hosted backend on this platform");
  Trace("The hosted backend starts");
  backend.running.Own(backend.service->CheckDependencies().OnMainThread().Subscribe(Start, Tavi::LogError));
}

void BackendServiceManager::UnInitialze() {
  auto& backend = Backend::Current();
  // Comes first, so that a late answer to the dependency check can't turn the backend on again.
  backend.running.Clear();
  // Crash reports are stopped only if Start got far enough to begin them. A second call skips
  // this.
  if (std::exchange(backend.isInit, false)) CrashReportManager::UnInitialze();
  // Another Initialize needs a new SetService first.
  backend.service = nullptr;
}

bool BackendServiceManager::IsInit() { return Backend::Current().isInit; }

void BackendAccountManager::LoginWithAnonymous() {
  if (!BackendServiceManager::IsInit()) return;
  SignIn("LoginWithAnonymous", false, [] { return Backend::Current().service->SignInAnonymously(); });
}

void BackendAccountManager::LoginWithGoogle(const std::string& googleIdToken) {
  if (!BackendServiceManager::IsInit()) return;
  // The lambda owns a copy of the token, because the caller's string may be gone while the sign-in
  // runs.
  SignIn("LoginWithGoogle", true, [=] { return Backend::Current().service->SignInWithGoogle(googleIdToken); });
}

void BackendAccountManager::LoginWithAppleSignIn(const std::string& appleIdToken, const std::string& rawNonce) {
  if (!BackendServiceManager::IsInit()) return;
  SignIn("LoginWithAppleSignIn", true,
         [=] { return Backend::Current().service->SignInWithApple(appleIdToken, rawNonce); });
}

void BackendAccountManager::Logout() {
  if (!BackendServiceManager::IsInit()) return;
  Trace("The backend's account signs out");
  Backend::Current().service->SignOut();
}

void AnalyticsHelper::LogEvent(const std::string& name, const std::string& parameterName,
                               const std::string& parameterValue) {
  if (BackendServiceManager::IsInit()) Backend::Current().service->LogEvent(name, parameterName, parameterValue);
}

}  // namespace Game
