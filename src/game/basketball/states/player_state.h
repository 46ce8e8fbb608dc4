#pragma once
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/match/court_objects.h"

namespace Game {

enum class BasketBallRecordType;

// A state of a basketball player; each overrides what it needs. It runs every frame, never in physics steps.
class PlayerState : public BasketBallCharacterStateMachine::StateMachineState {
 public:
  using Machine = BasketBallCharacterStateMachine;
  explicit PlayerState(BasketBallCharacterStateType type) : StateMachineState(type, false) {}
  void Enter(Machine&) override {}
  void Execute(Machine&) override {}
  void Exit(Machine&) override {}

 protected:
  // A part of a move: so fast, from one moment to another.
  using MoveInfo = BasketBallShootDesign::MoveInfo;
  static bool Holds(const MoveInfo& move, float time) {
    return move.velocity != Engine::Vector3() && time >= move.startTime && time <= move.stopTime;
  }

  // The one who plays here.
  static bool IsPlayer(const Machine& owner);
  static void ShowIcon(const Machine& owner, BasketBallMarker::IconType icon);
  // Nobody else's are counted.
  static void AddRecord(const Machine& owner, BasketBallRecordType type);
  // How far a direction is turned away from another, seen from above: to the right is positive.
  static float AngleFrom(const Engine::Vector3& forward, const Engine::Vector3& way);
  // About up, from the world's forward.
  static float HeadingOf(const Engine::Vector3& way) { return AngleFrom(Engine::Vector3::Forward(), way); }
  static Engine::Quaternion Towards(const Engine::Vector3& way);

  Tavi::StopWatch stopWatch{false};
};

template <class... T>
void AddStates(BasketBallCharacterStateMachine& machine) {
  (machine.Register(std::make_unique<T>()), ...);
}

// Each file of states makes its own.
void AddIdleStates(BasketBallCharacterStateMachine& machine);
void AddShootStates(BasketBallCharacterStateMachine& machine);
void AddBlockState(BasketBallCharacterStateMachine& machine);
void AddReboundState(BasketBallCharacterStateMachine& machine);
void AddPassStates(BasketBallCharacterStateMachine& machine);
void AddStealState(BasketBallCharacterStateMachine& machine);
void AddInterceptState(BasketBallCharacterStateMachine& machine);
void AddLooseBallStates(BasketBallCharacterStateMachine& machine);
void AddPenetrationStates(BasketBallCharacterStateMachine& machine);
void AddScreenStates(BasketBallCharacterStateMachine& machine);
void AddPostupStates(BasketBallCharacterStateMachine& machine);

}  // namespace Game
