#pragma once
#include <filesystem>
#include <string>

namespace Server {

class HttpServer;

// Serves a folder of assets below "/assets/{version}/", whatever the version, with the list that tells their sizes and
// hashes. Keys are the files' paths after `keyRoot`.
void AddAssetStore(HttpServer& http, const std::filesystem::path& folder, const std::string& keyRoot = "Assets/Remote");

}  // namespace Server
