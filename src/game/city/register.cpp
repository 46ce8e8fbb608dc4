/*
 * Registers the city's two components and describes the world kind for the `WorldServer` type: its
 * two scenes, and two requests, one for the list of plots and one for a referral code check.
 */
#include "game/register.h"

#include "game/city/ui_city_main.h"
#include "game/city/world_object_city.h"
#include "game/festival/cbt_event_requests.h"
#include "game/housing/land_requests.h"
#include "game/world/world_kinds.h"

namespace Game {

void RegisterCity() {
  Engine::ComponentClasses::Register<UICityMain, WorldObjectCity>();
  WorldKinds::Add(Packet::ServerTypeEnum::WorldServer, {},
                  {.scenes = {"City/City", "City/City_Env"},
                   .requests = {PacketHandlerWorld::Land::LandListInfoClient,
                                [] { return PacketHandlerWorld::CBTEvent::BetaReferralCodeCheckClient().AsUnit(); }}});
}

}  // namespace Game
