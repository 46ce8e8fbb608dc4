#include "local_city.h"

#include <unistd.h>

#include <asio/ip/tcp.hpp>
#include <chrono>
#include <cstdlib>
#include <system_error>
#include <thread>

#include "engine/clock.h"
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

LocalCity::LocalCity(const fs::path& checkout, bool isPrivate, bool asksForCharacter) : isPrivate(isPrivate) {
  auto key = Engine::Sha256(fs::canonical(checkout).string());
  name = "vornel-" + key.substr(0, 8);
  // Below the ports that the system gives away by itself.
  auto port = std::uint16_t(isPrivate ? 0 : 10000 + std::stoul(key.substr(0, 7), nullptr, 16) % 20000);
  Open(checkout / "content/remote", port, isPrivate ? fs::path() : DataFolder() / "server");
  if (server) server->Do([&] { server->service.asksForCharacter = asksForCharacter; });
  if (isPrivate || !server) guestFolder = fs::temp_directory_path() / (name + "-" + std::to_string(::getpid()));
}

static bool SomebodyAnswers(std::uint16_t port) {
  asio::ip::tcp::iostream line;
  line.expires_after(std::chrono::milliseconds(500));
  line.connect("127.0.0.1", std::to_string(port));
  line << "GET / HTTP/1.1\r\n\r\n" << std::flush;
  std::string answer;
  return bool(std::getline(line, answer));
}

// A game that has just ended may still hold the port, but nobody can join it.
void LocalCity::Open(const fs::path& assets, std::uint16_t port, const fs::path& kept) {
  url = "http://127.0.0.1:" + std::to_string(port);
  for (int tries = 0; tries < 50 && !server; ++tries) try {
      server = std::make_unique<Server::LocalServer>(assets, port, kept);
      if (!isPrivate) server->FollowRealTime();
      server->Populate();
      url = server->Url();
    } catch (const std::system_error&) {
      if (SomebodyAnswers(port)) return;
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

void LocalCity::PassFrame() {
  if (isPrivate) server->Pass(Engine::Clock::Current().UnscaledDeltaTime());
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
