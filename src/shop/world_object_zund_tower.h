#pragma once
#include "flow/world/walked_world.h"

namespace Game {

// The hall of the shop tower.
class WorldObjectZundTower : public WalkedWorld {
 public:
  FIELDS(WalkedWorld)

  Engine::Observable<Engine::Unit> InitPre() override;
};

}  // namespace Game
