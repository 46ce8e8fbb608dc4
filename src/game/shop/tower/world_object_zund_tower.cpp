#include "game/shop/tower/world_object_zund_tower.h"

#include "game/character/character_object_base.h"
#include "game/world/world_manager.h"

namespace Game {

WorldObjectZundTower* WorldObjectZundTower::Current() {
  return WorldManager::Instance().CurrentWorld<WorldObjectZundTower>();
}

// The player is seen in what they try on. When they take it off, their own clothes show again.
Engine::Observable<Engine::Unit> WorldObjectZundTower::InitPre() {
  return WorldObject::InitPre().Then(
      [this] { return AddPlayer(CharacterObjectBase::Preview | CharacterObjectBase::RestoreAfterUnequip); });
}

Engine::Observable<Engine::Unit> WorldObjectZundTower::ObserveShopOut() const {
  return ChangedEnteredShopId.AsObservable().Filter(IsShopEntered).AsUnit();
}

}  // namespace Game
