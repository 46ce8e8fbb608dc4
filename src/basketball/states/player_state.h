#pragma once
#include "basketball/basketball_character_state_machine.h"

namespace Game {

// A state of a basketball player; each overrides what it needs. It runs every frame, never in physics steps.
class PlayerState : public BasketBallCharacterStateMachine::StateMachineState {
 public:
  using Machine = BasketBallCharacterStateMachine;
  explicit PlayerState(BasketBallCharacterStateType type) : StateMachineState(type, false) {}
  void Enter(Machine&) override {}
  void Execute(Machine&) override {}
  void Exit(Machine&) override {}

 protected:
  Tavi::StopWatch stopWatch{false};
};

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
