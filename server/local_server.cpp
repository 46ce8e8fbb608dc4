/*
 * Joins the web service, the world, the chat and the accounts into one server on a single thread.
 * The constructor sets everything up there before it returns, and later calls such as Pass and
 * Populate reach the same thread through `Do`. Time moves only in Advance, which runs the clock
 * first and then saves the accounts; Pass calls it once, and RealTime calls it again and again
 * from a timer.
 */
#include "server/local_server.h"

#include <unistd.h>

#include <asio/io_context.hpp>
#include <asio/steady_timer.hpp>
#include <atomic>
#include <chrono>

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/design/tables.h"
#include "server/accounts.h"
#include "server/asset_store.h"
#include "server/clock.h"
#include "server/features/features.h"
#include "server/http_server.h"
#include "server/io_thread.h"
#include "server/room.h"

namespace Server {

// Moves the server's time on with the machine's clock.
struct LocalServer::RealTime {
  RealTime(asio::io_context& io, LocalServer& server) : timer(io), server(server) { Wait(); }
  void Wait() {
    timer.expires_after(std::chrono::milliseconds(10));
    timer.async_wait([this](asio::error_code error) {
      if (error) return;
      double now = machine.RealTime();
      // Passes on the time that has really gone by, so a late timer loses nothing: from 2.000 to
      // 2.013 the server advances by 0.013 seconds, not by the 0.010 waited for.
      server.Advance(now - std::exchange(last, now));
      Wait();
    });
  }
  asio::steady_timer timer;
  LocalServer& server;
  Engine::Clock machine;
  double last = 0;
};

static std::filesystem::path NewFolder() {
  // The process id separates processes, and the counter separates servers within one. It is atomic
  // because servers may be created on several threads.
  static std::atomic<int> count = 0;
  return std::filesystem::temp_directory_path() /
         ("tavi-server-" + std::to_string(::getpid()) + "-" + std::to_string(++count));
}

// Errors in the tables are only logged here. The assets are served all the same, so that players read what is wrong.
static void ReadTables(const std::filesystem::path& assets) try {
  Game::DesignManager::ReadTables(assets);
} catch (const std::exception& error) {
  Engine::Log::Error(error.what());
}

// Members are initialized in the order of their declaration. So `isFolderKept` looks at `wanted`
// before it is moved from, and the thread exists before the web service and the rooms that need
// it.
LocalServer::LocalServer(const std::filesystem::path& assets, std::uint16_t port, std::filesystem::path wanted)
    : isFolderKept(!wanted.empty()),
      folder(isFolderKept ? std::move(wanted) : NewFolder()),
      assets(assets),
      io(std::make_unique<IoThread>()),
      clock(std::make_unique<Clock>()),
      accounts(std::make_unique<Accounts>(folder / "accounts.json")),
      http(std::make_unique<HttpServer>(*io, port)),
      world(std::make_unique<Room>(*io, 0, *accounts, *clock)),
      chat(std::make_unique<Room>(*io, 0, *accounts, *clock)) {
  std::filesystem::create_directories(folder);
  AddAssetStore(*http, assets);
  io->Do([&] {
    // Has to come first on this thread, so that the tables and whatever the features set up land
    // in this server's own slots.
    Engine::Slots::own = &slots;
    ReadTables(assets);
    AddFeatures(*this);
    clock->Every(1, [this] { accounts->RetrySave(); });
  });
}

// Stops the thread before the rooms, which it uses, are destroyed.
LocalServer::~LocalServer() {
  io->Stop();
  accounts->RetrySave();
  // Only a folder that the caller named outlives the server.
  isFolderKept ? accounts->Save() : void(std::filesystem::remove_all(folder));
}

std::string LocalServer::Url() const { return http->Url(); }

void LocalServer::FollowRealTime() {
  // Runs on the server's thread because `Current` is the server's own generator only there, and
  // because RealTime starts its timer at once.
  io->Do([this] {
    Engine::Random::Current().SetSeed(std::uint64_t(clock->Milliseconds()));
    realTime = std::make_unique<RealTime>(io->Context(), *this);
  });
}

void LocalServer::Pass(double seconds) {
  io->Do([=, this] { Advance(seconds); });
}

// Packets that timers send only leave after this function, so the accounts are saved by then.
void LocalServer::Advance(double seconds) {
  clock->Advance(seconds);
  accounts->Save();
}

void LocalServer::Populate() {
  io->Do([this] {
    // The `try` is inside the loop, so an action that fails is logged and the others still run.
    for (auto& action : populateActions) try {
        action();
      } catch (const std::exception& error) {
        Engine::Log::Exception(error);
      }
  });
}

void LocalServer::Do(const std::function<void()>& action) { io->Do(action); }
void LocalServer::Settle() { io->Settle(); }

}  // namespace Server
