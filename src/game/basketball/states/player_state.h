#pragma once
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/match/court_objects.h"

namespace Game {

enum class BasketBallRecordType;

// A state of a basketball player. Each state only overrides what it needs. It runs in every frame, never in physics
// steps.
class PlayerState : public BasketBallCharacterStateMachine::StateMachineState {
 public:
  using Machine = BasketBallCharacterStateMachine;
  explicit PlayerState(BasketBallCharacterStateType type) : StateMachineState(type, false) {}
  void Enter(Machine&) override {}
  void Execute(Machine&) override {}
  void Exit(Machine&) override {}

 protected:
  // A velocity, and from when to when it applies during a state.
  using MoveInfo = BasketBallShootDesign::MoveInfo;
  static bool Holds(const MoveInfo& move, float time) {
    return move.velocity != Engine::Vector3() && time >= move.startTime && time <= move.stopTime;
  }

  // Whether this is the phone's own player.
  static bool IsPlayer(const Machine& owner);
  static void ShowIcon(const Machine& owner, BasketBallMarker::IconType icon);
  // Only counts for the phone's own player.
  static void AddRecord(const Machine& owner, BasketBallRecordType type);
  // The angle from one direction to another, seen from above. Positive is to the right.
  static float AngleFrom(const Engine::Vector3& forward, const Engine::Vector3& way);
  // The yaw of a direction.
  static float HeadingOf(const Engine::Vector3& way) { return AngleFrom(Engine::Vector3::Forward(), way); }
  static Engine::Quaternion Towards(const Engine::Vector3& way);

  Tavi::StopWatch stopWatch{false};
};

template <class... T>
void AddStates(BasketBallCharacterStateMachine& machine) {
  (machine.Register(std::make_unique<T>()), ...);
}

// Each of these registers the states of one file.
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
