#pragma once
#include "engine/animation/animator.h"
#include "net/schema/types.h"

// How a body shows what it does: animator controllers choose an action's clips by these parameters, and follow its
// motion time from 0 to 1 through its beginning and its end. The subscription moves that time.
namespace Game::ActionAnimation {

// What has begun longer ago than its beginning takes is shown at once.
Engine::Subscription Enter(Engine::Animator& animator, Packet::CharacterActionType type, int targetId, float duration,
                           float elapsedTimeSec);
Engine::Subscription Exit(Engine::Animator& animator, float duration, float elapsedTimeSec);

}  // namespace Game::ActionAnimation
