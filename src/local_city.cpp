/*
 * Finds or starts the one server that all windows of a checkout share, and gives each window
 * folders of its own. Two file locks settle who does what: one marks a profile as used, the other
 * makes its holder the host. A shared city derives its port from the checkout's path, so windows
 * find each other without exchanging anything. `KeepOpen` later repeats the attempt to become the
 * host.
 */
#include "local_city.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <asio/ip/tcp.hpp>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <system_error>
#include <thread>

#include "engine/clock.h"
#include "engine/sha256.h"
#include "server/accounts.h"
#include "server/local_server.h"

namespace fs = std::filesystem;

FolderLock::~FolderLock() {
  if (file >= 0) ::close(file);
}

bool FolderLock::Take(const fs::path& folder) {
  fs::create_directories(folder);
  // With `O_CLOEXEC`, programs started from here don't inherit the descriptor, which would hold
  // the lock beyond this process's end.
  int opened = ::open((folder / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
  if (opened < 0) throw std::system_error(errno, std::generic_category(), folder.string());
  bool isMine = ::flock(opened, LOCK_EX | LOCK_NB) == 0;
  if (!isMine)
    ::close(opened);
  else
    file = opened;
  return isMine;
}

// The folder in which programs keep their files for this user, such as ~/.local/share.
static fs::path UserFolder(const char* variable, const char* usual) {
  auto* chosen = std::getenv(variable);
  if (chosen && *chosen) return chosen;
  auto* home = std::getenv("HOME");
  return home ? fs::path(home) / usual : fs::temp_directory_path();
}

LocalCity::LocalCity(const fs::path& checkout, bool isPrivate)
    : isPrivate(isPrivate), assets(checkout / "content/remote") {
  // The canonical path gives the same key however the checkout is reached, for example through a
  // symbolic link.
  auto key = Engine::Sha256(fs::canonical(checkout).string());
  auto name = "vornel-" + key.substr(0, 8);
  if (isPrivate) {
    auto folder = fs::temp_directory_path() / (name + "-" + std::to_string(::getpid()));
    dataFolder = folder / "data";
    cacheFolder = folder / "cache";
    return;
  }
  ChooseFolders(name);
  kept = UserFolder("XDG_DATA_HOME", ".local/share") / name / "server";
  // A port below those that the system assigns by itself.
  port = std::uint16_t(10000 + std::stoul(key.substr(0, 7), nullptr, 16) % 20000);
  // The port lies between 10000 and 29999: a key that starts with 0004e21, which is 20001, gives
  // 10001.
  url = "http://127.0.0.1:" + std::to_string(port);
}

// Takes the first of "name", "name-2", "name-3" … that no other window uses.
void LocalCity::ChooseFolders(const std::string& name) {
  for (int number = 1;; ++number) {
    auto own = number == 1 ? name : name + "-" + std::to_string(number);
    dataFolder = UserFolder("XDG_DATA_HOME", ".local/share") / own;
    cacheFolder = UserFolder("XDG_CACHE_HOME", ".cache") / own;
    if (profileLock.Take(dataFolder)) return;
  }
}

static bool SomebodyAnswers(std::uint16_t port) {
  asio::ip::tcp::iostream line;
  line.expires_after(std::chrono::milliseconds(500));
  line.connect("127.0.0.1", std::to_string(port));
  line << "GET / HTTP/1.1\r\n\r\n" << std::flush;
  std::string answer;
  return bool(std::getline(line, answer));
}

void LocalCity::Open(bool asks) {
  asksForCharacter = asks;
  for (int tries = 0; tries < 50; ++tries) {
    KeepOpen();
    // Without a server of its own, the window is content if the host's answers. Otherwise the host
    // may just be starting or ending, so this goes on for at least 5 seconds: 50 pauses of 100 ms.
    if (server || SomebodyAnswers(port)) return;
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  throw std::runtime_error("The city can't open: another program uses its port, " + std::to_string(port) + ".");
}

bool LocalCity::KeepOpen() {
  // `IsMine` comes first because a second `Take` would fail on this process's own lock. After a
  // failed `Start`, the lock stays, and the next call goes straight to `Start`.
  if (server || (!isPrivate && !cityLock.IsMine() && !cityLock.Take(kept))) return false;
  Start();
  return IsHost();
}

// The port may still be taken by a game that has just ended. Then `KeepOpen` tries again later.
void LocalCity::Start() try {
  server = std::make_unique<Server::LocalServer>(assets, port, kept);
  if (!isPrivate) server->FollowRealTime();
  server->Populate();
  server->Do([&] { server->service.asksForCharacter = asksForCharacter; });
  url = server->Url();
} catch (const std::system_error&) {
}

void LocalCity::PassFrame() {
  // Needs a successful `Open`, which gives a private city its server.
  if (isPrivate) server->Pass(Engine::Clock::Current().UnscaledDeltaTime());
}

bool LocalCity::CanSave() const {
  bool isUnsaved = false;
  if (server) server->Do([&] { isUnsaved = server->Users().IsUnsaved(); });
  return !isUnsaved;
}

LocalCity::~LocalCity() {
  std::error_code ignored;
  if (isPrivate) fs::remove_all(dataFolder.parent_path(), ignored);
}
