#pragma once
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "core/singletons.h"
#include "game/startup/google_login.h"

namespace Game {

// The platform's Sign in with Apple. Its streams deliver on the main thread and fail with an AppleError.
class IAppleSignIn {
 public:
  enum class CredentialState { Revoked, Authorized, NotFound, Transferred };
  struct Credential {
    std::string user, identityToken, authorizationCode;
    bool isAppleId = true;
  };
  struct AppleError : std::runtime_error {
    AppleError(std::string code, const std::string& text) : std::runtime_error(text), code(std::move(code)) {}
    std::string code;
  };

  virtual ~IAppleSignIn() = default;
  virtual Engine::Observable<CredentialState> GetCredentialState(const std::string& user) = 0;
  virtual Engine::Observable<Credential> QuickLogin(const std::string& nonce) = 0;
  // Asks for the full name and the mail address too.
  virtual Engine::Observable<Credential> LoginWithAppleId(const std::string& nonce) = 0;
  virtual Engine::Observable<std::string> CredentialsRevoked() = 0;
};

// Signs in with Apple, and remembers the credential for the next start.
class AppleLoginManager : public Tavi::PersistentSingleton<AppleLoginManager> {
 public:
  static void SetPlugin(std::shared_ptr<IAppleSignIn> plugin);
  static bool IsAvailable();

  // Emits one answer, also when the sign-in has failed.
  Engine::Observable<LoginAnswer> LogIn(bool silently);
  // Stores the token for the next silent sign-in, encrypted.
  void SetRefreshToken(const std::string& token);
  void SignOut();

  const std::string& IdentityToken() const { return identityToken; }
  const std::string& RawNonce() const { return rawNonce; }

 private:
  void MakeNonce();
  bool LoadStoredCredentialUser();
  Engine::Observable<LoginAnswer> CheckCredential(bool silently);
  Engine::Observable<LoginAnswer> QuickLogin();
  Engine::Observable<LoginAnswer> Interactive();
  LoginAnswer Finish(const IAppleSignIn::Credential& credential);

  std::string credentialUser, refreshToken, identityToken, rawNonce, nonce;
  Engine::SerialSubscription revoked;
};

}  // namespace Game
