#include "server/local_server.h"

#include "rules/design/tables.h"
#include "engine/log.h"
#include "server/accounts.h"
#include "server/asset_store.h"
#include "server/features/features.h"
#include "server/http_server.h"
#include "server/io_thread.h"
#include "server/room.h"

namespace Server {

// The assets are served whatever is wrong with them: the players read about it.
static void ReadTables(const std::filesystem::path& assets) try {
  Game::DesignManager::ReadTables(assets);
} catch (const std::exception& error) {
  Engine::Log::Error(error.what());
}

LocalServer::LocalServer(const std::filesystem::path& assets, std::uint16_t port)
    : io(std::make_unique<IoThread>()),
      accounts(std::make_unique<Accounts>()),
      http(std::make_unique<HttpServer>(*io, port)),
      world(std::make_unique<Room>(*io, 0, *accounts)),
      chat(std::make_unique<Room>(*io, 0, *accounts)) {
  AddAssetStore(*http, assets);
  io->Do([&] {
    Engine::Slots::own = &slots;
    ReadTables(assets);
    AddFeatures(*this);
  });
}

// Nothing runs any more when the rooms go.
LocalServer::~LocalServer() { io->Stop(); }

std::string LocalServer::Url() const { return http->Url(); }
void LocalServer::Do(const std::function<void()>& action) { io->Do(action); }
void LocalServer::Settle() { io->Settle(); }

}  // namespace Server
