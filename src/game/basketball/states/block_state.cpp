/*
 * Runs a player's block, from the jump to the hit on the ball. On entry, a controllable player
 * looks for the shooter, works out from distance, angles and timing whether the ball can be
 * reached, and sends the result in BlockInfo. Execute then moves and turns the player, but the hit
 * waits until BlockInfo holds a response. If that reports success, the ball is put at the
 * precalculated place and flies off from there. The state's members last for one block and are
 * reset in Enter.
 */
#include "core/probability.h"
#include "core/value_ex.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_movement_default.h"

namespace Game {

using Engine::Quaternion, Engine::Vector3;
using Tavi::ValueEx::SetZeroY;
using enum BasketBallCharacterStateType;
using StatDetail = TypeDesign::CharacterStatDetailType;

namespace {

// Where the hand hits the ball, relative to a blocker who faces the shooter: right, up and ahead.
constexpr Vector3 BallBoneOffset(bool isLow, bool isStrong) {
  if (isLow) return isStrong ? Vector3{0.1609f, 2.3435f, 0.0378f} : Vector3{-0.0433f, 2.4497f, 0.2105f};
  return isStrong ? Vector3{-0.0477f, 3.1181f, 0.0611f} : Vector3{-0.041f, 3.092f, 0.346f};
}

// How the blocker and the shooter stand to each other, and how long ago the shot began.
struct Reach {
  // The shooter must have a shot design. angleOffRim is measured at the shooter, between the
  // blocker and the rim: it is 0 when the blocker stands right in between.
  Reach(const BasketBallCharacterStateMachine& blocker, const BasketBallCharacterStateMachine& shooter)
      : shot(*shooter.ShootInfo.ShootDesign),
        toShooter(shooter.PlanePosition() - blocker.PlanePosition()),
        distance(toShooter.Length()),
        angle(Engine::Angle(toShooter, SetZeroY(blocker.Object().Forward()))),
        angleOffRim(Engine::Angle(-toShooter, blocker.WorldInfo->RimCenterPosPlane - shooter.PlanePosition())),
        timeAfterShoot(float(Engine::Clock::Current().Time()) - shooter.ShootInfo.ShootTimeSec) {}

