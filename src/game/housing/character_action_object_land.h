#pragma once
#include "game/character/interactable_object_base.h"

namespace Game {

// On the pavement before a land: a ring lights up under the player, who can ask whose it is.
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
