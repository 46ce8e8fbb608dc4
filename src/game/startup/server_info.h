#pragma once
#include <functional>
#include <string>

#include "engine/observable.h"

namespace Game {

enum class ServerInfoResult { Success, Maintain, LowAppVersion, Redirection };

struct ServerInfoResponse {
  ServerInfoResult result;
  std::string redirectURL;
};

// Asks the service how it stands. With its answer the catalog knows where the assets are.
Engine::Observable<ServerInfoResponse> RequestServerInfo(int osType);

// One value once all assets are up to date. The player is asked first; who says no leaves the game.
Engine::Observable<Engine::Unit> DownloadAsset(std::function<void(float)> progress, std::function<void()> onBegin);

}  // namespace Game
