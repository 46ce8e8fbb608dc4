// The states of a shot: the start, which may still turn out to be a fake; the jump, in which the ball is released; and
// the reaction to a block.
#include <cmath>

#include "core/camera_extensions.h"
#include "core/virtual_camera_manager.h"
#include "engine/clock.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"

namespace Game {

using Engine::Vector3;
using Packet::BasketballMarkTypeEnum, Packet::BasketballPose;
using Tavi::VirtualCameraManager, Tavi::VirtualCameraType;
using enum BasketBallCharacterStateType;
using BlockReaction = TypeDesign::BasketBallBlockReactionType;
using IconType = BasketBallMarker::IconType;
using StealTiming = TypeDesign::BasketBallStealTiming;

namespace {

// ---------- the cameras of dunks, for the one who dunks here ----------

bool IsDunk(const BasketBallCharacterStateMachine& owner) {
  return owner.ShootInfo.ShootDesign->ShootType == TypeDesign::BasketBallShootType::Dunk;
}
bool LooksThrough(VirtualCameraType type) {
  auto* current = VirtualCameraManager::Instance().Current();
  return current && current->Type == type;
}

class ShootState : public PlayerState {
 protected:
  using PlayerState::PlayerState;
  static void LeaveCamera(const Machine& owner, VirtualCameraType type) {
    if (IsPlayer(owner) && LooksThrough(type)) VirtualCameraManager::Instance().Navigate(VirtualCameraType::Default);
  }
};

// The shooter's angle around the rim, in whole degrees. Halves are rounded to the even neighbour.
int AngleAboutRim(const Vector3& fromRim) {
  float angle = Engine::Angle(fromRim, {1, 0, 0});
  return int(std::nearbyint(fromRim.z >= 0 ? -angle : angle));
}

class StateShootPhase1 : public ShootState {
 public:
  StateShootPhase1() : ShootState(ShootPhase1) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    fakeExitTime.reset();
    if (owner.IsControllable()) Request(owner);
    owner.LookAt(owner.WorldInfo->RimCenterPosPlane);
    owner.SetStealTiming(StealTiming::Normal);
    if (owner.ShootInfo.ShootDesign->UseFake)
      owner.AnimateShootPhase1();
    else
      owner.ChangeState(ShootPhase2);
    EffectDunk(owner);
  }

  void Execute(Machine& owner) override {
    constexpr float decision = 0.2f, gather = 0.3f, fakeExit = 0.3f, patience = 1;
    float time = stopWatch.DeltaTime();
    if (time >= decision && owner.IsControllable()) owner.ShootFake(false);
    // If the shooter's phone falls asleep or loses its connection, nobody hears whether this is a fake. The server
    // counts it as a shot.
    bool isUndecided = !owner.IsControllable() && !owner.ShootFakeInfo.IsSetResponse;
    if (time >= patience && isUndecided) owner.ShootFakeInfo.Set(owner.UserIndex(), false);
    if (!owner.ShootInfo.IsSetResponse || !owner.ShootFakeInfo.IsSetResponse) return;
    if (owner.Pose == BasketballPose::Dribble) owner.PoseChange(BasketballPose::Pivot);
    if (fakeExitTime) {
      if (time >= *fakeExitTime) owner.Idle(true, false);
    } else if (time >= gather && !owner.ShootFakeInfo.IsFake) {
      owner.ChangeState(ShootPhase2);
    } else if (time >= gather) {
      owner.AnimateShootFakeExit();
      owner.SetStealTiming(StealTiming::ShootFakeExit);
      fakeExitTime = time + fakeExit;
    }
  }

  void Exit(Machine& owner) override { owner.SetStealTiming(StealTiming::None); }

