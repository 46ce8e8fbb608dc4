#pragma once
#include "core/scene_startup.h"
#include "game/startup/server_info.h"

namespace Game {

struct LoginChoice;

// Leads from the title screen to the first world, step by step: asks the service, downloads assets, and signs the
// player in. Leaving the scene cancels the current step.
class SceneStartupLauncher : public Tavi::SceneStartup {
 public:
  FIELDS(SceneStartup)

  // Goes on with the sign-in, once the player has pressed start and agreed to the terms.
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

  // The current step. Starting the next one ends it.
  Engine::SerialSubscription step;
};

}  // namespace Game
