#pragma once
#include "game/character/character_action_base.h"

namespace Game {

// Sits on a chair, a bench, or in the beauty shop.
class CharacterActionSeat : public CharacterActionBase {
 public:
  using CharacterActionBase::CharacterActionBase;
  void Execute(float duration, float elapsedTimeSec, Engine::SceneObject* seat) override;
  void Exit(float duration, float elapsedTimeSec) override;
  bool GoesOnBeneath() const override { return true; }

 private:
  void FollowHips();
};

}  // namespace Game
