#pragma once
#include "game/character/character_action_base.h"

namespace Game {

// Waves, bows, dances. It ends by itself, or with the first step away, on every device and without a word to the
// server.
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
