#include "core/value_ex.h"
#include "engine/log.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/court_reach.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_movement_default.h"

namespace Game {

using Engine::Vector3;
using Tavi::ValueEx::SetZeroY;
using ReboundType = TypeDesign::BasketBallReboundType;

namespace {

// Where the catching hand is, relative to the player: right, up and ahead.
Vector3 BallBoneOffset(ReboundType type) {
  switch (type) {
    case ReboundType::Left:
      return {-0.5349f, 2.8715f, 0.1172f};
    case ReboundType::Right:
      return {0.5109f, 2.8841f, 0.2697f};
    case ReboundType::Back:
      return {0.2407f, 2.8619f, -0.6492f};
  }
  return {};
}

class StateRebound : public PlayerState {
 public:
  StateRebound() : PlayerState(BasketBallCharacterStateType::Rebound) {}

  void Enter(Machine& owner) override {
    constexpr float ahead = 0.3f;
    stopWatch.Start();
    isOver = false;
    if (owner.IsControllable()) {
      auto ball = owner.WorldInfo->Ball->CalculatePredictedPosition(ahead);
      if (!ball) {
        Engine::Log::Error("BasketBallCharacterStateRebound.Enter: ball position == null");
        return owner.Idle(true, false);
      }
      Request(owner, *ball);
    }
    owner.Movement().ChangeLayerIgnore();
    owner.Object().SetRotation(Engine::Quaternion::FromEuler(0, owner.ReboundInfo.Angle, 0));
    owner.AnimateRebound(owner.ReboundInfo.Type);
  }

  void Execute(Machine& owner) override {
    constexpr float end = 1.3f;
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable() && velocity != Vector3())
      owner.Movement().MovePhysicsByPosition(startPosition + velocity * std::min(time, JumpTime));
    if (!owner.ReboundInfo.IsSetResponse) return;
    if (!isOver) {
      if (time >= JumpTime) Catch(owner);
    } else if (time >= end) {
      owner.Idle(true, false);
    }
  }

  // On a bad connection, the player's next action may arrive together with this one. They have the ball all the same.
  void Exit(Machine& owner) override {
    owner.Movement().RecoverLayer();
    if (owner.ReboundInfo.IsSetResponse && !isOver) Catch(owner);
  }

 private:
  static constexpr float JumpTime = 0.3f;

  void Request(Machine& owner, const Vector3& ball) {
    Vector3 toBall = SetZeroY(ball) - owner.PlanePosition();
    auto& info = owner.ReboundInfo;
    info.UserIndex = owner.UserIndex();
    info.InArea = Util::IsInReboundableArea(owner, ball, toBall.Length());
    info.Type = ChooseReboundType(AngleFrom(owner.Object().Forward(), toBall));
    // The player turns so that the hand points at the ball, not the face.
    info.Angle = HeadingOf(toBall) - HeadingOf(BallBoneOffset(info.Type));
    startPosition = owner.Position();
    velocity = CalculateVelocityToBall(info.Type, ball, toBall);
    PacketHandlerWorld::BasketballReboundClientNotify(info);
  }

  static ReboundType ChooseReboundType(float angle) {
    constexpr float side = 135;
    return std::abs(angle) > side ? ReboundType::Back : angle < 0 ? ReboundType::Left : ReboundType::Right;
  }

  // The velocity that brings the hand to the ball by the end of the jump. A player who is too far away jumps on the
  // spot.
  static Vector3 CalculateVelocityToBall(ReboundType type, const Vector3& ball, const Vector3& toBall) {
    constexpr float farthest = 2;
    float distance = toBall.Length(), hand = SetZeroY(BallBoneOffset(type)).Length();
    if (distance > farthest || distance <= hand || ball.y < DesignManager::GetBasketBallDesign()->ReboundMinHeight)
      return {};
    return toBall.Normalized() * ((distance - hand) / JumpTime);
  }

  void Catch(Machine& owner) {
    isOver = true;
    if (!owner.ReboundInfo.IsSuccess) return;
    owner.WorldInfo->World->SFX(BasketBallSFX::Rebound);
    owner.WorldInfo->Ball->Own(owner, true);
    AddRecord(owner, BasketBallRecordType::Rebound);
  }

  bool isOver = false;
  Vector3 startPosition, velocity;
};

}  // namespace

void AddReboundState(BasketBallCharacterStateMachine& machine) { AddStates<StateRebound>(machine); }

}  // namespace Game
