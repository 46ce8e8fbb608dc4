#pragma once
#include <cstdint>

#include "engine/animation/animator.h"
#include "engine/pending_steps.h"
#include "net/schema/types.h"

namespace Game {

class CharacterMovementDefault;
class CharacterObjectDefault;

// Something that a character does for a while, such as sitting. `CharacterAction` creates it when it begins, and
// destroys it after its end.
class CharacterActionBase {
 public:
  using Type = Packet::CharacterActionType;

  // `id` says what the action is about, such as a seat, a picture, a vehicle or a gesture.
  CharacterActionBase(CharacterObjectDefault& parent, Type type, std::int64_t id);
  CharacterActionBase(const CharacterActionBase&) = delete;
  virtual ~CharacterActionBase() = default;

  // The beginning or end of the action may have started `elapsedTimeSec` ago. Earlier steps have already been cut
  // short.
  virtual void Execute(float duration, float elapsedTimeSec, Engine::SceneObject* target) = 0;
  virtual void Exit(float duration, float elapsedTimeSec) = 0;
  // Whether the action goes on while the next one runs, until both end together. Otherwise, the next one replaces it.
  virtual bool GoesOnBeneath() const { return false; }

  const Type type;
  const std::int64_t id;
  Engine::PendingSteps disposables;

 protected:
  CharacterObjectDefault& Parent() const { return *parent; }
  CharacterMovementDefault& Movement() const { return *movement; }
  Engine::Animator& Animator() const { return *animator; }
  // Whether this is the player's own character. The server's reports move all others.
  bool IsOwn() const;

  virtual void AnimateExecuteAction(float duration, float elapsedTimeSec, int targetId);
  virtual void AnimateExitAction(float duration, float elapsedTimeSec);
  // `yaw` doesn't take the shorter way: from 350 to 10 degrees, the character turns nearly all the way round.
  void GlideTo(const Engine::Vector3& position, float yaw, float duration);

 private:
  Engine::Ref<CharacterObjectDefault> parent;
  Engine::Ref<CharacterMovementDefault> movement;
  Engine::Ref<Engine::Animator> animator;
};

}  // namespace Game
