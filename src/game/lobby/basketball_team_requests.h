#pragma once
#include "engine/observable.h"

namespace Game {

namespace PacketHandlerWorld {

// What the server accepts changes the team of the city, if the player is still there.
Engine::Observable<Engine::Unit> BasketballMatchingRequestClient(int position, int mode);
Engine::Observable<bool> BasketballMatchingCancelClient();
Engine::Observable<bool> BasketballMatchingPositionChangeClient(int position);
Engine::Observable<bool> BasketballMatchingReadyClient(bool isReady);
Engine::Observable<bool> BasketballMatchingReadyOutClient();

}  // namespace PacketHandlerWorld

void HandleBasketballTeam();

}  // namespace Game