 private:
  static void Request(Machine& owner) {
    Vector3 place = owner.PlanePosition(), rim = owner.WorldInfo->RimCenterPosPlane;
    owner.ShootInfo.SetRequest(AngleAboutRim(place - rim), Machine::CalculateShootTimeToRim(owner), place,
                               owner.ShootInfo.ShootDesign->GenerateMoveInfo(place, Target(owner), false));
    if (!owner.IsSimulator) PacketHandlerWorld::BasketballShootClientNotify(owner.ShootInfo);
  }

  // What the shooter runs towards, until they are `MoveDistanceToRim` away from it. This is the rim, except for two
  // shooters who would fly through the hoop: one who stands nearer to it steps back, and one who dunks from behind the
  // rim runs through beneath it, to a place diagonally in front.
  static Vector3 Target(const Machine& owner) {
    Vector3 place = owner.PlanePosition(), rim = owner.WorldInfo->RimCenterPosPlane, way = place - rim;
    auto& hoop = *owner.WorldInfo->RimCenter;
    float distance = owner.ShootInfo.ShootDesign->MoveDistanceToRim;
    bool isBehind = IsDunk(owner) && Dot(way, hoop.Forward()) < 0;
    if (!isBehind && way.Length() >= distance) return rim;
    if (isBehind) way = hoop.Forward() + (Dot(way, hoop.Right()) < 0 ? -hoop.Right() : hoop.Right());
    Vector3 end = rim + way.Normalized() * distance;
    return end + (end - place).Normalized() * distance;
  }

  static void EffectDunk(const Machine& owner) {
    if (!IsPlayer(owner) || !IsDunk(owner) || !LooksThrough(VirtualCameraType::Default)) return;
    auto* camera = VirtualCameraManager::Instance().Navigate(VirtualCameraType::BasketBallDunk);
    if (!camera) return;
    Vector3 place = camera->Object().Position();
    camera->Object().SetPosition({owner.Position().x, place.y, place.z});
  }

  std::optional<float> fakeExitTime;  // when the fake ends; empty until its last clip begins
};

class StateShootPhase2 : public ShootState {
 public:
  StateShootPhase2() : ShootState(ShootPhase2) {}

  void Enter(Machine& owner) override {
    constexpr float gathered = 0.3f;
    auto& shot = *owner.ShootInfo.ShootDesign;
    stopWatch.Start();
    if (shot.UseFake) stopWatch.Add(-gathered);
    isReleased = isShownMarker = false;
    moveInfoInLanding = shot.GenerateMoveInfo(owner.PlanePosition(), owner.WorldInfo->RimCenterPosPlane, true);
    bool pushesOthers = shot.IsPushingOtherCharacter() && !IsPlayer(owner) && !owner.IsSimulator;
    if (owner.ShootInfo.MoveInfo.velocity != Vector3() && !pushesOthers) owner.Movement().ChangeLayerIgnore();
    owner.AnimateShootPhase2();
  }

  void Execute(Machine& owner) override {
    auto& info = owner.ShootInfo;
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable()) Move(owner, time);
    if (!info.IsSetResponse) return;
    ShowMark(owner);
    if (owner.Pose == BasketballPose::Dribble) owner.PoseChange(BasketballPose::Pivot);
    bool isHit = info.IsBlocked && float(Engine::Clock::Current().Time()) >= info.BlockHitTimeSec;
    if (isHit && info.ShootDesign->BlockReaction == BlockReaction::Dunk) return owner.ChangeState(ShootBlocked);
    if (!isReleased) {
      // Other shots fly longer here, to arrive at the same time as on other clients. A dunk can't, so it stays in the
      // hand.
      bool isDue = time >= info.ShootDesign->ReleaseTimeSec;
      if (isDue && (!IsDunk(owner) || TimeToRim(owner) <= info.TimeSecToRim)) Release(owner);
    } else if (time >= info.ShootDesign->LandingTimeSec) {
      LeaveCamera(owner, VirtualCameraType::BasketBallDunk);
      if (info.IsBlocked && info.ShootDesign->BlockReaction == BlockReaction::Jump)
        owner.ChangeState(ShootBlocked);
      else
        owner.Idle(true, false);
    }
  }

