/*
 * Moves the ball in each of its five states: held, shot, at the rim, loose and passed. Shots and
 * loose balls are calculated from the start of a flight and the time since, while a pass is
 * steered anew in each frame. A shot that arrives calls Rim, which reads the same ShootInfo and
 * later calls Loose with the free velocity in it. The states take their input from the info
 * structs on the ball, so these must be filled before Enter runs. Each state is one object that is
 * used again for later plays, so Enter has to reset what it keeps.
 */
#include <algorithm>
#include <cmath>

#include "core/constant.h"
#include "core/math_physics.h"
#include "core/value_ex.h"
#include "engine/bodies/collider_base.h"
#include "engine/bodies/physics.h"
#include "engine/clock.h"
#include "engine/layers.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"

namespace Game {

using Engine::Vector3;
using Packet::BasketballPose;
using Tavi::MathPhysics::CalculatePosition;
using Tavi::ValueEx::SetY, Tavi::ValueEx::SetZeroY;
using Ball = BasketBallBallStateMachine;
using enum BasketBallBallStateType;

namespace {

// The holder starts to dribble when they walk.
class StateOwned : public Ball::StateBase {
 public:
  StateOwned() : StateBase(Owned, false) {}
  // Without this, the first frame would compare the holder's position with one from an earlier
  // possession, and could start a dribble although they stand still.
  void Enter(Ball&) override { lastPosition.reset(); }
  void Execute(Ball& ball) override {
    auto* holder = ball.LastOwnedCharacter.Get();
    // Only the client that controls the holder decides this. PoseChange then tells the others.
    if (!holder || !holder->IsControllable() || !holder->Is(BasketBallCharacterStateType::Idle) ||
        holder->Pose != BasketballPose::TripleThreat)
      return;
    Vector3 position = holder->PlanePosition();
    // After this change the pose is no longer TripleThreat, so the check above ends the later
    // calls.
    if (lastPosition && *lastPosition != position) holder->PoseChange(BasketballPose::Dribble);
    lastPosition = position;
  }

 private:
  std::optional<Vector3> lastPosition;
};

// A flight through the air, calculated from its start.
struct Flight {
  Vector3 start, velocity, acceleration;
  Vector3 At(float time) const { return start + CalculatePosition(velocity, acceleration, time); }
};

class StateShoot : public Ball::StateBase {
 public:
  StateShoot() : StateBase(Shoot, false) {}
  void Enter(Ball& ball) override {
    // The flight below starts from the ball's position, so the ball has to leave the hand first.
    ball.Discard();
    stopWatch.Start();
    auto& shot = ball.ShootInfo;
    end = ball.WorldInfo->RimCenter->Position() + shot.GoalDesign->RimPositionOffset();
    isAttackOver = false;
    // The callback writes to this object, so Exit disposes of the subscription. Otherwise, a
    // refresh during a later state would still set the flag.
    attack = ball.WorldInfo->World->RefreshTimerAttack().Subscribe([this](auto&) { isAttackOver = true; });
    flight = {ball.Object().Position(), {}, {0, ball.WorldInfo->GravityShoot, 0}};
    // Solves end = start + v * T + a * T * T / 2 for v, so that the ball is at `end` after exactly
    // T seconds. To rise 1 m in 1 s against a gravity of -9.8, it needs 1 + 4.9 = 5.9 m/s upwards.
    if (IsFlying(shot.TimeSecToRim))
      flight.velocity = (end - flight.start) / shot.TimeSecToRim - flight.acceleration * (shot.TimeSecToRim / 2);
    ball.EnableTrail(true);
  }
  void Execute(Ball& ball) override {
    float time = stopWatch.DeltaTime(), whole = ball.ShootInfo.TimeSecToRim;
    bool flies = IsFlying(whole) && time < whole;
    // A frame rarely falls exactly on the arrival. If the flight takes 1 s and this frame comes at
    // 1.02 s, the ball is put on `end`, not on a point behind it.
    ball.Object().SetPosition(flies ? flight.At(time) : end);
    if (flies) return;
    // On a slow connection, the next attack may have begun before the ball arrives here. Its clock must run on.
    if (!isAttackOver) ball.WorldInfo->World->AttackTimeStop();
    ball.Rim();
  }
  void Exit(Ball& ball) override {
    attack.Dispose();
    ball.EnableTrail(false);
  }
  std::optional<Vector3> CalculatePredictedPosition(const Ball&, float deltaTime) const override {
    return flight.At(stopWatch.DeltaTime() + deltaTime);
  }

