// Actions that nobody has written yet end where they begin.
#include "basketball/states/player_state.h"

namespace Game {

using Machine = BasketBallCharacterStateMachine;
using enum BasketBallCharacterStateType;

namespace {

// Stands in for many states at once: the inherited constructor takes the type, and Enter and Exit
// stay the empty ones of PlayerState.
class StateToCome : public PlayerState {
 public:
  using PlayerState::PlayerState;
  // Hands over to Idle as soon as it runs, so that a player put into such a state isn't held
  // there.
  void Execute(Machine& owner) override { owner.Idle(true, false); }
};

// Makes one object per type, since a state gets its type when it is built; the machine receives
// each as a unique_ptr.
void AddToCome(Machine& machine, std::initializer_list<BasketBallCharacterStateType> types) {
  for (auto type : types) machine.Register(std::make_unique<StateToCome>(type));
}

}  // namespace

// A file that brings the real states defines the same function, so the one here has to go then, or
// the linker finds two.
void AddShootStates(Machine& machine) { AddToCome(machine, {ShootPhase1, ShootPhase2, ShootBlocked}); }
void AddBlockState(Machine& machine) { AddToCome(machine, {Block}); }
void AddReboundState(Machine& machine) { AddToCome(machine, {Rebound}); }
void AddPassStates(Machine& machine) { AddToCome(machine, {Pass, PassReceive}); }
void AddStealState(Machine& machine) { AddToCome(machine, {Steal}); }
void AddInterceptState(Machine& machine) { AddToCome(machine, {Intercept}); }
void AddLooseBallStates(Machine& machine) { AddToCome(machine, {CatchLooseBall, CatchLooseBallDiving}); }
void AddPenetrationStates(Machine& machine) { AddToCome(machine, {Penetration, PenetrationMove, AnkleBreak}); }
void AddScreenStates(Machine& machine) { AddToCome(machine, {KnockBack, Screen, ScreenFail, ScreenCollision}); }
void AddPostupStates(Machine& machine) {
  AddToCome(machine, {PivotRotation, PostupAttackBegin, PostupAttackIdle, PostupAttackAction, PostupAttackEnd,
                      PostupDefendBegin, PostupDefendIdle, PostupDefendAction, Boxout});
}

}  // namespace Game
