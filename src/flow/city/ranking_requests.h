#pragma once
#include "engine/observable.h"
#include "net/schema/types.h"

namespace Game::PacketHandlerWorld {
// The few names on the city's board.
Engine::Observable<Engine::Unit> RankingPreviewClient(Packet::RankingContentsType type);
}  // namespace Game::PacketHandlerWorld
