// The states of a drive past a defender: a short wind-up, the run, and how the defender may stumble.
#include "core/value_ex.h"
#include "engine/clock.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"

namespace Game {

using Engine::Quaternion, Engine::Vector3;
using Packet::BasketballPose;
using enum BasketBallCharacterStateType;
using StealTiming = TypeDesign::BasketBallStealTiming;

namespace {

// Seconds. The wind-up leaves this cooldown out when it goes over into the run, and the run then
// sets it when it ends.
constexpr float CoolTime = 1;

// On the controlling client, Choose ends the wind-up with a run or a cancellation. On the others,
// this state only copies a cancellation from the answer and doesn't start the run itself.
class StatePenetration : public PlayerState {
 public:
  StatePenetration() : PlayerState(Penetration) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    isCancelled = false;
    if (owner.IsControllable()) {
      owner.PenetrationInfo.Angle = HeadingOf(owner.WayToRim());
      owner.PenetrationInfo.UserIndex = owner.UserIndex();
      PacketHandlerWorld::BasketballPenetrationClientNotify(owner.PenetrationInfo);
    }
    owner.SetStealTiming(StealTiming::Normal);
    owner.PoseChange(BasketballPose::Dribble);
    // The angle comes from PenetrationInfo and not from a local position, so a client that only
    // watches turns the player by the value it was given.
    owner.Object().SetRotation(Quaternion::FromEuler(0, owner.PenetrationInfo.Angle, 0));
    owner.AnimatePenetration();
  }

  void Execute(Machine& owner) override {
    // Both conditions must hold: the answer to the notification has come and the wind-up has
    // lasted its time. A late answer prolongs the state.
    if (!owner.PenetrationInfo.IsSetResponse ||
        stopWatch.DeltaTime() < DesignManager::GetBasketBallDesign()->PenetrationTimeSec)
      return;
    // The flag is set at the end of one call and acted upon in the next, so a cancelled drive
    // returns to idle one call later.
    if (isCancelled) return owner.Idle(true, false);
    auto& move = owner.PenetrationMoveInfo;
    if (owner.IsControllable())
      Choose(owner);
    else
      isCancelled = move.IsSetResponse && move.IsCancelled;
  }

  void Exit(Machine& owner) override {
    owner.SetStealTiming(StealTiming::None);
    if (!owner.IsControllable()) return;
    // Reading the flag also clears it, so it holds back the cooldown for a single exit and not for
    // the next drive.
    if (!std::exchange(owner.IgnorePenetrationCooltime, false)) owner.TimerPenetration.SetRemainingTimeSec(CoolTime);
  }

 private:
  // The stick decides now whether the player runs to the left or to the right. If nobody touches it, the drive ends.
  void Choose(Machine& owner) {
    if (!owner.IsHeard()) return;  // the run would never be answered
    // An empty side has two sources: the ball is no longer the player's, or no direction could be
    // calculated. Both cancel the drive.
    auto side = owner.WorldInfo->Ball->IsOwned(owner) ? Machine::CalculatePenetrationDirection(owner) : std::nullopt;
    // The request goes out even without a side, because the other clients learn of the
    // cancellation from it.
    owner.PenetrationMoveInfo.SetRequest(owner.UserIndex(), false, side,
                                         DesignManager::GetBasketBallDesign()->PenetrationIgnoreCollisionTimeSec);
    PacketHandlerWorld::BasketballPenetrationMoveClientNotify(owner.PenetrationMoveInfo);
    owner.SetStealTiming(StealTiming::None);
    isCancelled = !side;
    if (!side) return;
    // Has to be set before the change of state, since Exit looks at it to decide about the
    // cooldown.
    owner.IgnorePenetrationCooltime = true;
    owner.ChangeState(PenetrationMove);
  }

  bool isCancelled = false;
};

// Moves the player past the defender at an angle to the rim. The controlling client does the
// moving, while the animation, collision layer and timing are handled for other players too.
class StatePenetrationMove : public PlayerState {
 public:
  StatePenetrationMove() : PlayerState(PenetrationMove) {}

