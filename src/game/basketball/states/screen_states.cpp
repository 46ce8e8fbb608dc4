// The states of contacts: being knocked back, standing in an opponent's way as a screen, and running into one.
#include "core/value_ex.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"

namespace Game {

using enum BasketBallCharacterStateType;

namespace {

// In seconds. Shared by the screen that ends normally and the one that fails, so both set the same
// wait.
constexpr float CoolTime = 1;

// Pushes the player backwards for half a second, then holds them until the response is there.
class StateKnockBack : public PlayerState {
 public:
  StateKnockBack() : PlayerState(KnockBack) {}

  void Enter(Machine& owner) override {
    auto& info = owner.KnockBackInfo;
    stopWatch.Start();
    // A simulator plays the contact without reporting it. Whether the player had the ball is
    // recorded here, at the moment of contact.
    if (owner.IsControllable() && !owner.IsSimulator) {
      info.UserIndex = owner.UserIndex();
      info.IsOwnedBall = owner.WorldInfo->Ball->IsOwned(owner);
      PacketHandlerWorld::BasketballKnockBackClientNotify(info);
    }
    owner.AnimateKnockBack(info.Type);
  }

  void Execute(Machine& owner) override {
    constexpr float end = 0.5f;
    float time = stopWatch.DeltaTime();
    // At a speed of 1 for 0.5 seconds, the player ends up about 0.5 further back.
    if (owner.IsControllable() && time <= end)
      owner.Movement().MovePhysicsByVelocity(-owner.Object().Forward(), false, 1);
    // Both have to be met. A response after 0.2 seconds still waits for 0.5, and one after 0.8
    // leaves the player standing for the 0.3 seconds between.
    if (!owner.KnockBackInfo.IsSetResponse || time < end) return;
    // After this contact, the player may not go on dribbling.
    if (owner.KnockBackInfo.Type == Packet::BasketballKnockBackType::DribbleToPivot &&
        owner.WorldInfo->Ball->IsOwned(owner))
      owner.PoseChange(Packet::BasketballPose::Pivot);
    owner.Idle(true, false);
  }
};

// The player stays solid on every client, since each may control bots that run into the screen.
class StateScreen : public PlayerState {
 public:
  StateScreen() : PlayerState(Screen) {}

  // There is no Execute, so a screen lasts until something outside changes the state.
  void Enter(Machine& owner) override {
    if (owner.IsControllable()) {
      owner.ScreenInfo.SetRequest();
      PacketHandlerWorld::BasketballScreenClientNotify(owner.UserIndex(), true);
    }
    owner.AnimateScreen();
  }

  // Set on exit, so the wait starts however the screen ends.
  void Exit(Machine& owner) override { owner.TimerSceen.SetRemainingTimeSec(CoolTime); }
};

class StateScreenFail : public PlayerState {
 public:
  StateScreenFail() : PlayerState(ScreenFail) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    auto* source = owner.ScreenFailInfo.Source.Get();
    // The report comes from the client that controls the source, not from the one that controls
    // the owner. Without a source, none is sent.
    if (source && source->IsControllable())
      PacketHandlerWorld::BasketballScreenFailClientNotify(source->UserIndex(), owner);
    // Not limited to the phone's own player, unlike in StateScreenCollision: the layer changes on
    // each client that runs this state, until Exit restores it.
    owner.Movement().ChangeLayerIgnore();
    owner.AnimateScreenFail();
  }

  void Execute(Machine& owner) override {
    constexpr float end = 0.5f;
    if (stopWatch.DeltaTime() >= end) owner.Idle(true, false);
  }

  void Exit(Machine& owner) override {
    owner.Movement().RecoverLayer();
    owner.TimerSceen.SetRemainingTimeSec(CoolTime);
  }
};

class StateScreenCollision : public PlayerState {
 public:
  StateScreenCollision() : PlayerState(ScreenCollision) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    if (owner.IsControllable()) PacketHandlerWorld::BasketballScreenCollisionClientNotify(owner.ScreenCollisionInfo);
    if (IsPlayer(owner)) owner.Movement().ChangeLayerIgnore();
    owner.AnimateScreenCollision(owner.ScreenCollisionInfo.IsLeft);
  }

  void Execute(Machine& owner) override {
    // The player stops for 0.2 seconds, then moves ahead at 2 until 0.7, which is a distance of 1,
    // and stands again until the end.
    constexpr float start = 0.2f, stop = 0.7f, end = 1, speed = 2;
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable() && time >= start && time <= stop)
      owner.Movement().MovePhysicsByVelocity(Tavi::ValueEx::SetZeroY(owner.Object().Forward()) * speed, false, 1);
    // A response after 0.3 seconds lets the state end at 1, and one after 1.4 ends it then.
    if (owner.ScreenCollisionInfo.IsSetResponse && time >= end) owner.Idle(true, false);
  }

  void Exit(Machine& owner) override {
    // The same condition as in Enter, so that a layer is restored where it was changed.
    if (IsPlayer(owner)) owner.Movement().RecoverLayer();
  }
};

}  // namespace

void AddScreenStates(BasketBallCharacterStateMachine& machine) {
  AddStates<StateKnockBack, StateScreen, StateScreenFail, StateScreenCollision>(machine);
}

}  // namespace Game
