// Stealing the ball from an opponent's hands, and intercepting a pass.
#include "engine/clock.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/court_reach.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"

namespace Game {

using Engine::Quaternion, Engine::Vector3;
using Packet::BasketballInterceptType;
using IconType = BasketBallMarker::IconType;

namespace {

// The ball is knocked away, from where the hand has hit it.
void KnockLoose(BasketBallBallStateMachine& ball, const Vector3& position, const Vector3& velocity) {
  ball.Discard();
  ball.Object().SetPosition(position);
  ball.Loose(velocity, false);
}

// Enter aims at the holder and sends the attempt, Execute waits for the response, and Grip then
// applies it to the ball once. The later times are scaled by `timeRate` to keep step with the
// animation: a stat of 25 gives a speed of 1.25 and a rate of 0.8, so the hand grips at 0.08 s and
// the state ends at 0.64 s.
class StateSteal : public PlayerState {
 public:
  StateSteal() : PlayerState(BasketBallCharacterStateType::Steal) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    isOver = false;
    float speed = 1 + owner.GetStatDetail(TypeDesign::CharacterStatDetailType::BasketBall_Steal_Speed) / 100;
    timeRate = 1 / speed;
    // Request works out the angle that the next line turns to, so it has to come first.
    if (owner.IsControllable()) Request(owner);
    if (owner.StealInfo.Angle) owner.Object().SetRotation(Quaternion::FromEuler(0, *owner.StealInfo.Angle, 0));
    owner.AnimateSteal();
    owner.SetAnimateSpeed(speed);
  }

  void Execute(Machine& owner) override {
    constexpr float grip = 0.1f, end = 0.8f;
    Machine::SetDefense(owner);
    // The watch has run since Enter, so a late response is caught up with: at normal speed, one
    // that comes after 0.9 s grips in that tick and goes idle in the next.
    if (!owner.StealInfo.IsSetResponse) return;
    float time = stopWatch.DeltaTime();
    if (!isOver) {
      if (time >= timeRate * grip) Grip(owner);
    } else if (time >= timeRate * end) {
      owner.Idle(true, false);
    }
  }

  void Exit(Machine& owner) override { owner.SetAnimateSpeed(1); }

 private:
  static void Request(Machine& owner) {
    auto& info = owner.StealInfo;
    auto& ball = *owner.WorldInfo->Ball;
    // Clears the previous steal, so that no old response, holder or angle is taken for this one.
    info = {};
    info.UserIndex = owner.UserIndex();
    if (ball.IsOwned(true) && !ball.IsOwnedMyTeam(owner)) info.BallOwner = ball.LastOwnedCharacter;
    if (info.BallOwner) Aim(owner, *info.BallOwner);
    PacketHandlerWorld::BasketballStealClientNotify(info);
  }

  // Beyond `DefenseDistanceFar`, `Angle` stays empty and the thief keeps their heading. The ball's
  // new place and velocity are filled in only if the thief stands in the stealable area.
  static void Aim(Machine& owner, const Machine& holder) {
    constexpr Vector3 leftHand{-0.3369f, 1.3147f, 0.3444f};
    auto& info = owner.StealInfo;
    Vector3 toHolder = holder.PlanePosition() - owner.PlanePosition();
    float distance = toHolder.Length();
    // The holder's own state sets this, such as `ShootFakeExit` at the end of a fake.
    info.Timing = holder.GetStealTiming();
    if (distance <= DesignManager::GetBasketBallDesign()->DefenseDistanceFar) info.Angle = HeadingOf(toHolder);
    info.InArea = Util::IsInStealableArea(owner, -toHolder, distance);
    if (!info.InArea) return;
    // Enter turns the body only after this, so the hand is placed by the heading it will have. At
    // a yaw of 0, it is about 0.34 to the left, 1.31 up and 0.34 ahead.
    float yaw = info.Angle.value_or(owner.Object().Rotation().Euler().y);
    info.BallPosition = owner.Position() + Quaternion::FromEuler(0, yaw, 0) * leftHand;
    info.BallVelocity = Machine::GenerateStealBallVelocity(toHolder, true);
  }

  void Grip(Machine& owner) {
    auto& info = owner.StealInfo;
    auto& ball = *owner.WorldInfo->Ball;
    isOver = true;
    if (!info.IsSuccess) return;
    ShowIcon(owner, IconType::Steal);
    // The holder is charged with an error whether the ball is caught or knocked away, but the
    // thief is credited with a steal only for a catch.
    if (info.BallOwner) AddRecord(*info.BallOwner, BasketBallRecordType::Error);
    if (!info.IsCatched) return KnockLoose(ball, info.BallPosition, info.BallVelocity);
    ball.Own(owner, true);
    AddRecord(owner, BasketBallRecordType::Steal);
  }

  bool isOver = false;
  float timeRate = 1;
};

// ---------- interceptions ----------

bool IsLeftHand(BasketballInterceptType type) { return int(type) % 2 == 0; }
// Relies on the enum listing the near types before the far ones.
bool IsNear(BasketballInterceptType type) { return type <= BasketballInterceptType::NearOverRight; }

// Where the hand is, relative to a player who faces the passer: right, up and ahead.
Vector3 BallBoneOffset(BasketballInterceptType type) {
  // The rows follow the values of the enum. Even rows lie to the left, as `IsLeftHand` expects.
  static constexpr Vector3 offsets[] = {{-0.8396f, 1.0978f, 0.1803f}, {0.8133f, 1.0863f, 0.2037f},
                                        {-0.6398f, 2.643f, 0.0627f},  {0.6786f, 2.6819f, 0.0561f},
                                        {-0.9826f, 0.977f, 0.1691f},  {0.9649f, 0.9716f, 0.1606f},
                                        {-0.8473f, 2.6522f, 0.0377f}, {0.8889f, 2.6888f, 0.0431f}};
  auto index = std::size_t(type);
  return index < std::size(offsets) ? offsets[index] : Vector3();
}

// Unlike in a steal, the motion waits for the response: Begin starts the watch, the hand meets the
// ball 0.2 s later, and the state ends at 0.8 s, or at 1.3 s for types from `FarOverLeft` on.
// `InterceptInfo` must already hold the type and the passer's position on Enter.
class StateIntercept : public PlayerState {
 public:
  StateIntercept() : PlayerState(BasketBallCharacterStateType::Intercept) {}