  // A reference, so a Reach is only for use while the shooter's design stays in place.
  const BasketBallShootDesign& shot;
  // Members are initialized in the order of declaration, and distance and the angles are computed
  // from this one, so it has to stay before them.
  Vector3 toShooter;
  float distance, angle, angleOffRim, timeAfterShoot;
};

bool IsInBlockableArea(const BasketBallCharacterStateMachine& blocker, const Reach& reach) {
  // Both angles are full widths, hence the halves: a stat of 90 allows 45 degrees to each side.
  return reach.distance <= blocker.GetStatDetail(StatDetail::BasketBall_Blocking_Distance) &&
         reach.angle <= blocker.GetStatDetail(StatDetail::BasketBall_Blocking_Angle) / 2 &&
         reach.angleOffRim <= reach.shot.BlockAngle / 2;
}

bool IsBlockableTime(const BasketBallCharacterStateMachine& blocker, const Reach& reach) {
  // Checks whether two time spans overlap, both counted from now. If a shot can be blocked from
  // 0.2 to 0.8 seconds and began 0.3 seconds ago, -0.1 to 0.5 remains. A blocker with 0.1 to 0.4
  // fits; after 0.75 seconds, only 0.05 would be left, which is too late.
  return blocker.GetStatDetail(StatDetail::BasketBall_Blocking_Time_Begin) <=
             reach.shot.BlockEndTimeSec - reach.timeAfterShoot &&
         blocker.GetStatDetail(StatDetail::BasketBall_Blocking_Time_End) >=
             reach.shot.BlockBeginTimeSec - reach.timeAfterShoot;
}

bool IsBlockStrong(const BasketBallCharacterStateMachine& blocker, const Reach& reach) {
  if (reach.distance > blocker.GetStatDetail(StatDetail::BasketBall_Blocking_Distance)) return false;
  // A shot with UseHighStrongBlock needs no draw. IsLow is false for the same shots, so the two
  // together give the high strong block.
  return reach.shot.UseHighStrongBlock() ||
         Tavi::ProbabilityFloat{blocker.GetStatDetail(StatDetail::BasketBall_Blocking_Strong) / 100}.Generate();
}

bool IsLow(const BasketBallCharacterStateMachine& blocker, const Reach& reach) {
  return !reach.shot.UseHighStrongBlock() &&
         reach.angle <= blocker.GetStatDetail(StatDetail::BasketBall_Blocking_Angle) &&
         reach.distance <= DesignManager::GetBasketBallDesign()->BlockLowDistanceMax;
}

// Whether the hit falls into the part of the shot in which the blocker may move to the ball.
bool IsBlockMovableTime(const Reach& reach) {
  // Converts the moment of the hit to the time since the shot began, which the limits of the shot
  // refer to.
  float hit = DesignManager::GetBasketBallDesign()->BlockHitTimeSec + reach.timeAfterShoot;
  return hit >= reach.shot.BlockMovableBeginTimeSec && hit <= reach.shot.BlockMovableEndTimeSec;
}

// Where the ball will be when it is hit, whether it is in the air already or still in the shooter's hands.
std::optional<Vector3> CalculatePredictedBallPos(const BasketBallCharacterStateMachine& shooter, float timeAfterShoot) {
  constexpr float armLength = 0.6f;
  float delay = DesignManager::GetBasketBallDesign()->BlockHitTimeSec;
  auto& ball = *shooter.WorldInfo->Ball;
  // A ball in the air knows its own path. The rest of the function estimates the path of a shot
  // that hasn't been released.
  if (ball.Is(BasketBallBallStateType::Shoot)) return ball.CalculatePredictedPosition(delay);
  if (!shooter.IsShooting(true)) {
    Engine::Log::Error("BasketBallCharacterStateBlock.CalculatePredictedBallPos: ball position is null");
    return std::nullopt;
  }
  // The hands move with the shooter until the hit, the release or the end of the move, whichever
  // is first. With a start at 0.1, a stop at 0.6, the release at 0.5 and the hit at 0.4 seconds,
  // that is 0.3 seconds of movement.
  auto& info = shooter.ShootInfo;
  auto& move = info.MoveInfo;
  float hit = timeAfterShoot + delay, release = info.ShootDesign->ReleaseTimeSec;
  Vector3 rim = shooter.WorldInfo->RimCenterPosPlane;
  Vector3 hands =
      info.Position + move.velocity * std::max(std::min({hit, release, move.stopTime}) - move.startTime, 0.f);
  hands += (rim - hands).Normalized() * armLength;
  // The share of the flight that is done at the hit. With the release at 0.5, the hit at 0.7 and a
  // flight of 0.8 seconds, it is 0.25. A hit before the release gives 0, and the ball stays at the
  // hands. The check avoids a division by zero.
  float flown = info.TimeSecToRim > 0 ? std::max(hit - release, 0.f) / info.TimeSecToRim : 1;
  return hands + (rim - hands) * flown;
}

class StateBlock : public PlayerState {
 public:
  StateBlock() : PlayerState(Block) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    isHit = false;
    turn.reset();
    jumpVelocity = downVelocity = {};
    // Has to come before the animation, which reads the strength and height that Request writes.
    // For other players, BlockInfo must be filled before this state begins.
    if (owner.IsControllable()) Request(owner);
    owner.Movement().ChangeLayerIgnore();
    owner.AnimateBlock(owner.BlockInfo.IsStrong, owner.BlockInfo.IsLow);
  }

  void Execute(Machine& owner) override {
    constexpr float end = 1;
    auto design = DesignManager::GetBasketBallDesign();
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable()) Move(owner, *design, time);
    // The mark lasts for the first part of the block and is then dropped.
    if (time < design->BlockKeepMarkTimeSec)
      Machine::SetDefense(owner);
    else if (owner.IsControllable())
      owner.Mark(nullptr);
    // Without a response, the block neither hits nor ends. If one arrives after the end time, the
    // hit still comes first, and the return to idle follows in a later call.
    if (!owner.BlockInfo.IsSetResponse) return;
    if (!isHit) {
      if (time >= design->BlockHitTimeSec) Hit(owner);
    } else if (time >= end) {
      owner.Idle(true, false);
    }
  }

  // Undoes the layer change from Enter.
  void Exit(Machine& owner) override { owner.Movement().RecoverLayer(); }

 private:
  static Machine* FindShooter(const Machine& owner) {
    auto& ball = *owner.WorldInfo->Ball;
    auto* last = ball.LastOwnedCharacter.Get();
    // The last owner counts as the shooter while the shot is in the air, and also before the
    // release, when they still hold the ball but are already shooting.
    bool isShot = last && (ball.Is(BasketBallBallStateType::Shoot) || (ball.IsOwned(true) && last->IsShooting(true)));
    return isShot ? last : nullptr;
  }

  void Request(Machine& owner) {
    auto& info = owner.BlockInfo;
    // Clears what the last block left, so that an old response can't trigger a hit.
    info = {};
    info.UserIndex = owner.UserIndex();
    if (auto* shooter = FindShooter(owner)) Aim(owner, *shooter);
    // Sent even if there is no shooter or the ball is out of reach; the info then keeps its
    // default values or says that the block isn't possible.
    if (!owner.IsSimulator) PacketHandlerWorld::BasketballBlockingClientNotify(info);
  }