  void Exit(Machine& owner) override {
    owner.Movement().RecoverLayer();
    LeaveCamera(owner, VirtualCameraType::BasketBallDunk);
  }

 private:
  void Move(Machine& owner, float time) const {
    auto& shot = *owner.ShootInfo.ShootDesign;
    auto& move = time <= shot.ReleaseTimeSec ? owner.ShootInfo.MoveInfo : moveInfoInLanding;
    if (Holds(move, time)) owner.Movement().MovePhysicsByVelocity(move.velocity, false, 1);
    if (shot.IsLookedRim) owner.LookAt(owner.WorldInfo->RimCenterPosPlane);
  }

  void ShowMark(const Machine& owner) {
    if (std::exchange(isShownMarker, true)) return;
    auto mark = owner.ShootInfo.MarkType;
    ShowIcon(owner, mark == BasketballMarkTypeEnum::Tight   ? IconType::MarkTight
                    : mark == BasketballMarkTypeEnum::Close ? IconType::MarkClose
                                                            : IconType::NoMark);
  }

  // How many seconds the ball must fly to meet the rim, or a blocking hand, at the same time on all clients.
  static float TimeToRim(const Machine& owner) {
    auto& info = owner.ShootInfo;
    return info.TimeSecToRim + std::max(info.AheadOfOthers(info.ShootDesign->ReleaseTimeSec), -info.TimeSecToRim / 2);
  }

  void Release(Machine& owner) {
    auto& info = owner.ShootInfo;
    auto& ball = *owner.WorldInfo->Ball;
    isReleased = true;
    if (ball.IsOwned(owner))
      ball.Shoot(owner.Position(), info.ShootDesign, info.GoalDesign, TimeToRim(owner), info.FreeVelocity);
    if (!IsPlayer(owner) && IsDunk(owner)) ShakeCamera();
  }

  // Called when another player dunks.
  static void ShakeCamera() {
    auto* info = VirtualCameraManager::Instance().GetVirtualCameraInfo(VirtualCameraType::Default);
    auto* noise = info && info->Camera ? info->Camera->Object().Get<Tavi::VirtualCameraNoiseControl>() : nullptr;
    if (noise) noise->Execute();
  }

  bool isReleased = false, isShownMarker = false;
  MoveInfo moveInfoInLanding;
};

class StateShootBlocked : public ShootState {
 public:
  StateShootBlocked() : ShootState(ShootBlocked) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    owner.AnimateShootBlocked();
    if (Reaction(owner) != BlockReaction::Dunk) return;
    owner.Movement().ChangeLayerIgnore();
    if (IsPlayer(owner)) VirtualCameraManager::Instance().Navigate(VirtualCameraType::BasketBallDunkBlocked);
  }

  void Execute(Machine& owner) override {
    constexpr float pushed = 0.6f, speed = 2.5f;
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable() && Reaction(owner) == BlockReaction::Dunk && time <= pushed)
      owner.Movement().MovePhysicsByVelocity(owner.Object().Forward() * -speed, false, 1);
    if (time >= EndTimeSec(Reaction(owner))) owner.Idle(true, false);
  }

  // The player may also leave this state early, when they get a pass. They couldn't play with the camera of a blocked
  // dunk.
  void Exit(Machine& owner) override {
    owner.Movement().RecoverLayer();
    LeaveCamera(owner, VirtualCameraType::BasketBallDunkBlocked);
  }

 private:
  static BlockReaction Reaction(const Machine& owner) { return owner.ShootInfo.ShootDesign->BlockReaction; }
  static float EndTimeSec(BlockReaction reaction) {
    return reaction == BlockReaction::Jump ? 1.f : reaction == BlockReaction::Dunk ? 1.1f : 0;
  }
};

}  // namespace

void AddShootStates(BasketBallCharacterStateMachine& machine) {
  AddStates<StateShootPhase1, StateShootPhase2, StateShootBlocked>(machine);
}

}  // namespace Game
