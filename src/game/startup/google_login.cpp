/*
 * Keeps one Google sign-in plugin in a shared holder and turns its results into the login answers
 * that the game reads. SetPlugin has to run before SignIn, which throws while no plugin is held,
 * whereas Disconnect then does nothing. A result may arrive on any thread, so it is moved to the
 * main thread before it is mapped.
 */
#include "game/startup/google_login.h"

#include <stdexcept>

#include "core/debugger.h"
#include "core/settings.h"
#include "engine/class_wide.h"
#include "engine/log.h"

namespace Game {

using Tavi::Debugger;
using Tavi::LogCategory;

namespace {

struct Held {
  std::shared_ptr<IGoogleSignIn> plugin;
};
std::shared_ptr<IGoogleSignIn>& Plugin() { return Engine::ClassWide<Held>().plugin; }

struct GoogleSettings : Engine::Record {
  FIELDS(Engine::Record, webClientId)
  std::string webClientId;
};

LoginAnswer ToAnswer(const IGoogleSignIn::Result& result) {
  Engine::Log::Info("OnAuthenticationFinished");
  LoginAnswer answer;
  switch (result.outcome) {
    case IGoogleSignIn::Outcome::Failed:
      Debugger::Log(LogCategory::Trace, "OnAuthenticationFinished error");
      answer.SetError();
      break;
    case IGoogleSignIn::Outcome::Cancelled:
      Debugger::Log(LogCategory::Trace, "OnAuthenticationFinished cancel");
      answer.SetCancel();
      break;
    case IGoogleSignIn::Outcome::SignedIn:
      Debugger::Log(LogCategory::Trace, "OnAuthenticationFinished OK");
      // The ID token travels in the answer's AccessToken. The other two outcomes leave that field
      // untouched.
      answer.AccessToken = result.idToken;
      answer.SetSuccess();
  }
  return answer;
}

}  // namespace

void GoogleLogin::SetPlugin(std::shared_ptr<IGoogleSignIn> plugin) {
  Plugin() = std::move(plugin);
  // Null is accepted: it empties the holder, and IsAvailable is false from then on.
  if (!Plugin()) return;
  GoogleSettings settings;
  Tavi::Settings::Read("Google", Engine::FieldsOf(settings));
  Plugin()->Configure({settings.webClientId});
}

bool GoogleLogin::IsAvailable() { return Plugin() != nullptr; }

Engine::Observable<LoginAnswer> GoogleLogin::SignIn(bool silently) {
  if (!IsAvailable()) throw std::runtime_error("Google sign-in is not available on this platform");
  Engine::Log::Info(silently ? "Google Login : SignInSilently call" : "Google Login : SignIn call");
  return Plugin()->SignIn(silently).OnMainThread().Map(ToAnswer);
}

void GoogleLogin::Disconnect() {
  if (IsAvailable()) Plugin()->Disconnect();
}

}  // namespace Game