 private:
  // A shot without speed would never arrive, so it is at the rim at once.
  static bool IsFlying(float time) { return time > 0 && std::isfinite(time); }

  Tavi::StopWatch stopWatch{false};
  Flight flight;
  Vector3 end;
  Engine::SerialSubscription attack;
  bool isAttackOver = false;  // the attack ended while the ball was in the air
};

// The number of the net's animation. Looking from the rim to the court, the ball comes from the right (1), from the
// left (2) or from behind (3).
int CleanVariant(const Ball& ball) {
  // In degrees, to both sides of the world's forward axis. That axis stands for the way from the
  // rim to the court, so the result only fits a rim that faces along it. This limit is tested
  // before the sign: -40 gives 2, but -120 gives 3.
  constexpr float side = 105;
  Vector3 way = SetZeroY(ball.ShootInfo.ShooterPosition) - ball.WorldInfo->RimCenterPosPlane;
  float angle = Engine::SignedAngle(Vector3::Forward(), way, Vector3::Up());
  return std::abs(angle) > side ? 3 : angle < 0 ? 2 : 1;
}

// Keeps the ball on the animated rim for the goal's RimBoundTime, and then lets it go with the
// shot's FreeVelocity. Execute doesn't move the ball, because its parent does.
class StateRim : public Ball::StateBase {
 public:
  StateRim() : StateBase(Rim, false) {}
  void Enter(Ball& ball) override {
    stopWatch.Start();
    ball.Discard();
    Animate(ball);
    // Such a goal never goes to the pivot: the ball gets loose while Enter still runs. The
    // animation is triggered before this check, so that the net moves for these shots, too.
    if (ball.ShootInfo.GoalDesign->RimBoundTime <= 0) return Leave(ball);
    auto& object = ball.Object();
    object.SetParent(ball.WorldInfo->RimAnimatorBallPivot, false);
    object.SetLocalPosition({});
    object.SetLocalRotation({});
    object.SetLocalScale({1, 1, 1});
    ball.EnableTrail(true);
  }
  void Execute(Ball& ball) override {
    if (stopWatch.DeltaTime() >= ball.ShootInfo.GoalDesign->RimBoundTime) Leave(ball);
  }
  void Exit(Ball& ball) override { ball.EnableTrail(false); }
  std::optional<Vector3> CalculatePredictedPosition(const Ball& ball, float) const override {
    // The path on the rim belongs to an animation and can't be calculated, so this is a fixed
    // point above the rim, whatever the time.
    return ball.WorldInfo->RimCenter->Position() + Vector3::Up();
  }

 private:
  static void Animate(Ball& ball) {
    auto& goal = *ball.ShootInfo.GoalDesign;
    auto* rim = ball.WorldInfo->RimAnimator.Get();
    // Without an animator, only the animation is lost. The shot still goes on to Leave.
    if (!rim) return;
    if (goal.IsClean()) {
      rim->SetTrigger(Engine::IdOf("Clean"));
      rim->SetInteger(Engine::IdOf("Value"), CleanVariant(ball));
    } else if (goal.RimBoundAnimationId > 0) {
      rim->SetTrigger(Engine::IdOf("Bound"));
      rim->Override("hoop_placeholder", ball.WorldInfo->World->GetRimBoundAnimation(goal.RimBoundAnimationId));
    }
  }
  static void Leave(Ball& ball) {
    // A copy, so that the lines after Loose still read this shot, whatever the change of state
    // does to the ball.
    auto shot = ball.ShootInfo;
    // Must come before Loose, as the pivot would go on moving a ball that is still its child.
    ball.Object().SetParent(nullptr);
    ball.Loose(shot.FreeVelocity, shot.GoalDesign->Success);
    if (shot.GoalDesign->Success && shot.ShootDesign->ShootType != TypeDesign::BasketBallShootType::Dunk)
      ball.WorldInfo->World->SFX(BasketBallSFX::GoalIn);
  }

