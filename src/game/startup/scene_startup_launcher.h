#pragma once
#include "core/scene_startup.h"
#include "game/startup/server_info.h"

namespace Game {

struct LoginChoice;

// The road from the title to the first world. Leaving the scene ends whatever step it stands at.
class SceneStartupLauncher : public Tavi::SceneStartup {
 public:
  FIELDS(SceneStartup)

  // Goes on once the player has pressed start and agreed to the terms.
  void LoginOpenID();

 protected:
  bool OnAfterAllStart(Engine::Scene& scene, Engine::LoadSceneMode mode) override;

 private:
  void AskServer();
  void OnResponseServerInfo(const ServerInfoResponse& response);
  void Redirect(const std::string& url);
  void DownloadAssets();
  void LoadData();
  void LoginPlatform(const LoginChoice& choice);
  void LoginServer();
  void MovetoWorld();

  // Each step takes the place of the one before.
  Engine::SerialSubscription step;
};

}  // namespace Game
