#include "shop/world_object_zund_tower.h"

#include "character/character_object_base.h"

namespace Game {

// What the player tries on here is theirs to see, and comes off again.
Engine::Observable<Engine::Unit> WorldObjectZundTower::InitPre() {
  return WorldObject::InitPre().Then(
      [this] { return AddPlayer(CharacterObjectBase::Preview | CharacterObjectBase::RestoreAfterUnequip); });
}

}  // namespace Game
