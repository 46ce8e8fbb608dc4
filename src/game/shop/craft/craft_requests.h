#pragma once
#include "engine/observable.h"

namespace Game::PacketHandlerWorld::Craft {

// Once the server has agreed, each request updates what the player has, and then emits.
Engine::Observable<Engine::Unit> Start(int stationId, int recipeId, int count);
Engine::Observable<Engine::Unit> ImmediatelyDone(int stationId, int price);
Engine::Observable<Engine::Unit> Cancel(int stationId);
Engine::Observable<Engine::Unit> Done(int stationId);

}  // namespace Game::PacketHandlerWorld::Craft
