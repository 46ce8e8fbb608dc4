// The closed-beta event: points for playing and staying, and the codes by which friends bring each other.
#pragma once
#include <string>

#include "engine/observable.h"

namespace Game {

namespace PacketHandlerWorld::CBTEvent {

enum class BetaReferralCodeErrorCode { Success = 1, Duplicated, CodeNotExist };

// Whether the player has been asked for a friend's code; brings their own one, too.
Engine::Observable<bool> BetaReferralCodeCheckClient();
Engine::Observable<BetaReferralCodeErrorCode> BetaReferralCodeClient(const std::string& code);
Engine::Observable<Engine::Unit> BetaEventPointInfoClient();
// Turns the points that wait into tokens.
Engine::Observable<Engine::Unit> BetaEventPointGetClient();

}  // namespace PacketHandlerWorld::CBTEvent

// Once, at the app's start.
void HandleCBTEvent();

}  // namespace Game
