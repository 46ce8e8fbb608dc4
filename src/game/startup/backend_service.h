// The hosted backend, with accounts of its own, analytics and crash reports. The game never waits for it, and also
// works without it.
#pragma once
#include <memory>
#include <string>

#include "core/crash_reports.h"
#include "engine/observable.h"

namespace Game {

class IBackendService {
 public:
  struct User {
    std::string displayName, id;
  };

  virtual ~IBackendService() = default;
  // Emits "available", or what is wrong. All streams of this class may emit on any thread.
  virtual Engine::Observable<std::string> CheckDependencies() = 0;
  virtual Engine::Observable<User> SignInAnonymously() = 0;
  virtual Engine::Observable<User> SignInWithGoogle(const std::string& idToken) = 0;
  virtual Engine::Observable<User> SignInWithApple(const std::string& idToken, const std::string& rawNonce) = 0;
  virtual void SignOut() = 0;
  virtual void LogEvent(const std::string& name, const std::string& parameter, const std::string& value) = 0;
  virtual std::shared_ptr<Tavi::Analysis::ICrashReports> CrashReports() = 0;
};

class BackendServiceManager {
 public:
  static void SetService(std::shared_ptr<IBackendService> service);
  static void Initialize();
  static void UnInitialze();
  static bool IsInit();
};

class BackendAccountManager {
 public:
  static void LoginWithAnonymous();
  static void LoginWithGoogle(const std::string& googleIdToken);
  static void LoginWithAppleSignIn(const std::string& appleIdToken, const std::string& rawNonce);
  static void Logout();
};

class AnalyticsHelper {
 public:
  static void LogEvent(const std::string& name, const std::string& parameterName = "",
                       const std::string& parameterValue = "");
};

}  // namespace Game
