#pragma once
#include "engine/observable.h"
#include "net/connection_info.h"
#include "net/schema/types.h"

namespace Game::PacketHandlerWorld {

// The address of the match, once the server has found enough players.
Engine::Observable<Tavi::ConnectionInfo> MatchingRequestClient(Packet::MatchingContentsType type, int contentsPosition,
                                                               int mode);
// True if the server has ended the search. The player then stays in the current world.
Engine::Observable<bool> MatchingWaitingCancelClient();

}  // namespace Game::PacketHandlerWorld
