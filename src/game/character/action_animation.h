#pragma once
#include "engine/animation/animator.h"
#include "net/schema/types.h"

// Shows on a body what a character does. Animator controllers choose an action's clips by the parameters that are set
// here, and play them by a motion time, which goes from 0 to 1 while the action begins and again while it ends. The
// returned subscription advances that time.
namespace Game::ActionAnimation {

// If the action began at least `duration` ago, its beginning isn't shown.
Engine::Subscription Enter(Engine::Animator& animator, Packet::CharacterActionType type, int targetId, float duration,
                           float elapsedTimeSec);
Engine::Subscription Exit(Engine::Animator& animator, float duration, float elapsedTimeSec);

}  // namespace Game::ActionAnimation
