#include "flow/register.h"

#include "flow/world/gates.h"
#include "flow/world/presence.h"
#include "flow/world/world_object.h"

namespace Game {

void RegisterWorlds() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<GateCityObject, GateZundTowerObject, NavigationWaypointObject>();
  ComponentClasses::RegisterBase<WorldObject>();
  HandlePresence();
}

}  // namespace Game
