#pragma once
#include "engine/observable.h"

namespace Game::PacketHandlerWorld {
// The player has seen a tutorial to its end.
Engine::Observable<Engine::Unit> TutorialDoneClient(int id);
}  // namespace Game::PacketHandlerWorld
