/*
 * Asks the server for a match and for an end to the search. The first reply becomes the
 * ConnectionInfo that the caller needs to enter, the second a bool, and errors from both are
 * logged.
 */
#include "game/lobby/matching_requests.h"

#include <stdexcept>

#include "core/debugger.h"
#include "game/world/world_manager.h"
#include "net/packet_handler.h"
#include "net/schema/connection.h"

namespace Game {

using Engine::Observable;
using Tavi::ConnectionInfo;
using Tavi::PacketHandler;

static constexpr auto World = Tavi::ConnectionType::World;

Observable<ConnectionInfo> PacketHandlerWorld::MatchingRequestClient(Packet::MatchingContentsType type,
                                                                     int contentsPosition, int mode) {
  auto build = [=](Tavi::PacketBuilder& builder) {
    return Packet::CreateMatchingRequestClient(builder, type, mode, contentsPosition);
  };
  return PacketHandler::SendNoBlocking<Packet::MatchingRequestServer>(World, build)
      .Map([](const auto& reply) {
        // ConnectInfo may be null, and there is then nothing to build a ConnectionInfo from, so
        // the reply becomes an error.
        if (!reply->ConnectInfo()) throw std::runtime_error("the match has no place");
        return ConnectionInfo(*reply->ConnectInfo());
      })
      .TapError(Tavi::LogError);
}

Observable<bool> PacketHandlerWorld::MatchingWaitingCancelClient() {
  return PacketHandler::Send<Packet::MatchingWaitingCancelServer>(World, Packet::CreateMatchingWaitingCancelClient)
      .Map([](const auto& reply) {
        // A refused cancel leaves the pending world change alone.
        if (reply->Result()) WorldManager::Instance().CancelChangeWorld();
        return reply->Result();
      })
      .TapError(Tavi::LogError);
}

}  // namespace Game
