#pragma once
#include <vector>

#include "game/character/character_controller_base.h"

namespace Game {

// Moves another player's character smoothly to where the server says it is.
class CharacterControllerNetwork : public CharacterControllerBase {
 public:
  void OnBind() { Movement().SetMovementType(CharacterMovementBase::Type::Transform); }
  ControllerType Type() const override { return ControllerType::Network; }

  // Takes a report of where the character is. A position that is far away is reached at once.
  virtual void MoveSync(bool isStop, double serverTime, const Engine::Vector3& position,
                        const Engine::Quaternion& rotation, const Engine::Vector3& velocity, MoveState moveState,
                        float movingAnimSpeedRate);

  void OnUpdate() override;

 protected:
  // Reports come every tenth of a second.
  static constexpr float ReachSec = 0.1f;
  // The duration that marks a stop, which takes a single frame.
  static constexpr float Stop = -1;
  struct MovementPath {
    Engine::Vector3 Velocity;
    Engine::Quaternion Rotation;
    MoveState State;
    float MovingAnimSpeedRate, Duration, RemainingTime;
  };
  std::vector<MovementPath> movementPaths;  // the last one runs first

 private:
  void Advance(float deltaTime);
};

// A bot that this client controls.
class CharacterControllerPlayerAI : public CharacterControllerBase {
 public:
  void OnBind() {}
  ControllerType Type() const override { return ControllerType::PlayerAI; }
  // Called when another client has taken over the bot, which happens while this phone sleeps.
  virtual void LetGo() {}
};

}  // namespace Game
