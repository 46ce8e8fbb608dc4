#pragma once
#include "engine/observable.h"
#include "net/connection_info.h"
#include "net/schema/types.h"

namespace Game::PacketHandlerWorld {

// Where the match will be, once the server has found enough players.
Engine::Observable<Tavi::ConnectionInfo> MatchingRequestClient(Packet::MatchingContentsType type, int contentsPosition,
                                                               int mode);
// True when the server let go: then the player stays in the world where they are.
Engine::Observable<bool> MatchingWaitingCancelClient();

}  // namespace Game::PacketHandlerWorld
