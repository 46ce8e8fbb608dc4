#pragma once
#include "game/character/character_action_base.h"

namespace Game {

// A gesture, such as waving, bowing or dancing. It ends after its clip, or when the character starts to walk. Each
// client notices that by itself, without a packet from the server.
class CharacterActionSocialMotion : public CharacterActionBase {
 public:
  using CharacterActionBase::CharacterActionBase;
  void Execute(float duration, float elapsedTimeSec, Engine::SceneObject*) override;
  void Exit(float duration, float elapsedTimeSec) override;

 private:
  void Play(const std::shared_ptr<const Engine::AnimationClip>& clip);
  void EndByItself();
};

}  // namespace Game
