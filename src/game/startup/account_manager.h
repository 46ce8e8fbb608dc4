#pragma once
#include <optional>
#include <string>

#include "core/singletons.h"
#include "game/startup/google_login.h"
#include "net/connection_info.h"
#include "net/schema/types.h"

namespace Game {

class Login;

// Who plays, and where their first world is.
class AccountManager : public Tavi::PersistentSingleton<AccountManager> {
 public:
  using SocialType = Packet::SocialType;
  using ServerTypeEnum = Packet::ServerTypeEnum;

  void Init();
  void Load();
  void Save();
  void Clear(bool deleteGuest);

  // The platform's sign-in. False when the player cancelled it, or the platform reported an error.
  Engine::Observable<bool> LoginOpenID(SocialType type, bool silently, bool delayedSave);
  // The game's own. False when the server refused and the player has read why.
  Engine::Observable<bool> LoginServer();
  Engine::Observable<Engine::Unit> Logout(bool guestDelete);
  // Once for each installation.
  Engine::Observable<Engine::Unit> ShowTerms();
  void SetNextConnectionInfo(const std::string& ip, int port, const std::string& accountToken);

  SocialType LoginType = SocialType::None;
  std::string GuestId, AppleUserId, AccessToken;
  bool Authorize = false;
  int UserIdx = 0;
  ServerTypeEnum NextServerType = ServerTypeEnum::None;
  std::optional<Tavi::ConnectionInfo> NextConnectionInfo;
  // The match that the player is still in.
  std::optional<Packet::MatchingContentsType> LastMatchingType;
  SocialType LoginTypeDelayed = SocialType::None;
  std::string AppleUserIdDelayed;
  bool isTermsRead = false, marketingInfo = false, nightPush = false;

 private:
  bool OnPlatformAnswer(SocialType type, const LoginAnswer& answer, bool delayedSave);
  Engine::Observable<bool> OnServerAnswer(const Login& login);
  void Accept(const Login& login);
  void LoginBackend(const Login& login);
  void LogoutOpenID();
};

}  // namespace Game
