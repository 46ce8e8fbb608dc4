#pragma once
#include "engine/observable.h"

namespace Game::PacketHandlerWorld::CBTEvent {
// The code by which the player invites others.
Engine::Observable<Engine::Unit> BetaReferralCodeCheckClient();
}  // namespace Game::PacketHandlerWorld::CBTEvent
