/*
 * Puts a character on a vehicle and takes it off again. `Execute` starts the creation of the
 * vehicle together with the character's own animation, and `Mount` attaches the vehicle once it
 * exists. `Exit` plays the way back and schedules `TakeAway`, which destroys the vehicle. For the
 * player's own character, steering is blocked during both transitions.
 */
#include "game/character/character_action_vehicle.h"

#include "engine/clock.h"
#include "game/character/character_controller_player.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/character/vehicles/vehicle_object_base.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/vehicle_storage_model.h"

namespace Game {

void CharacterActionVehicle::HoldStill(float duration) {
  // `NoInput` and not `NoUpdate`, so the character keeps falling while it can't be steered.
  Movement().Controller()->UseInput(UseInputType::NoInput);
  disposables.Must(duration, [this] { Movement().Controller()->UseInput(UseInputType::Yes); });
}

void CharacterActionVehicle::Execute(float duration, float elapsedTimeSec, Engine::SceneObject*) {
  auto design = DesignManager::GetVehicleDesign(int(id));
  if (!design) return;
  if (IsOwn()) HoldStill(duration);
  double start = Engine::Clock::Current().Time();
  disposables.Own(VehicleObjectBase::Create(design).Subscribe([=, this](VehicleObjectBase* created) {
    // Creation may take time, so the wait is added: with 0.1 s elapsed and 0.3 s of waiting, the
    // vehicle's animation enters at 0.4 s and keeps in step with the character's, which didn't
    // wait.
    Mount(*created, duration, elapsedTimeSec + float(Engine::Clock::Current().Time() - start));
  }));
  AnimateExecuteAction(duration, elapsedTimeSec, int(design->Type));
}

void CharacterActionVehicle::Mount(VehicleObjectBase& newVehicle, float duration, float elapsedTimeSec) {
  vehicle = newVehicle;
  vehicle->Object().SetParent(Parent().BodyAttachedRoot(), false);
  vehicle->Ride(Parent());
  vehicle->AnimationEnter(duration, elapsedTimeSec);
  if (IsOwn()) {
    Movement().GetController<CharacterControllerPlayer>()->SetVehicle(vehicle);
    ModelManager::Instance().Vehicles().SetUsed(int(id));
  }
  // `TakeAway` subtracts the same offset again, so the two must stay a pair.
  Parent().IncreaseGroundPivotHeightOffset(vehicle->NameHeightOffset());
}

void CharacterActionVehicle::Exit(float duration, float elapsedTimeSec) {
  constexpr float goneBeforeEndSec = 0.2f;
  if (IsOwn()) {
    HoldStill(duration);
    Movement().GetController<CharacterControllerPlayer>()->SetVehicle(nullptr);
    ModelManager::Instance().Vehicles().ClearUsed();
  }
  if (vehicle) {
    vehicle->AnimationExit(duration, elapsedTimeSec);
    // With a duration of 1 s and 0.3 s elapsed, the vehicle goes after 0.5 s, which is 0.2 s
    // before the end.
    disposables.Must(duration - elapsedTimeSec - goneBeforeEndSec, [this] { TakeAway(); });
  }
  AnimateExitAction(duration, elapsedTimeSec);
}

void CharacterActionVehicle::TakeAway() {
  if (!vehicle) return;
  // Must come before `Destroy`, as the vehicle itself supplies the offset.
  Parent().IncreaseGroundPivotHeightOffset(-vehicle->NameHeightOffset());
  vehicle->Object().Destroy();
}

}  // namespace Game
