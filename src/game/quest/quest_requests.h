#pragma once
#include "engine/observable.h"

namespace Game::PacketHandlerWorld {
// The player has seen a tutorial to its end.
Engine::Observable<Engine::Unit> TutorialDoneClient(int id);
// Claims what a finished quest promises.
Engine::Observable<Engine::Unit> BeginningQuestRewardClient(int id);
}  // namespace Game::PacketHandlerWorld
