/*
 * Lets a player take a loose ball, either standing or with a dive. On the controlling client,
 * Enter notifies the server, while the animation starts on all clients without waiting. Execute
 * holds back the grip until the answer is there and the hands have had their time. Grip then takes
 * the ball and records it, but only if the answer says that it was caught. A flag in each state
 * keeps Grip from running twice, as Exit may have to make up for it.
 */
#include <utility>

#include "core/value_ex.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_movement_default.h"

namespace Game {

using Engine::Vector3;
using Tavi::ValueEx::SetZeroY;

namespace {

void Take(BasketBallCharacterStateMachine& owner) { owner.WorldInfo->Ball->Own(owner, true); }
// The length is the distance along the floor, as the ball's height is left out.
Vector3 WayToBall(const BasketBallCharacterStateMachine& owner) {
  return SetZeroY(owner.WorldInfo->Ball->Object().Position()) - owner.PlanePosition();
}

class StateCatchLooseBall : public PlayerState {
 public:
  StateCatchLooseBall() : PlayerState(BasketBallCharacterStateType::CatchLooseBall) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    // An earlier catch leaves these set, and Grip would then be skipped.
    isOver = comes = false;
    startRotation = owner.Object().Rotation();
    if (owner.IsControllable()) PacketHandlerWorld::BasketballCatchLooseBallClientNotify(owner.CatchLooseBallInfo);
    owner.AnimateCatchLooseBall(owner.CatchLooseBallInfo.IsLow);
  }

  void Execute(Machine& owner) override {
    constexpr float grip = 0.4f, end = 0.6f;
    float time = stopWatch.DeltaTime();
    // Turns from the rotation at the start towards where the ball is now, so the player follows a
    // ball that rolls on. After 0.1 seconds, a quarter of the turn is done.
    if (owner.IsControllable() && time <= grip)
      owner.Object().SetRotation(Engine::Slerp(startRotation, Towards(WayToBall(owner)), time / grip));
    if (!owner.CatchLooseBallInfo.IsSetResponse) return;
    // Starts the flight once, with the time left until the grip. An answer after 0.1 seconds
    // leaves 0.3 for it, while one after 0.38 leaves too little, and the ball isn't redirected.
    if (owner.CatchLooseBallInfo.IsCatched && !std::exchange(comes, true)) Meet(owner, grip - time);
    if (!isOver && time >= grip)
      Grip(owner);
    else if (isOver && time >= end)
      owner.Idle(true, false);
  }

  // On a bad connection, the player's next action may arrive together with this one. They have the ball all the same.
  void Exit(Machine& owner) override {
    if (owner.CatchLooseBallInfo.IsSetResponse && !isOver) Grip(owner);
  }

 private:
  void Grip(Machine& owner) {
    // Set even if the ball wasn't caught, since Execute returns to idle only after this.
    isOver = true;
    if (!owner.CatchLooseBallInfo.IsCatched) return;
    Take(owner);
    AddRecord(owner, BasketBallRecordType::LooseBall);
  }

  // The server has given the ball to this player. Instead of bouncing on, it flies to their hands.
  static void Meet(Machine& owner, float seconds) {
    constexpr float least = 0.05f, ahead = 0.45f, low = 0.55f, high = 1.1f;
    auto& ball = *owner.WorldInfo->Ball;
    // The speed is the distance divided by the time, so a very short time would hurl the ball. A
    // ball that is no longer loose is left alone.
    if (seconds < least || !ball.Is(BasketBallBallStateType::Loose)) return;
    Vector3 hands = owner.PlanePosition() + WayToBall(owner).Normalized() * ahead;
    hands.y = owner.CatchLooseBallInfo.IsLow ? low : high;
    // Gravity's share of the flight, taken off the starting speed so that the ball hits the hands.
    // With a gravity of -10 and 0.2 seconds, this is -1: the ball starts faster upwards by 1 and
    // gains the 0.2 units that gravity takes away.
    Vector3 fall{0, owner.WorldInfo->GravityDefault * seconds / 2, 0};
    ball.Loose((hands - ball.Object().Position()) / seconds - fall, true);
  }

  bool isOver = false, comes = false;
  Engine::Quaternion startRotation;
};

// Has two phases, the dive and the standing up, and standsUp tells which one is running.
class StateCatchLooseBallDiving : public PlayerState {
 public:
  StateCatchLooseBallDiving() : PlayerState(BasketBallCharacterStateType::CatchLooseBallDiving) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    standsUp = false;
    if (owner.IsControllable()) Request(owner);
    owner.Movement().ChangeLayerIgnore();
    owner.AnimateCatchLooseBallDiving(false, false);
  }

  void Execute(Machine& owner) override {
    auto design = DesignManager::GetBasketBallDesign();
    auto& info = owner.CatchLooseBallDivingInfo;
    float time = stopWatch.DeltaTime();
    // The slide doesn't wait for the answer, but it stops after its time even if the answer is
    // late.
    if (owner.IsControllable() && !standsUp && time < design->DivingCatchMoveTimeSec)
      owner.Movement().MovePhysicsByVelocity(velocity, false, 1);
    if (!info.IsSetResponse) return;
    if (!standsUp && time >= design->DivingCatchMoveTimeSec) {
      Grip(owner);
      owner.AnimateCatchLooseBallDiving(true, info.IsCatched);
      // Restarted so that the time for standing up counts from here and not from the start of the
      // dive.
      stopWatch.Start();
    } else if (standsUp && time >= design->DivingCatchStandTimeSec) {
      owner.Idle(true, false);
    }
  }

  void Exit(Machine& owner) override {
    owner.Movement().RecoverLayer();
    if (owner.CatchLooseBallDivingInfo.IsSetResponse && !standsUp) Grip(owner);
  }

 private:
  void Grip(Machine& owner) {
    standsUp = true;
    if (!owner.CatchLooseBallDivingInfo.IsCatched) return;
    Take(owner);
    AddRecord(owner, BasketBallRecordType::LooseBall);
  }

  // Fixes the direction of the dive once, so the player doesn't follow a ball that changes its
  // way.
  void Request(Machine& owner) {
    auto design = DesignManager::GetBasketBallDesign();
    Vector3 way = WayToBall(owner);
    velocity = way.Normalized() * design->DivingCatchMoveSpeed;
    auto& info = owner.CatchLooseBallDivingInfo;
    info.UserIndex = owner.UserIndex();
    // Judged when the dive begins. If the ball is too far or too high, the player dives all the
    // same, and the request says so.
    info.IsCatchable = way.Length() <= design->DivingCatchMaxDistance &&
                       owner.WorldInfo->Ball->Object().Position().y <= design->LooseLowMaxHeight;
    PacketHandlerWorld::BasketballCatchLooseBallDivingClientNotify(info);
    owner.LookAt(owner.PlanePosition() + way);
  }

  bool standsUp = false;
  Vector3 velocity;
};

}  // namespace

void AddLooseBallStates(BasketBallCharacterStateMachine& machine) {
  AddStates<StateCatchLooseBall, StateCatchLooseBallDiving>(machine);
}

}  // namespace Game
