#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "core/changed_subject.h"
#include "engine/bodies/character_mover.h"
#include "game/character/character_controller_base.h"
#include "game/character/move_reports.h"

namespace Engine {
class InputAction;
class InputActionSet;
}  // namespace Engine

namespace Game {

class VehicleObjectBase;

// Moves the player's own character by stick and jump button, and reports its position ten times a second.
class CharacterControllerPlayer : public CharacterControllerBase, public Engine::MoverHitHandler {
 public:
  // `actions` owns the two actions below. Without `InputJump`, the player can't jump.
  struct Parameter {
    std::shared_ptr<const Engine::InputActionSet> actions;
    const Engine::InputAction* InputMove = nullptr;
    const Engine::InputAction* InputJump = nullptr;
  };
  void OnBind(Parameter parameter);

  ControllerType Type() const override { return ControllerType::Player; }
  Engine::Vector3 GetInput() const override { return input; }
  void UseInput(UseInputType type) override;
  UseInputType GetUseInput() const { return useInput; }
  // Null sets the character upright again.
  void SetVehicle(VehicleObjectBase* newVehicle);

  // Walks by itself to the nearest position that can be reached, until the player steers. False if none can be
  // reached, unless an earlier walk goes on.
  bool StartNavigation(const std::vector<Engine::Vector3>& positions);
  void StopNavigation() { currentNavPath.reset(); }

  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnMoverHit(const Engine::MoverHit& hit) override;

  MoveReports reports;
  // Fires when `UseInput` changes what the player may do.
  Tavi::ChangedSubject Changed;

 protected:
  // The direction in which the character looks when it moves with this velocity.
  virtual Engine::Vector3 CalculateForward(const Engine::Vector3& velocity, float) { return velocity; }
  virtual float GetSpeed(const Engine::Vector3& input, float& rate) const;
  virtual float GetGravity() const { return -20; }

 private:
  void ReadInput();
  void FollowPath(float seconds);
  Engine::Vector3 AlignToSlope(const Engine::Vector3& velocity) const;

  Parameter parameter;
  Engine::Vector3 input, slopeNormal;
  UseInputType useInput = UseInputType::Yes;
  Engine::Ref<VehicleObjectBase> vehicle;
  std::optional<std::vector<Engine::Vector3>> currentNavPath;  // the next corner is the last element
};

}  // namespace Game
