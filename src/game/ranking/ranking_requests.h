#pragma once
#include "engine/observable.h"
#include "net/schema/types.h"

namespace Game {

class ContentsRankingUserInfoStorageModel;

// Null outside the city.
ContentsRankingUserInfoStorageModel* RankingOf(Packet::RankingContentsType type);

namespace PacketHandlerWorld {
// Asks for the best players, for the boards in the city.
Engine::Observable<Engine::Unit> RankingPreviewClient(Packet::RankingContentsType type);
// These ask for the whole ranking, and for the player's own place in it.
Engine::Observable<Engine::Unit> RankingClient(Packet::RankingContentsType type);
Engine::Observable<Engine::Unit> MyRankingClient(Packet::RankingContentsType type);
}  // namespace PacketHandlerWorld

// Registers the handler for pushes. Called once, at the app's start.
void HandleRanking();

}  // namespace Game
