#pragma once
#include <filesystem>
#include <string>

namespace Server {

class HttpServer;

// Serves the assets in a folder as "/assets/{version}/{path}", for any version. "catalog.json" lists their sizes and
// hashes, by `keyRoot` and path.
void AddAssetStore(HttpServer& http, const std::filesystem::path& folder, const std::string& keyRoot = "Assets/Remote");

}  // namespace Server
