#include "local_city.h"

#include <unistd.h>

#include <cstdlib>
#include <system_error>

#include "engine/sha256.h"
#include "server/local_server.h"

namespace fs = std::filesystem;

// The user's own folders, as other programs use them.
static fs::path UserFolder(const char* variable, const char* usual) {
  auto* chosen = std::getenv(variable);
  if (chosen && *chosen) return chosen;
  auto* home = std::getenv("HOME");
  return home ? fs::path(home) / usual : fs::temp_directory_path();
}

LocalCity::LocalCity(const fs::path& checkout, bool isPrivate) {
  auto key = Engine::Sha256(fs::canonical(checkout).string());
  name = "vornel-" + key.substr(0, 8);
  // Below the ports that the system gives away by itself.
  auto port = std::uint16_t(isPrivate ? 0 : 10000 + std::stoul(key.substr(0, 7), nullptr, 16) % 20000);
  try {
    auto kept = isPrivate ? fs::path() : DataFolder() / "server";
    server = std::make_unique<Server::LocalServer>(checkout / "content/remote", port, kept);
    server->FollowRealTime();
    server->Populate();
    url = server->Url();
  } catch (const std::system_error&) {
    url = "http://127.0.0.1:" + std::to_string(port);
  }
  if (isPrivate || !server) guestFolder = fs::temp_directory_path() / (name + "-" + std::to_string(::getpid()));
}

LocalCity::~LocalCity() {
  std::error_code ignored;
  if (IsGuest()) fs::remove_all(guestFolder, ignored);
}

fs::path LocalCity::DataFolder() const {
  return IsGuest() ? guestFolder / "data" : UserFolder("XDG_DATA_HOME", ".local/share") / name;
}
fs::path LocalCity::CacheFolder() const {
  return IsGuest() ? guestFolder / "cache" : UserFolder("XDG_CACHE_HOME", ".cache") / name;
}