  Tavi::StopWatch stopWatch{false};
};

// The ball bounces until somebody takes it. Each bounce begins a new flight.
class StateLoose : public Ball::StateBase {
 public:
  StateLoose() : StateBase(Loose, true) {}
  void Enter(Ball& ball) override {
    ball.Discard();
    Vector3 position = ball.Object().Position();
    // The floor is at height 0, and a resting ball has its centre at Radius. A ball let go at 0.05
    // starts at 0.119, not inside the floor.
    position.y = std::max(position.y, Ball::Radius);
    Begin(ball, position, ball.LooseInfo.Velocity);
    checkOverlapWall = true;
    if (!ball.LooseInfo.IsGoalIn) ball.Blink(true);
    ball.EnableTrail(true);
  }
  void Execute(Ball& ball) override {
    if (stopWatch.DeltaTime() >= time)
      Bounce(ball);
    else
      ball.Object().SetPosition(flight.At(stopWatch.DeltaTime()));
    // At the first touch of a wall, the ball loses all its speed and drops from where it is. This
    // happens once for each loose ball. If it were repeated, the ball would lose its falling speed
    // in each step as long as it is near the wall.
    if (checkOverlapWall && TouchesWall(ball)) {
      checkOverlapWall = false;
      Begin(ball, ball.Object().Position(), {});
    }
  }
  void Exit(Ball& ball) override {
    ball.Blink(false);
    ball.EnableTrail(false);
  }
  std::optional<Vector3> CalculatePredictedPosition(const Ball&, float deltaTime) const override {
    return flight.At(stopWatch.DeltaTime() + deltaTime);
  }

 private:
  // Starts a new flight. The clock and the flight must change together, because positions are
  // calculated from both, and `time` comes last because it is derived from the flight.
  void Begin(Ball& ball, const Vector3& start, const Vector3& velocity) {
    stopWatch.Start();
    flight = {start, velocity, {0, ball.WorldInfo->GravityDefault, 0}};
    ball.Object().SetPosition(start);
    time = TimeToGround();
  }
  float TimeToGround() const {
    // The way down to the resting height, as a negative number: -2 for a start 2 m above it. A
    // start at or below that height gives 0.
    float fall = -std::max(flight.start.y - Ball::Radius, 0.f);
    float found = Tavi::MathPhysics::CalculateTime(flight.velocity.y, flight.acceleration.y, fall, true);
    return found > 0 ? found : 0;  // NaN becomes 0, too
  }
  void Bounce(Ball& ball) {
    constexpr float audible = 0.1f;
    // Shorter flights end without a sound. Otherwise, the last tiny bounces would become a rattle.
    if (time > audible) ball.WorldInfo->World->SFX(BasketBallSFX::BallBound);
    ball.Blink(false);
    ball.IsEnableCatchLoose = true;
    // The speed at the moment of contact. After 0.5 s of falling from rest at -9.8, its y is -4.9.
    // Turned upwards and multiplied by a ratio of 0.7, it leaves the floor at 3.43 m/s. This line
    // and the next need the old velocity, so they come before it is replaced.
    Vector3 contact = flight.velocity + flight.acceleration * time;
    flight.start = SetY(flight.At(time), Ball::Radius);
    // Once bounces take less than a physics step, each step ends here, and the ball lies still on the floor.
    ball.Object().SetPosition(flight.start);
    contact.y = -contact.y;
    flight.velocity = contact * ball.WorldInfo->GroundBreakRatio;
    stopWatch.Add(time);  // the rest of the step belongs to the next bounce
    // Comes last, since the lines above need the length of the flight that has just ended.
    time = TimeToGround();
  }
  static bool TouchesWall(const Ball& ball) {
    // Twice the ball's Radius, so a wall counts as touched shortly before the ball's surface
    // reaches it.
    constexpr float probe = 0.238f;
    constexpr std::size_t limit = 5;
    auto near = Engine::Physics::World().OverlapSphere(ball.Object().Position(), probe,
                                                       {.layers = Engine::Layers::Current().Bit("Default")}, limit);
    return std::ranges::any_of(near, [](const Engine::Collider* each) {
      auto* collider = Engine::Physics::ComponentOf(*each);
      // Other objects share the layer, so only the tag tells a wall from them.
      return collider && collider->Object().Tag() == Tavi::Constant::Tag::BasketBallWall;
    });
  }

