#pragma once
#include <memory>
#include <string>

#include "core/plugin_command.h"
#include "engine/observable.h"

namespace Game {

using LoginAnswer = Tavi::PluginCommandLoginOpenID::ResponseBody;

// The platform's own way to sign in with Google. Some platforms have none.
class IGoogleSignIn {
 public:
  enum class Outcome { SignedIn, Cancelled, Failed };
  struct Result {
    Outcome outcome = Outcome::Failed;
    std::string idToken;
  };
  struct Configuration {
    std::string webClientId;
    bool requestEmail = true, requestIdToken = true, useGameSignIn = false;
  };

  virtual ~IGoogleSignIn() = default;
  virtual void Configure(const Configuration& configuration) = 0;
  // Emits one result, on any thread.
  virtual Engine::Observable<Result> SignIn(bool silently) = 0;
  virtual void Disconnect() = 0;
};

class GoogleLogin {
 public:
  static void SetPlugin(std::shared_ptr<IGoogleSignIn> plugin);
  static bool IsAvailable();
  // Emits one answer on the main thread, also when the sign-in has failed.
  static Engine::Observable<LoginAnswer> SignIn(bool silently);
  static void Disconnect();
};

}  // namespace Game
