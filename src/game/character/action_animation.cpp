/*
 * Starts and ends an action on an animator: each function sets parameters and, unless its phase is
 * already over, returns a linear tween that carries the motion time on from the elapsed seconds.
 */
#include "game/character/action_animation.h"

#include "core/constant.h"
#include "engine/tween.h"

namespace Game {

using Engine::Subscription;
using Names = Tavi::Constant::CharacterAnimator;

static Subscription AnimateMotionTime(Engine::Animator& animator, float duration, float elapsedTimeSec) {
  return Engine::Tween(duration, Engine::EasingType::Linear, elapsedTimeSec)
      .Subscribe([moved = Engine::Ref(animator)](float rate) {
        // The body may be destroyed while the tween still runs.
        if (moved) moved->SetFloat(Names::ActionMotionTime, rate);
      });
}

Subscription ActionAnimation::Enter(Engine::Animator& animator, Packet::CharacterActionType type, int targetId,
                                    float duration, float elapsedTimeSec) {
  bool isOver = elapsedTimeSec >= duration;
  animator.SetTrigger(Names::Action);
  animator.SetInteger(Names::ActionType, int(type));
  animator.SetInteger(Names::ActionTargetId, targetId);
  // Set in both cases, so that no value from an earlier action remains.
  animator.SetBool(Names::ActionImmediately, isOver);
  return isOver ? Subscription() : AnimateMotionTime(animator, duration, elapsedTimeSec);
}

Subscription ActionAnimation::Exit(Engine::Animator& animator, float duration, float elapsedTimeSec) {
  animator.SetInteger(Names::ActionType, int(Packet::CharacterActionType::None));
  if (elapsedTimeSec < duration) return AnimateMotionTime(animator, duration, elapsedTimeSec);
  // It is too late to show the end, so the body goes straight to idling.
  animator.SetTrigger(Names::Idle);
  return {};
}

}  // namespace Game
