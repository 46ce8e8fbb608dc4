#pragma once
#include <vector>

#include "game/character/character_controller_base.h"

namespace Game {

// Somebody else's character: glides to where the server says they are.
class CharacterControllerNetwork : public CharacterControllerBase {
 public:
  void OnBind() { Movement().SetMovementType(CharacterMovementBase::Type::Transform); }
  ControllerType Type() const override { return ControllerType::Network; }

  // One report. What lies far off is reached at once.
  virtual void MoveSync(bool isStop, double serverTime, const Engine::Vector3& position,
                        const Engine::Quaternion& rotation, const Engine::Vector3& velocity, MoveState moveState,
                        float movingAnimSpeedRate);

  void OnUpdate() override;

 protected:
  // Reports come every tenth of a second.
  static constexpr float ReachSec = 0.1f;
  // The last one runs. A stop has no duration: it ends in its one frame.
  static constexpr float Stop = -1;
  struct MovementPath {
    Engine::Vector3 Velocity;
    Engine::Quaternion Rotation;
    MoveState State;
    float MovingAnimSpeedRate, Duration, RemainingTime;
  };
  std::vector<MovementPath> movementPaths;

 private:
  void Advance(float deltaTime);
};

// A character that this client thinks for.
class CharacterControllerPlayerAI : public CharacterControllerBase {
 public:
  void OnBind() {}
  ControllerType Type() const override { return ControllerType::PlayerAI; }
  // Somebody else thinks for them now: this phone has slept.
  virtual void LetGo() {}
};

}  // namespace Game
