/*
 * Registers the component classes of the worlds with the engine, `WalkedWorld` under its base
 * `WorldObject`, and then calls `HandlePresence`, so `RegisterWorlds` has to run just once.
 */
#include "game/register.h"

#include "game/world/delay_start_spline_animate.h"
#include "game/world/gates.h"
#include "game/world/presence.h"
#include "game/world/walked_world.h"

namespace Game {

void RegisterWorlds() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<DelayStartSplineAnimate, GateCityFromHouse, GateCityObject, GateContentsZoneObject,
                             GateZundTowerObject, NavigationWaypointObject, WarpPointGizmos>();
  ComponentClasses::RegisterBase<WorldObject, WalkedWorld>();
  HandlePresence();
}

}  // namespace Game