  void Enter(Machine& owner) override {
    hasBegun = isOver = isRefused = false;
    if (!owner.IsControllable()) return;
    Request(owner);
    owner.GetController()->UseInput(UseInputType::Yes);
  }

  void Execute(Machine& owner) override {
    constexpr float touch = 0.2f, farOver = 1.3f, others = 0.8f;
    auto& info = owner.InterceptInfo;
    if (isRefused) return owner.Idle(false, false);
    if (!info.IsSetResponse) return;
    if (!std::exchange(hasBegun, true)) Begin(owner);
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable()) Move(owner, time);
    bool isFarOver = info.InterceptType >= BasketballInterceptType::FarOverLeft;
    if (!isOver) {
      if (time >= touch) Touch(owner);
    } else if (time >= (isFarOver ? farOver : others)) {
      owner.Idle(true, false);
    }
  }

  void Exit(Machine& owner) override {
    // Drops an answer that is still awaited, so that it can't reach a state that has been left.
    disposable.Dispose();
    owner.Movement().RecoverLayer();
    if (owner.IsControllable()) owner.GetController()->UseInput(UseInputType::NoInput);
  }

 private:
  void Request(Machine& owner) {
    auto& info = owner.InterceptInfo;
    Vector3 toPasser = info.PasserPosition - owner.PlanePosition();
    auto step = GenerateMoveInfo(owner, true);
    // The touch comes at 0.2 s, just as the first step ends, so the hand is placed where that step
    // leads. For a far type, 7.5 per second for 0.2 s moves it 1.5 aside.
    info.BallPosition = owner.Position() + step.velocity * (step.stopTime - step.startTime) +
                        Towards(toPasser) * BallBoneOffset(info.InterceptType);
    info.BallVelocity = Machine::GenerateStealBallVelocity(toPasser, IsLeftHand(info.InterceptType));
    if (owner.IsSimulator) return;
    // Without a connection, the error arrives inside this call. The state can't be left before it has been entered, so
    // the error is only noted.
    disposable = PacketHandlerWorld::BasketballInterceptClient(info).Subscribe(
        [this](bool accepted) { isRefused = !accepted; }, [this](std::exception_ptr) { isRefused = true; });
  }

  // One of the two steps in which the player moves to the side of the hand.
  static MoveInfo GenerateMoveInfo(const Machine& owner, bool isFirst) {
    auto type = owner.InterceptInfo.InterceptType;
    float turn = IsLeftHand(type) ? -90 : 90;
    Vector3 side = Quaternion::FromEuler(0, turn, 0) * (owner.InterceptInfo.PasserPosition - owner.PlanePosition());
    // Near types move 0.3 and then 0.7, or 1 in all; far types move 1.5 and then 1, or 2.5 in all.
    // The first step ends at the touch, and the second goes on until 0.8 s or 0.6 s respectively.
    float distance = isFirst ? (IsNear(type) ? 0.3f : 1.5f) : (IsNear(type) ? 0.7f : 1.f);
    float start = isFirst ? 0 : 0.2f, stop = isFirst ? 0.2f : IsNear(type) ? 0.8f : 0.6f;
    return {side.Normalized() * (distance / (stop - start)), start, stop};
  }

  void Begin(Machine& owner) {
    stopWatch.Start();
    if (owner.IsControllable()) {
      // Both directions are fixed before the player moves. Worked out anew in each tick, they
      // would turn around the passer and bend the path.
      for (bool isFirst : {true, false}) moves[isFirst ? 0 : 1] = GenerateMoveInfo(owner, isFirst);
      owner.GetController()->UseInput(UseInputType::NoInput);
    }
    owner.Movement().ChangeLayerIgnore();
    owner.LookAt(owner.InterceptInfo.PasserPosition);
    owner.AnimateIntercept();
  }

  void Move(Machine& owner, float time) const {
    for (auto& move : moves)
      if (Holds(move, time))
        return owner.Movement().MoveSimpleByVelocity(Engine::Clock::Current().DeltaTime(), move.velocity);
  }

  void Touch(Machine& owner) {
    auto& info = owner.InterceptInfo;
    isOver = true;
    if (info.IsCatched)
      owner.WorldInfo->Ball->Own(owner, true);
    else
      KnockLoose(*owner.WorldInfo->Ball, info.BallPosition, info.BallVelocity);
    ShowIcon(owner, IconType::Intercept);
    if (info.PasserCharacter) AddRecord(*info.PasserCharacter, BasketBallRecordType::Error);
  }

  bool hasBegun = false, isOver = false, isRefused = false;
  MoveInfo moves[2];
  Engine::SerialSubscription disposable;
};

}  // namespace

void AddStealState(BasketBallCharacterStateMachine& machine) { AddStates<StateSteal>(machine); }
void AddInterceptState(BasketBallCharacterStateMachine& machine) { AddStates<StateIntercept>(machine); }

}  // namespace Game
