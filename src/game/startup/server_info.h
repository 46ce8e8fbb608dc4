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

// Asks whether the service is running and accepts this version of the app. If so, the asset catalog also learns where
// to download from.
Engine::Observable<ServerInfoResponse> RequestServerInfo(int osType);

// Emits once all assets are up to date. Asks the player before a download, and ends the game if they refuse.
Engine::Observable<Engine::Unit> DownloadAsset(std::function<void(float)> progress, std::function<void()> onBegin);

}  // namespace Game
