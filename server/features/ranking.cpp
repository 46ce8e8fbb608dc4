// Who plays best. Nobody has played yet.
#include "net/schema/social.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

void AddRanking(LocalServer& server) {
  server.World().On<Packet::RankingPreviewClient>([](Session& session, auto& request) {
    session.Send(
        [&](Tavi::PacketBuilder& builder) { return Packet::CreateRankingPreviewServer(builder, request.Key()); });
  });
}

}  // namespace Server
