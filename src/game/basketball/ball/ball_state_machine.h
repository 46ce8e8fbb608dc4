#pragma once
#include <memory>
#include <optional>

#include "core/state_machine.h"
#include "game/basketball/ball/ball_world_info.h"
#include "game/basketball/player_records.h"

namespace Engine {
class Trail;
}

namespace Game {

enum class BasketBallBallStateType { Owned, Shoot, Rim, Loose, Pass };

// The ball of a match. The players' states tell it what happens. Each client calculates its flight by itself.
class BasketBallBallStateMachine : public Tavi::StateMachine<BasketBallBallStateMachine, BasketBallBallStateType> {
 public:
  FIELDS(StateMachine)

  static constexpr float Radius = 0.119f;

  struct StateShootInfo {
    Engine::Vector3 ShooterPosition;
    DesignPtr<BasketBallShootDesign> ShootDesign;
    DesignPtr<BasketBallGoalDesign> GoalDesign;
    float TimeSecToRim = 0;
    Engine::Vector3 FreeVelocity;
  };
  struct StateLooseInfo {
    Engine::Vector3 Velocity;
    bool IsGoalIn = false;  // the ball doesn't blink after a goal, or on its way to somebody's hands
  };
  struct StatePassInfo {
    BasketBallPlayer PasserCharacter, ReceiverCharacter;
    Packet::BasketballPassType PassType{};
    Packet::BasketballReceiveType ReceiveType{};
    Engine::Vector3 PasserPosition;
    float PassSpeedPlane = 0;
    Tavi::Timer TimerInterceptable{false};
  };
  class StateBase : public StateMachineState {
   public:
    using StateMachineState::StateMachineState;
    void Enter(BasketBallBallStateMachine&) override {}
    void Execute(BasketBallBallStateMachine&) override {}
    void Exit(BasketBallBallStateMachine&) override {}
    // Where the ball will be after the given number of seconds, or empty if that is unknown.
    virtual std::optional<Engine::Vector3> CalculatePredictedPosition(const BasketBallBallStateMachine&, float) const {
      return {};
    }
  };

  // ---------- changes of state ----------
  void Own(BasketBallCharacterStateMachine& owner, bool effect);
  void Shoot(const Engine::Vector3& shooterPosition, DesignPtr<BasketBallShootDesign> shootDesign,
             DesignPtr<BasketBallGoalDesign> goalDesign, float timeSecToRim, const Engine::Vector3& freeVelocity);
  void Rim();
  void Loose(const Engine::Vector3& velocity, bool isGoalIn);
  void Pass(BasketBallCharacterStateMachine& passer, BasketBallCharacterStateMachine& receiver,
            Packet::BasketballPassType passType, Packet::BasketballReceiveType receiveType,
            const Engine::Vector3& passerPosition, float passSpeedPlane, float interceptableTime);
  // Takes the ball out of the hand that holds it.
  void Discard();
  // Hides the ball until the next play.
  void Hide();

  // ---------- queries ----------
  bool IsOwned(bool onlyOnHand) const;
  bool IsOwned(const BasketBallCharacterStateMachine& owner) const;
  bool IsOwnedMyTeam(const BasketBallCharacterStateMachine& mine) const;
  bool HasLongHoldPenalty(const BasketBallCharacterStateMachine& owner) const;
  // A factor for the power of `owner`. It is less than 1 once they have held the ball for too long.
  float GetLongHoldPenalty(const BasketBallCharacterStateMachine& owner) const;
  // True only once, when `owner` has held the ball for too long.
  bool TryCheckLongHoldPenalty(const BasketBallCharacterStateMachine& owner);
  std::optional<Engine::Vector3> CalculatePredictedPosition(float deltaTime) const;
  // How a player at `position` can intercept the pass, `deltaTime` seconds from now. Empty if they can't, or if this
  // client has already allowed an attempt at this pass.
  std::optional<Packet::BasketballInterceptType> TryIntercept(const Engine::Vector3& position, float deltaTime);

  // ---------- appearance ----------
  void Blink(bool enable);
  void BlinkOnce();
  void EnableTrail(bool enable, bool clear = false);

  std::shared_ptr<BasketBallBallWorldInfo> WorldInfo;
  // The player who holds the ball, or held it last.
  BasketBallPlayer LastOwnedCharacter;
  Tavi::Timer TimerLongHold{false}, TimerReboundableInShooting{false};
  StateShootInfo ShootInfo;
  StateLooseInfo LooseInfo;
  StatePassInfo PassInfo;
  // Whether the loose ball has touched the ground. Only then can players pick it up, but they may dive for it earlier.
  bool IsEnableCatchLoose = false;
  bool TriedIntercept = false, IsCheckedLongHoldPenalty = false;
  Engine::Vector3 Velocity;  // of a pass

  void OnCreate() override;

 private:
  void SetMaterial(Engine::NameId property, float value);

  Engine::Ref<Engine::Trail> trailRenderer;
  bool isBlink = false;
};

void AddBallStates(BasketBallBallStateMachine& ball);

}  // namespace Game
