#pragma once
#include "engine/observable.h"
#include "net/schema/types.h"

namespace Game {

class ContentsRankingUserInfoStorageModel;

// The present city's; none outside it.
ContentsRankingUserInfoStorageModel* RankingOf(Packet::RankingContentsType type);

namespace PacketHandlerWorld {
// The few names on the city's board.
Engine::Observable<Engine::Unit> RankingPreviewClient(Packet::RankingContentsType type);
// All of them, and the player's own place.
Engine::Observable<Engine::Unit> RankingClient(Packet::RankingContentsType type);
Engine::Observable<Engine::Unit> MyRankingClient(Packet::RankingContentsType type);
}  // namespace PacketHandlerWorld

// Once, at the app's start.
void HandleRanking();

}  // namespace Game
