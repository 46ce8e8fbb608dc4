#pragma once
#include <optional>
#include <string>

#include "core/singletons.h"
#include "game/startup/google_login.h"
#include "net/connection_info.h"
#include "net/schema/types.h"

namespace Game {

class Login;

// Signs the player in, and remembers who they are and which server has their first world.
class AccountManager : public Tavi::PersistentSingleton<AccountManager> {
 public:
  using SocialType = Packet::SocialType;
  using ServerTypeEnum = Packet::ServerTypeEnum;

  void Init();
  void Load();
  void Save();
  void Clear(bool deleteGuest);

  // Signs in to the platform. False if the player cancelled it, or if the platform reported an error.
  Engine::Observable<bool> LoginOpenID(SocialType type, bool silently, bool delayedSave);
  // Signs in to the game itself. False if the server refused, and the player has read why.
  Engine::Observable<bool> LoginServer();
  Engine::Observable<Engine::Unit> Logout(bool guestDelete);
  // Asks the player to agree to the terms, once for each installation.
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
