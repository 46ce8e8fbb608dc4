#pragma once
#include <cstdint>

#include "engine/animation/animator.h"
#include "engine/pending_steps.h"
#include "net/schema/types.h"

namespace Game {

class CharacterMovementDefault;
class CharacterObjectDefault;

// One thing that a character does for a while, such as sitting. `CharacterAction` makes it when that begins and lets go
// of it once it has ended.
class CharacterActionBase {
 public:
  using Type = Packet::CharacterActionType;

  // The target's number: that of a seat, a piece of furniture, a picture.
  CharacterActionBase(CharacterObjectDefault& parent, Type type, std::int64_t id);
  CharacterActionBase(const CharacterActionBase&) = delete;
  virtual ~CharacterActionBase() = default;

  // Both may be under way for some seconds already. What was pending has been cut short before.
  virtual void Execute(float duration, float elapsedTimeSec, Engine::SceneObject* target) = 0;
  virtual void Exit(float duration, float elapsedTimeSec) = 0;
  // Whether another action leaves this one as it is, until both end together. Others are gone when the next begins.
  virtual bool GoesOnBeneath() const { return false; }

  const Type type;
  const std::int64_t id;
  Engine::PendingSteps disposables;

 protected:
  CharacterObjectDefault& Parent() const { return *parent; }
  CharacterMovementDefault& Movement() const { return *movement; }
  Engine::Animator& Animator() const { return *animator; }
  // Only the player's own character is moved, and can't be steered meanwhile.
  bool IsOwn() const;

  virtual void AnimateExecuteAction(float duration, float elapsedTimeSec, int targetId);
  virtual void AnimateExitAction(float duration, float elapsedTimeSec);
  // The yaw goes from number to number: from 350 to 10 degrees it turns nearly all the way round.
  void GlideTo(const Engine::Vector3& position, float yaw, float duration);

 private:
  Engine::Ref<CharacterObjectDefault> parent;
  Engine::Ref<CharacterMovementDefault> movement;
  Engine::Ref<Engine::Animator> animator;
};

}  // namespace Game
