#include "server/local_server.h"

#include "server/accounts.h"
#include "server/asset_store.h"
#include "server/features/features.h"
#include "server/http_server.h"
#include "server/io_thread.h"
#include "server/room.h"

namespace Server {

LocalServer::LocalServer(const std::filesystem::path& assets, std::uint16_t port)
    : io(std::make_unique<IoThread>()),
      accounts(std::make_unique<Accounts>()),
      http(std::make_unique<HttpServer>(*io, port)),
      world(std::make_unique<Room>(*io, 0, *accounts)),
      chat(std::make_unique<Room>(*io, 0, *accounts)) {
  AddAssetStore(*http, assets);
  io->Do([this] { AddFeatures(*this); });
}

// Nothing runs any more when the rooms go.
LocalServer::~LocalServer() { io->Stop(); }

std::string LocalServer::Url() const { return http->Url(); }
void LocalServer::Do(const std::function<void()>& action) { io->Do(action); }
void LocalServer::Settle() { io->Settle(); }

}  // namespace Server
