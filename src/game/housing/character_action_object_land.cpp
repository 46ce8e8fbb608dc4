/*
 * Keeps one flag for whether the player is on the pavement. The start and both trigger events go
 * through SetInside, so the flag and the ring change together, and the late update moves things
 * only while the flag is set.
 */
#include "game/housing/character_action_object_land.h"

#include "engine/scene_object.h"
#include "game/character/character_object_default.h"
#include "game/housing/land_object.h"

namespace Game {

void CharacterActionObjectLand::OnStart() { SetInside(false); }

void CharacterActionObjectLand::DoWhenPlayerEnterTrigger() {
  InteractableObjectBase::DoWhenPlayerEnterTrigger();
  SetInside(true);
}

void CharacterActionObjectLand::DoWhenPlayerExitTrigger() {
  InteractableObjectBase::DoWhenPlayerExitTrigger();
  SetInside(false);
}

void CharacterActionObjectLand::SetInside(bool isInside) {
  isPlayerInside = isInside;
  if (m_landCheck) m_landCheck->SetActive(isInside);
}

// The icon and the ring follow the player.
void CharacterActionObjectLand::OnLateUpdate() {
  auto* player = Player();
  if (!isPlayerInside || !player) return;
  auto at = player->Object().Position();
  // Only x and z come from the player; icon and ring each keep their own height.
  for (auto* follower : {GetIconPivot(), m_landCheck.Get()})
    if (follower) follower->SetPosition({at.x, follower->Position().y, at.z});
}

void CharacterActionObjectLand::DoInteraction() {
  if (auto* land = Object().GetInParents<LandObject>()) land->ShowLandInfo();
}

}  // namespace Game
