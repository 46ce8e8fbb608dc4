// The controllers that steer racing cars: by the player's thumbs, or by the server's reports of another player.
#pragma once
#include <optional>

#include "core/timers.h"
#include "engine/bodies/trigger_handler.h"
#include "game/character/character_controller_network.h"
#include "game/character/character_controller_player.h"
#include "game/racing/racing_car.h"

namespace Game {

class CharacterControllerPlayerRacingCar : public CharacterControllerPlayer, public Engine::TriggerHandler {
 public:
  using DrivingState = RacingCarDriving::DrivingState;
  // `actions` keeps the four others alive.
  struct Parameter {
    std::shared_ptr<const Engine::InputActionSet> actions;
    const Engine::InputAction *InputMove, *InputBreak, *InputBoostOn, *InputBoostOff;
  };
  void OnBind(Parameter parameter);

  const RacingCarDriving& Driving() const { return *driving; }
  // The time from the start gate to the goal. The others drive on while the phone sleeps, so that counts, too.
  Tavi::StopWatch StopWatch{true};
  void TestRestart();

  void OnUpdate() override;
  void OnPhysicsStep() override;
  void OnTriggerEnter(Engine::ColliderBase* other) override;
  void OnTriggerStay(Engine::ColliderBase* other) override;

 private:
  RacingCarDriving::Thumbs ReadThumbs();
  bool IsOnGround() const;
  int CountTiresOnField() const;
  void PassGoal(const Engine::Vector3& way);
  void GiveWay(Engine::ColliderBase& other);

  Parameter parameter;
  Engine::Ref<CharacterMovementRacingCar> movementRacingCar;
  Engine::Ref<CharacterObjectRacingCar> parent;
  std::optional<RacingCarDriving> driving;
  bool wantsBoost = false, wantsNoBoost = false;
  Engine::Ref<Engine::ColliderBase> colliderWall;  // touched in the last physics step
  bool isLeftColliderWall = false;
  Engine::Ref<Engine::ColliderBase> touchedCar;  // to which this car gives way in the next physics step
  bool hasStarted = false;
  int rounds = 0;  // less than 0 for a driver who has turned back
};

// Another player's car. It is shown ahead of each report by the report's age, so that both phones see it at the same
// place.
class CharacterControllerNetworkRacingCar : public CharacterControllerNetwork {
 public:
  void OnBind() { Movement().SetMovementType(CharacterMovementBase::Type::RigidBodyKinematic); }
  void MoveSync(bool isStop, double serverTime, const Engine::Vector3& position, const Engine::Quaternion& rotation,
                const Engine::Vector3& velocity, MoveState moveState, float movingAnimSpeedRate) override;
};

}  // namespace Game
