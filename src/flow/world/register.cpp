#include "flow/register.h"

#include "flow/world/delay_start_spline_animate.h"
#include "flow/world/gates.h"
#include "flow/world/presence.h"
#include "flow/world/walked_world.h"
#include "flow/world/world_kinds.h"

namespace Game {

// Until their features bring them.
static void AddWorldsToCome() {
  using enum Packet::ServerTypeEnum;
  WorldKinds::Add(
      CharCreateScene, {},
      {.scenes = {"CharacterCreate/CharacterCreate", "CharacterCreate/CharacterCreate_Env"}, .needsUser = false});
}

void RegisterWorlds() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<DelayStartSplineAnimate, GateCityFromHouse, GateCityObject, GateContentsZoneObject,
                             GateZundTowerObject, NavigationWaypointObject, WarpPointGizmos>();
  ComponentClasses::RegisterBase<WorldObject, WalkedWorld>();
  HandlePresence();
  AddWorldsToCome();
}

}  // namespace Game
