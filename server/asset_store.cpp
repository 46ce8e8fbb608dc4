#include "server/asset_store.h"

#include <nlohmann/json.hpp>

#include "engine/files.h"
#include "engine/sha256.h"
#include "server/http_server.h"

namespace Server {

static std::string MakeList(const std::filesystem::path& folder, const std::string& keyRoot) {
  auto assets = nlohmann::json::object();
  for (auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (!file.is_regular_file()) continue;
    auto name = file.path().lexically_relative(folder).generic_string();
    auto bytes = Engine::ReadFile(file.path()).value_or("");
    assets[keyRoot + "/" + name] = {{"location", "DownloadUrlPlaceholder/VersoinRuntimePlaceholder/" + name},
                                    {"size", bytes.size()},
                                    {"sha256", Engine::Sha256(bytes)},
                                    {"labels", {"all"}}};
  }
  return nlohmann::json{{"assets", assets}}.dump();
}

void AddAssetStore(HttpServer& http, const std::filesystem::path& folder, const std::string& keyRoot) {
  static constexpr std::string_view start = "/assets/";
  http.Handle(std::string(start), [folder, keyRoot](const HttpMessage& message) -> HttpAnswer {
    auto afterVersion = message.path.find('/', start.size());
    if (afterVersion == message.path.npos) return {404, ""};
    auto name = message.path.substr(afterVersion + 1);
    if (name == "catalog.json") return {200, MakeList(folder, keyRoot)};
    return HttpServer::AnswerFile(message, folder, name);
  });
}

}  // namespace Server
