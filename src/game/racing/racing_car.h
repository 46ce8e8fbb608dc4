#pragma once
#include <vector>

#include "game/character/character_movement_base.h"
#include "game/character/character_object_base.h"
#include "rules/racing/racing_car_driving.h"

namespace Engine {
class Trail;
}

namespace Game {

// The driving options as a component. A car's template says what differs from the defaults.
class CharacterObjectRacingCarOption : public Engine::Component, public RacingCarOption {
 public:
  FIELDS(RacingCarOption)
};

// Moves a car's rigid body, and turns its wheels.
class CharacterMovementRacingCar : public CharacterMovementBase {
 public:
  FIELDS(CharacterMovementBase, wheelSteer, wheelRotation, velocityPivot)

  using CharacterMovementBase::MoveSimpleByPosition;
  // Only in physics steps.
  void MovePhysicsByVelocity(const Engine::Vector3& velocity, bool isJump, float movingAnimSpeedRate) override;
  void MoveSimpleByPosition(float deltaTime, const Engine::Vector3& position, MoveState moveState,
                            float movingAnimSpeedRate) override;
  void SetAngularVelocity(const Engine::Vector3& angularVelocity);
  // Moves the car without changing its speed, to give way to another one.
  void MovePosition(const Engine::Vector3& position);

  Engine::RigidBody& Rigidbody() const { return *rigidbody; }
  Engine::BoxCollider& BoxCollider() const { return *colliderForRigidbody; }
  const std::vector<Engine::Ref<Engine::SceneObject>>& WheelTransforms() const { return wheelRotation; }
  // Faces the direction in which the car moves, wherever its nose points.
  Engine::SceneObject* VelocityPivot() const { return velocityPivot; }

  void OnUpdate() override;

 private:
  std::vector<Engine::Ref<Engine::SceneObject>> wheelSteer, wheelRotation;
  Engine::Ref<Engine::SceneObject> velocityPivot;
};

// A participant of a race: the car with its driver.
class CharacterObjectRacingCar : public CharacterObjectBase {
 public:
  FIELDS(CharacterObjectBase, suspensionPivot, skidMarkRenderers, boostFlames, paints)

  // Also paints the car in the driver's colour, which is the same on all phones.
  void Init(std::shared_ptr<UserModel> model, AnimatorType animatorType, int previewType) override;
  // Tilts the car's body a part of the way to `rotation`. Called in each physics step.
  void SetSuspenstion(const Engine::Quaternion& rotation);
  void EnableSkidMark(bool enable);
  void EnableBoostFlames(bool enable);

  void OnStart() override { EnableSkidMark(false); }

 private:
  Engine::Ref<Engine::SceneObject> suspensionPivot;
  std::vector<Engine::Ref<Engine::Trail>> skidMarkRenderers, boostFlames;
  std::vector<Engine::Color> paints;
};

}  // namespace Game
