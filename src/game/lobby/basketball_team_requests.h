#pragma once
#include "engine/observable.h"

namespace Game {

namespace PacketHandlerWorld {

// A request that the server accepts also changes `WorldObjectCity::Team`, unless the player has left the city.
Engine::Observable<Engine::Unit> BasketballMatchingRequestClient(int position, int mode);
Engine::Observable<bool> BasketballMatchingCancelClient();
Engine::Observable<bool> BasketballMatchingPositionChangeClient(int position);
Engine::Observable<bool> BasketballMatchingReadyClient(bool isReady);
Engine::Observable<bool> BasketballMatchingReadyOutClient();

}  // namespace PacketHandlerWorld

void HandleBasketballTeam();

}  // namespace Game
