#pragma once
#include "engine/observable.h"

namespace Game::PacketHandlerWorld {
// Tells the server that the player has seen a tutorial to its end.
Engine::Observable<Engine::Unit> TutorialDoneClient(int id);
// Claims the reward of a finished quest.
Engine::Observable<Engine::Unit> BeginningQuestRewardClient(int id);
}  // namespace Game::PacketHandlerWorld
