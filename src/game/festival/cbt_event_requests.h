// The closed-beta event: points for matches and for time spent in the game, and codes with which players invite
// friends.
#pragma once
#include <string>

#include "engine/observable.h"

namespace Game {

namespace PacketHandlerWorld::CBTEvent {

enum class BetaReferralCodeErrorCode { Success = 1, Duplicated, CodeNotExist };

// Whether the player has already been asked for a friend's code. The answer also contains the player's own code.
Engine::Observable<bool> BetaReferralCodeCheckClient();
Engine::Observable<BetaReferralCodeErrorCode> BetaReferralCodeClient(const std::string& code);
Engine::Observable<Engine::Unit> BetaEventPointInfoClient();
// Turns the collected points into tokens.
Engine::Observable<Engine::Unit> BetaEventPointGetClient();

}  // namespace PacketHandlerWorld::CBTEvent

// Called once, when the app starts.
void HandleCBTEvent();

}  // namespace Game
