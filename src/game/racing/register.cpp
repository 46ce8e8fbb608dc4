/*
 * Makes racing available to the app: it registers the component classes of the race, hooks up the
 * server push that starts one, and adds the race to the known worlds with its three scenes.
 * RegisterGame calls it once, along with the other features.
 */
#include "game/register.h"

#include "game/racing/racing_camera.h"
#include "game/racing/racing_car_sound.h"
#include "game/racing/racing_circuit_generator.h"
#include "game/racing/ui_racing_main.h"
#include "game/racing/world_object_racing.h"
#include "game/world/world_kinds.h"

namespace Game {

void RegisterRacing() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<CharacterMovementRacingCar, CharacterObjectRacingCar, CharacterObjectRacingCarOption,
                             PanelRacingBoostControl, RacingCamera, RacingCarSound, RacingCircuitGenerator,
                             RacingCircuitGeneratorRoad, RacingRoadside, UIRacingMain, WorldObjectRacing>();
  HandleRacing();
  WorldKinds::Add(Packet::ServerTypeEnum::ContentsServer, Packet::MatchingContentsType::Racing,
                  {.scenes = {"Racing/Racing", "Racing/Racing_Design", "Racing/Racing_Env"}, .showsLoadingLate = true});
}

}  // namespace Game
