/*
 * Signs in with as few questions as it can. With a stored user, LogIn checks the credential's
 * state and may answer from the stored token alone. Without one, it tries the quick login and
 * falls back to the interactive one. New credentials go through Finish, which keeps them in
 * memory. Only SetRefreshToken writes to the device, and it pairs the token with the current user,
 * so it has to come after a sign-in.
 */
#include "game/startup/apple_login_manager.h"

#include <cstdio>
#include <random>

#include "core/cryptography.h"
#include "engine/class_wide.h"
#include "engine/log.h"
#include "engine/preferences.h"
#include "engine/sha256.h"

namespace Game {

using Engine::Log;
using Engine::Observable;
using Tavi::Cryptography;
using Credential = IAppleSignIn::Credential;
using CredentialState = IAppleSignIn::CredentialState;

namespace {

struct Held {
  std::shared_ptr<IAppleSignIn> plugin;
};
std::shared_ptr<IAppleSignIn>& Plugin() { return Engine::ClassWide<Held>().plugin; }

// The name is encrypted too. If the cipher or its key changes, the stored entry is no longer
// found.
std::string PreferenceKey() { return Cryptography::AESEncrypt128("AppleUserId"); }

// Turns the exception into an answer, so that the stream emits instead of failing. AppleError is
// caught first, because only it has a code.
LoginAnswer Failure(std::exception_ptr error) {
  try {
    std::rethrow_exception(error);
  } catch (const IAppleSignIn::AppleError& known) {
    Log::Warning("Sign in with Apple failed " + known.code + " " + known.what());
  } catch (const std::exception& other) {
    Log::Warning(std::string("Sign in with Apple failed ") + other.what());
  }
  LoginAnswer answer;
  answer.SetError();
  return answer;
}

// Takes random numbers from the system, since nobody may guess the result.
std::string NewGuid() {
  std::random_device source;
  char text[37];
  auto a = source(), b = source(), c = source(), d = source();
  // Makes 36 characters and the closing null in the layout of a version 4 UUID. The fourth group
  // has its top bits fixed: c = 0xFFFF1234 gives "bfff", and the last group then starts with
  // "1234".
  std::snprintf(text, sizeof text, "%08x-%04x-4%03x-%04x-%04x%08x", a, b >> 16, b & 0xFFF, (c >> 16 & 0x3FFF) | 0x8000,
                c & 0xFFFF, d);
  return text;
}

}  // namespace

void AppleLoginManager::SetPlugin(std::shared_ptr<IAppleSignIn> plugin) { Plugin() = std::move(plugin); }
bool AppleLoginManager::IsAvailable() { return Plugin() != nullptr; }

Observable<LoginAnswer> AppleLoginManager::LogIn(bool silently) {
  // Thrown at once and not through the stream. StartPlatformLogin therefore runs inside a Defer.
  if (!IsAvailable()) throw std::runtime_error("Sign in with Apple is not available on this platform");
  MakeNonce();
  // Kept in a member, so a credential that is revoked after the sign-in also loses its stored
  // entry.
  revoked = Plugin()->CredentialsRevoked().Subscribe([this](const std::string& text) {
    Log::Info("Received revoked callback " + text);
    SignOut();
  });
  return LoadStoredCredentialUser() ? CheckCredential(silently) : QuickLogin();
}

void AppleLoginManager::MakeNonce() {
  rawNonce = NewGuid();
  nonce = Engine::Sha256(rawNonce);
}

bool AppleLoginManager::LoadStoredCredentialUser() {
  auto stored = Engine::Preferences::Current().GetText(PreferenceKey());
  if (stored.empty()) return false;
  try {
    auto text = Cryptography::AESDecrypt128(stored);
    // The text is "user:token", cut at the first colon: "ab:xy:z" gives the user "ab" and the
    // token "xy:z". A token may hold colons, a user may not.
    auto colon = text.find(':');
    if (colon == text.npos) return false;
    credentialUser = text.substr(0, colon);
    refreshToken = text.substr(colon + 1);
    return true;
  } catch (const std::exception&) {
    // An entry that can't be decrypted is removed, so the next start doesn't trip over it again.
    SignOut();
    return false;
  }
}

Observable<LoginAnswer> AppleLoginManager::CheckCredential(bool silently) {
  // Empty if the state can't be found out.
  using Known = std::optional<CredentialState>;
  return Plugin()
      ->GetCredentialState(credentialUser)
      .Map([](CredentialState state) { return Known(state); })
      .Catch([](std::exception_ptr error) {
        try {
          std::rethrow_exception(error);
        } catch (const IAppleSignIn::AppleError& known) {
          Log::Warning("Error while trying to get credential state " + known.code + " " + known.what());
        } catch (const std::exception& other) {
          Log::Warning(std::string("Error while trying to get credential state ") + other.what());
        }
        return Observable<Known>::Return(std::nullopt);
      })
      .Then([this, silently](Known state) {
        // An unknown state equals none of these, so it ends in the interactive sign-in, as
        // Transferred does.
        if (state == CredentialState::Revoked || state == CredentialState::NotFound) {
          SignOut();
          return QuickLogin();
        }
        // The stored token is only for silent sign-ins. A player who has just chosen Apple signs in by hand.
        if (state != CredentialState::Authorized || !silently) return Interactive();
        LoginAnswer answer;
        answer.AppleUserId = credentialUser;
        // The refresh token takes the place of the access token. Authorize isn't set here, unlike
        // in Finish, and LoginServer passes that flag on.
        answer.AccessToken = refreshToken;
        answer.SetSuccess();
        return Observable<LoginAnswer>::Return(answer);
      });
}

Observable<LoginAnswer> AppleLoginManager::QuickLogin() {
  return Plugin()
      ->QuickLogin(nonce)
      .Map([this](const Credential& credential) { return Finish(credential); })
      .Catch([this](std::exception_ptr) { return Interactive(); });
}

Observable<LoginAnswer> AppleLoginManager::Interactive() {
  return Plugin()
      ->LoginWithAppleId(nonce)
      .Map([this](const Credential& credential) { return Finish(credential); })
      .Catch([](std::exception_ptr error) { return Observable<LoginAnswer>::Return(Failure(error)); });
}

LoginAnswer AppleLoginManager::Finish(const Credential& credential) {
  LoginAnswer answer;
  if (!credential.isAppleId) {
    Log::Warning("AppleID Credential cast falied!");
    answer.SetError();
    return answer;
  }
  credentialUser = answer.AppleUserId = credential.user;
  Log::Info("User : " + credentialUser);
  identityToken = credential.identityToken;
  // A new sign-in hands over the authorization code, and Authorize marks it as such.
  answer.AccessToken = credential.authorizationCode;
  answer.Authorize = true;
  answer.SetSuccess();
  return answer;
}

void AppleLoginManager::SetRefreshToken(const std::string& token) {
  refreshToken = token;
  Engine::Preferences::Current().SetText(PreferenceKey(), Cryptography::AESEncrypt128(credentialUser + ":" + token));
}

// Removes only the stored entry. The members keep their values.
void AppleLoginManager::SignOut() { Engine::Preferences::Current().Remove(PreferenceKey()); }

}  // namespace Game