  void Enter(Machine& owner) override {
    constexpr float speed = 4.375f;
    auto& info = owner.PenetrationMoveInfo;
    stopWatch.Start();
    // A faster player covers the same ground in less time. With a rate of 1.25, the speed is about
    // 5.47 and the moving window shrinks from 0.4 to 0.32 seconds, which is 1.75 units either way.
    float rate =
        1 + owner.GetStatDetail(TypeDesign::CharacterStatDetailType::BasketBall_Dribble_Penetration_Speed) / 100;
    timeRate = 1 / rate;
    if (owner.IsControllable()) {
      float angle = DesignManager::GetBasketBallDesign()->PenetrationAngle;
      owner.LookAt(owner.WorldInfo->RimCenterPosPlane);
      // Calculated once, so the run follows a straight line even though Execute keeps turning the
      // player's face to the rim. A left run turns the way to the rim by the negative angle, a
      // right run by the positive one.
      movingVelocity =
          Quaternion::FromEuler(0, info.IsLeft ? -angle : angle, 0) * owner.WayToRim().Normalized() * (rate * speed);
    }
    owner.Movement().ChangeLayerIgnore();
    owner.AnimatePenetrationMove(info.IsPostup, info.IsLeft);
    owner.SetAnimateSpeed(rate);
  }

  void Execute(Machine& owner) override {
    constexpr float start = 0.2f, stop = 0.6f, end = 0.8f;
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable() && time >= start * timeRate && time <= stop * timeRate) {
      owner.Movement().MovePhysicsByVelocity(movingVelocity, false, 1);
      owner.LookAt(owner.WorldInfo->RimCenterPosPlane);
    }
    // This moment is measured on the engine's clock and not on the stopwatch. Until then the
    // player stays on the ignoring layer and no collision is looked for.
    if (float(Engine::Clock::Current().Time()) >= owner.PenetrationMoveInfo.CollisionTimeSec) {
      owner.Movement().RecoverLayer();
      // If a collision is found, the call ends here, so that the return to idle below can't follow
      // it.
      if (WorldObjectBasketBall::IsHeard() && Machine::DetectCollision(owner, true)) return;
    }
    if (owner.PenetrationMoveInfo.IsSetResponse && time >= end * timeRate) owner.Idle(true, false);
  }

  void Exit(Machine& owner) override {
    // Repeated here because the run may end before the collision time is reached.
    owner.Movement().RecoverLayer();
    owner.TimerPenetration.SetRemainingTimeSec(CoolTime);
    // The rate was set for this run only and would otherwise speed up the animations that follow.
    owner.SetAnimateSpeed(1);
  }

 private:
  Vector3 movingVelocity;
  float timeRate = 1;
};

// A defender loses their balance. With `IsStrong`, they fall to the floor, otherwise they stumble to the side.
class StateAnkleBreak : public PlayerState {
 public:
  StateAnkleBreak() : PlayerState(AnkleBreak) {}

  void Enter(Machine& owner) override {
    constexpr float stumble = 1.25f;
    auto& info = owner.AnkleBreakInfo;
    stopWatch.Start();
    if (owner.IsControllable()) {
      // Taken from the rotation before it is set below, and flattened so that the stumble stays
      // level.
      Vector3 right = Tavi::ValueEx::SetZeroY(owner.Object().Rotation() * Vector3{1, 0, 0}).Normalized();
      // A fall gets a zero velocity, which Execute takes as the sign not to move. A stumble covers
      // about one unit: 1.25 per second for 0.8 seconds.
      moveVelocity = info.IsStrong ? Vector3() : right * (info.IsLeft ? -stumble : stumble);
      PacketHandlerWorld::BasketballAnkleBreakClientNotify(info);
    }
    if (!info.IsStrong) owner.Movement().ChangeLayerIgnore();
    owner.Object().SetRotation(Quaternion::FromEuler(0, info.Angle, 0));
    owner.AnimateAnkleBreak(info.IsStrong, info.IsLeft);
  }

  void Execute(Machine& owner) override {
    constexpr float strong = 2, weak = 0.8f;
    if (stopWatch.DeltaTime() >= (owner.AnkleBreakInfo.IsStrong ? strong : weak)) return owner.Idle(true, false);
    if (owner.IsControllable() && moveVelocity != Vector3())
      owner.Movement().MovePhysicsByVelocity(moveVelocity, false, 1);
  }

  // Also runs after a fall, for which Enter has left the layer alone.
  void Exit(Machine& owner) override { owner.Movement().RecoverLayer(); }

 private:
  Vector3 moveVelocity;
};

}  // namespace

void AddPenetrationStates(BasketBallCharacterStateMachine& machine) {
  AddStates<StatePenetration, StatePenetrationMove, StateAnkleBreak>(machine);
}

}  // namespace Game
