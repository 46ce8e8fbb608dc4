// Controllers that move basketball players: this phone's player, players whom other clients control, and the bots that
// this client controls.
#pragma once
#include <array>
#include <memory>
#include <optional>

#include "game/basketball/basketball_character_state_machine.h"
#include "game/character/character_controller_network.h"
#include "game/character/character_controller_player.h"

namespace Game {

class BehaviourTree;

// Returns the player's speed in metres per second, and sets `rate` to the playback speed of the running animation.
float GetBasketBallSpeed(const BasketBallCharacterStateMachine& player, const Engine::Vector3& input, float& rate);

class CharacterControllerPlayerBasketball : public CharacterControllerPlayer {
 public:
  const CharacterCollisionInfo* GetCharacterCollisionInfo() const override { return contact ? &*contact : nullptr; }
  void OnUpdate() override;
  void OnMoverHit(const Engine::MoverHit& hit) override;

 protected:
  float GetSpeed(const Engine::Vector3& input, float& rate) const override {
    return GetBasketBallSpeed(*Object().Get<BasketBallCharacterStateMachine>(), input, rate);
  }
  Engine::Vector3 CalculateForward(const Engine::Vector3& velocity, float deltaTime) override;

 private:
  std::optional<CharacterCollisionInfo> contact;  // with an opponent, in this frame
};

class CharacterControllerNetworkBasketball : public CharacterControllerNetwork {
 public:
  void OnBind() { Movement().SetMovementType(CharacterMovementBase::Type::TransformWithCollider); }
  void MoveSync(bool isStop, double serverTime, const Engine::Vector3& position, const Engine::Quaternion& rotation,
                const Engine::Vector3& velocity, MoveState moveState, float movingAnimSpeedRate) override;
};

// Steers a bot around other characters. The result is the mean of `numberOfRay` directions. A direction has more weight
// the better it leads to where the bot wants to go, and the farther away the next character is.
class ObstacleAvoidSteeringBehaviour {
 public:
  static constexpr int numberOfRay = 16;
  ObstacleAvoidSteeringBehaviour(Engine::SceneObject& parent, float detectRadius)
      : m_parent(parent), m_detectRadius(detectRadius) {}
  Engine::Vector3 CalculateDirection(const Engine::Vector3& desired);

 private:
  float DangerOf(const Engine::Vector3& ray, float interest) const;

  Engine::Ref<Engine::SceneObject> m_parent;
  float m_detectRadius;
  std::array<float, numberOfRay> m_interest{};
  Engine::Vector3 m_currentDirection;
};

class CharacterControllerPlayerAIBasketball : public CharacterControllerPlayerAI, public Engine::MoverHitHandler {
 public:
  CharacterControllerPlayerAIBasketball();
  ~CharacterControllerPlayerAIBasketball() override;
  // Without a tree, the bot stands still.
  void OnBind(std::unique_ptr<BehaviourTree> newTree);

  // Runs in this direction for half a second, unless it is called again.
  void MoveTo(const Engine::Vector3& input);
  Engine::Vector3 GetInput() const override { return m_input; }
  void UseInput(UseInputType type) override { useInput = type; }
  void LetGo() override;
  const CharacterCollisionInfo* GetCharacterCollisionInfo() const override { return contact ? &*contact : nullptr; }

  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnMoverHit(const Engine::MoverHit& hit) override;

 private:
  void Think();
  void Run();
  bool IsInputed() const { return HasInput() && useInput != UseInputType::NoInput; }

  std::unique_ptr<BehaviourTree> tree;
  BasketBallPlayer player;
  std::optional<ObstacleAvoidSteeringBehaviour> steering;
  std::optional<CharacterCollisionInfo> contact;
  Engine::Vector3 m_input;
  double m_lastInputTime = 0;
  UseInputType useInput = UseInputType::Yes;
  int frames = 0;
  MoveReports reports;
};

}  // namespace Game
