/*
 * Registers the gates and other pieces shared by worlds, names WorldObject and WalkedWorld as
 * bases, and starts the presence handlers.
 */
#include "flow/register.h"

#include "flow/world/delay_start_spline_animate.h"
#include "flow/world/gates.h"
#include "flow/world/presence.h"
#include "flow/world/walked_world.h"

namespace Game {

void RegisterWorlds() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<DelayStartSplineAnimate, GateCityFromHouse, GateCityObject, GateContentsZoneObject,
                             GateZundTowerObject, NavigationWaypointObject, WarpPointGizmos>();
  ComponentClasses::RegisterBase<WorldObject, WalkedWorld>();
  HandlePresence();
}

}  // namespace Game
