#pragma once
#include "game/character/interactable_object_base.h"

namespace Game {

// The pavement in front of a land. While the player stands there, a ring lights up at their feet, and an icon opens the
// popup about the land.
class CharacterActionObjectLand : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase, m_landCheck)

  Type GetInteractionType() const override { return Type::Land; }
  void DoInteraction() override;
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  void DoWhenPlayerEnterTrigger() override;
  void DoWhenPlayerExitTrigger() override;
  void SetInside(bool isInside);

  Engine::Ref<Engine::SceneObject> m_landCheck;
  bool isPlayerInside = false;
};

}  // namespace Game