  void Aim(Machine& owner, const Machine& shooter) {
    constexpr float turning = 3, arm = 2;
    auto& info = owner.BlockInfo;
    auto design = DesignManager::GetBasketBallDesign();
    Reach reach(owner, shooter);
    bool isInArea = IsInBlockableArea(owner, reach);
    info.IsStrong = IsBlockStrong(owner, reach);
    info.IsLow = IsLow(owner, reach);
    // A shooter farther away doesn't make the blocker turn, and the rotation stays empty.
    if (reach.distance <= turning) turn = {owner.Object().Rotation(), Towards(reach.toShooter)};
    Vector3 place = owner.PlanePosition();
    auto ball = isInArea ? CalculatePredictedBallPos(shooter, reach.timeAfterShoot) : std::nullopt;
    Vector3 way = ball ? SetZeroY(*ball) - place : Vector3();
    bool follows = IsBlockMovableTime(reach);
    // A blocker who may not move to the ball must reach it from here. Otherwise, the ball would jump to the hand.
    info.IsBlockable = isInArea && IsBlockableTime(owner, reach) && (follows || way.Length() <= arm);
    if (ball && follows) {
      // A way of 1.5 in a jump of 0.3 seconds gives a speed of 5.
      jumpVelocity = Speed(way, info.IsLow ? design->BlockLowJumpDuration() : design->BlockHighJumpDuration());
      downVelocity = Speed(way, info.IsLow ? design->BlockLowDownDuration() : design->BlockHighDownDuration());
      // The hand's place is calculated from where the blocker will be, not from where the jump
      // begins.
      place += way;
    }
    // The speeds are already set here, so a blocker with bad timing may still jump towards the
    // ball, only without a place for the hit.
    if (!info.IsBlockable) return;
    // The offset is relative to the blocker, so it is turned towards the shooter before it is
    // added.
    info.BallPosition = place + Towards(reach.toShooter) * BallBoneOffset(info.IsLow, info.IsStrong);
    info.BallVelocity = BasketBallShootDesign::GenerateBlockVelocity(reach.toShooter.Normalized(), info.IsStrong);
  }

  // If the jump takes no time in the tables, the blocker stays on the spot.
  static Vector3 Speed(const Vector3& way, float seconds) { return seconds > 0 ? way / seconds : Vector3(); }

  void Move(Machine& owner, const BasketBallDesign& design, float time) const {
    bool isLow = owner.BlockInfo.IsLow;
    MoveInfo jump{jumpVelocity, isLow ? design.BlockLowJumpTimeSecBegin : design.BlockHighJumpTimeSecBegin,
                  isLow ? design.BlockLowJumpTimeSecEnd : design.BlockHighJumpTimeSecEnd};
    MoveInfo down{downVelocity, isLow ? design.BlockLowDownTimeSecBegin : design.BlockHighDownTimeSecBegin,
                  isLow ? design.BlockLowDownTimeSecEnd : design.BlockHighDownTimeSecEnd};
    // Only one move applies at a time. If the two spans overlap, the jump comes first.
    for (auto& move : {jump, down})
      if (Holds(move, time)) {
        owner.Movement().MovePhysicsByVelocity(move.velocity, false, 1);
        break;
      }
    // The turn is complete at the moment of the hit and then holds. With a hit at 0.4 seconds, a
    // quarter is done after 0.1.
    if (turn)
      owner.Object().SetRotation(
          Engine::Slerp(turn->first, turn->second, std::min(time / design.BlockHitTimeSec, 1.f)));
  }

  void Hit(Machine& owner) {
    // Set even if the block has failed, because Execute only returns to idle after this.
    isHit = true;
    if (!owner.BlockInfo.Success) return;
    auto& ball = *owner.WorldInfo->Ball;
    auto& world = *owner.WorldInfo->World;
    world.SFX(BasketBallSFX::Block);
    if (ball.LastOwnedCharacter) world.AttackTimeResume(*ball.LastOwnedCharacter);
    ball.EnableTrail(false, true);
    // The ball is moved to the hand before it comes loose, so that it flies off from there. Place
    // and velocity both come from BlockInfo, not from the current pose.
    ball.Object().SetPosition(owner.BlockInfo.BallPosition);
    ball.Loose(owner.BlockInfo.BallVelocity, false);
    ShowIcon(owner, BasketBallMarker::IconType::Block);
    AddRecord(owner, BasketBallRecordType::Block);
  }

  bool isHit = false;
  // Start and end rotation. Empty if there is no shooter close enough.
  std::optional<std::pair<Quaternion, Quaternion>> turn;  // towards the shooter
  Vector3 jumpVelocity, downVelocity;                     // towards the ball
};

}  // namespace

// The only way in from outside, since the state class itself is local to this file.
void AddBlockState(BasketBallCharacterStateMachine& machine) { AddStates<StateBlock>(machine); }

}  // namespace Game
