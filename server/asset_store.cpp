#include "server/asset_store.h"

#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/files.h"
#include "engine/sha256.h"
#include "net/url_text.h"
#include "server/http_server.h"

namespace Server {

namespace fs = std::filesystem;

namespace {

// Slashes stay, since the URL has the same folders.
std::string EscapePath(std::string_view path) {
  std::string result;
  for (char c : path) result += c == '/' ? "/" : c == ' ' ? "%20" : Tavi::EscapeUrl({&c, 1});
  return result;
}

// Makes the list of all assets with their sizes and hashes. It only reads files that have changed since the last time.
class AssetList {
 public:
  AssetList(fs::path folder, std::string keyRoot) : folder(std::move(folder)), keyRoot(std::move(keyRoot)) {}

  std::string Make() {
    auto assets = nlohmann::json::object();
    for (auto& file : fs::recursive_directory_iterator(folder)) {
      if (!file.is_regular_file()) continue;
      auto name = file.path().lexically_relative(folder).generic_string();
      assets[keyRoot + "/" + name] = {
          {"location", "DownloadUrlPlaceholder/VersoinRuntimePlaceholder/" + EscapePath(name)},
          {"size", file.file_size()},
          {"sha256", HashOf(file)},
          {"labels", {"all"}}};
    }
    // A name that isn't UTF-8 must not cost the players all the other assets.
    return nlohmann::json{{"assets", assets}}.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
  }

 private:
  const std::string& HashOf(const fs::directory_entry& file) {
    std::pair state(file.last_write_time(), file.file_size());
    auto& hashed = known[file.path()];
    if (hashed.hash.empty() || hashed.state != state)
      hashed = {state, Engine::Sha256(Engine::ReadFile(file.path()).value_or(""))};
    return hashed.hash;
  }

  struct Hashed {
    std::pair<fs::file_time_type, std::uintmax_t> state;
    std::string hash;
  };
  fs::path folder;
  std::string keyRoot;
  std::map<fs::path, Hashed> known;
};

}  // namespace

void AddAssetStore(HttpServer& http, const std::filesystem::path& folder, const std::string& keyRoot) {
  static constexpr std::string_view start = "/assets/";
  auto list = std::make_shared<AssetList>(folder, keyRoot);
  http.Handle(std::string(start), [folder, list](const HttpMessage& message) -> HttpAnswer {
    auto afterVersion = message.path.find('/', start.size());
    if (afterVersion == message.path.npos) return {404, ""};
    auto name = Tavi::UnescapeUrl(message.path.substr(afterVersion + 1));
    if (name == "catalog.json") return {200, list->Make()};
    return HttpServer::AnswerFile(message, folder, name);
  });
}

}  // namespace Server
