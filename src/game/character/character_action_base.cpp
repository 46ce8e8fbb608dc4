/*
 * Gives actions their shared means to animate and move a body. A derived class calls these helpers
 * from its `Execute` and `Exit`. Their tweens go into `disposables`, which `CharacterAction` cuts
 * short before the next beginning or end, so that an older tween doesn't work against a newer one.
 */
#include "game/character/character_action_base.h"

#include "engine/tween.h"
#include "game/character/action_animation.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"

namespace Game {

CharacterActionBase::CharacterActionBase(CharacterObjectDefault& parent, Type type, std::int64_t id)
    : type(type),
      id(id),
      parent(parent),
      movement(parent.GetMovement<CharacterMovementDefault>()),
      animator(parent.Animator()) {}

bool CharacterActionBase::IsOwn() const {
  auto* controller = Movement().Controller();
  // A character without a controller counts as someone else's.
  return controller && controller->IsPlayer();
}

void CharacterActionBase::AnimateExecuteAction(float duration, float elapsedTimeSec, int targetId) {
  disposables.Own(ActionAnimation::Enter(Animator(), type, targetId, duration, elapsedTimeSec));
}

void CharacterActionBase::AnimateExitAction(float duration, float elapsedTimeSec) {
  disposables.Own(ActionAnimation::Exit(Animator(), duration, elapsedTimeSec));
}

void CharacterActionBase::GlideTo(const Engine::Vector3& position, float yaw, float duration) {
  // The start is captured once, so the tween blends between fixed ends: at a rate of 0.5, the
  // character is halfway.
  auto from = Movement().Object().Position();
  float yawBefore = Movement().Object().Rotation().Euler().y;
  disposables.Own(Engine::Tween(duration).Subscribe([=, this](float rate) {
    Movement().MoveSimpleByPosition(Engine::Lerp(from, position, rate));
    Movement().SetRotation(Engine::Quaternion::FromEuler({0, Engine::Lerp(yawBefore, yaw, rate), 0}));
  }));
}

}  // namespace Game