  Tavi::StopWatchPhysics stopWatch;
  Flight flight;
  float time = 0;  // how long the flight takes, in seconds
  bool checkOverlapWall = false;
};

// The ball follows the receiver, wherever they run. A pass over heads rises as long as it can be intercepted, and then
// comes down to the receiver.
class StatePass : public Ball::StateBase {
 public:
  StatePass() : StateBase(Pass, false) {}
  void Enter(Ball& ball) override {
    constexpr float top = 3, unstableHeight = 3.2f;
    ball.Discard();
    auto& pass = ball.PassInfo;
    float height = ball.Object().Position().y, left = pass.TimerInterceptable.RemainingSec();
    // A chest pass keeps the height at which it left the hand. Only the others use the fields
    // below.
    isOver = !TypeDesign::IsChestPass(pass.PassType);
    destinationHeight = TypeDesign::IsOverUnstablePassReceive(pass.ReceiveType) ? unstableHeight : height;
    // The ball slows down evenly and stops rising at `top` when the time runs out. From a height
    // of 1 with 0.5 s left, it starts at 2 * 2 / 0.5 = 8 m/s and changes by -16 m/s each second,
    // which makes 4 - 2 = 2 m. Without time left, both values are 0, and Rise goes straight to the
    // descent.
    speedY = left > 0 ? 2 * (top - height) / left : 0;
    accelerationY = left > 0 ? -speedY / left : 0;
    // Predictions made before the first Execute must not use the velocity of the previous pass.
    ball.Velocity = {};
  }
  void Execute(Ball& ball) override {
    float frame = Engine::Clock::Current().DeltaTime(), speed = ball.PassInfo.PassSpeedPlane;
    // Without a receiver there is no direction, and a frame of 0 would be a division by zero
    // below.
    if (!ball.PassInfo.ReceiverCharacter || frame <= 0) return;
    Vector3 before = ball.Object().Position();
    Vector3 way = ball.PassInfo.ReceiverCharacter->PlanePosition() - SetZeroY(before);
    // The ball stops at the receiver. In the long frames of a slow phone, it would otherwise fly past them again and
    // again.
    float seconds = speed > 0 ? std::min(frame, way.Length() / speed) : frame;
    // With 10 m/s, a frame of 0.1 s and 0.5 m to go, `seconds` is 0.05 and the step is 0.5 m.
    // Nothing here ends the pass: the ball stays with the receiver until a call from outside
    // changes its state.
    Vector3 step = way.Normalized() * (speed * seconds);
    step.y = isOver ? Rise(ball, before.y, way.Length(), seconds) : 0;
    ball.Object().SetPosition(before + step);
    // Divided by the whole frame, not by `seconds`, so this is the speed at which the ball really
    // moved: 5 m/s in the example above.
    ball.Velocity = step / frame;
  }
  std::optional<Vector3> CalculatePredictedPosition(const Ball& ball, float deltaTime) const override {
    // The height is dropped, unlike in the predictions for a shot or a loose ball. The result is a
    // point on the floor.
    return SetZeroY(ball.Object().Position()) + SetZeroY(ball.Velocity) * deltaTime;
  }

 private:
  float Rise(const Ball& ball, float height, float distance, float seconds) {
    if (!ball.PassInfo.TimerInterceptable.IsExpired()) {
      float rise = speedY * seconds;
      speedY += accelerationY * seconds;
      return rise;
    }
    float speed = ball.PassInfo.PassSpeedPlane;
    // Calculated again in each frame from what is left, so the height still fits when the receiver
    // runs. From 3 down to 1 with 5 m to go at 10 m/s, there is 0.5 s left, which makes -4 m/s. At
    // the receiver, the distance is 0 and the height stays.
    speedY = speed > 0 && distance > 0 ? (destinationHeight - height) / (distance / speed) : 0;
    return speedY * seconds;
  }

  bool isOver = false;
  float destinationHeight = 0, speedY = 0, accelerationY = 0;
};

}  // namespace

// The ball owns the states from here on. A new BasketBallBallStateType needs its own line here.
void AddBallStates(Ball& ball) {
  ball.Register(std::make_unique<StateOwned>());
  ball.Register(std::make_unique<StateShoot>());
  ball.Register(std::make_unique<StateLoose>());
  ball.Register(std::make_unique<StateRim>());
  ball.Register(std::make_unique<StatePass>());
}

}  // namespace Game
