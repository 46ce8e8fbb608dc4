/*
 * Declares the action that keeps a character on a vehicle, from the creation of the vehicle to its
 * removal.
 */
#pragma once
#include "game/character/character_action_base.h"

namespace Game {

class VehicleObjectBase;

// Gets on a vehicle, rides, and gets off.
class CharacterActionVehicle : public CharacterActionBase {
 public:
  using CharacterActionBase::CharacterActionBase;
  void Execute(float duration, float elapsedTimeSec, Engine::SceneObject*) override;
  void Exit(float duration, float elapsedTimeSec) override;
  bool GoesOnBeneath() const override { return true; }

 private:
  void Mount(VehicleObjectBase& newVehicle, float duration, float elapsedTimeSec);
  void TakeAway();
  void HoldStill(float duration);

  // Set by `Mount`, so it's still null while the vehicle is being created; `Exit` and `TakeAway`
  // check for that.
  Engine::Ref<VehicleObjectBase> vehicle;
};

}  // namespace Game
