/*
 * Brings the ball from one player to a teammate by two states that run on different machines.
 * StatePass chooses the receiver, the kinds of pass and catch and the speed, stores them in
 * PassInfo and lets the ball go once the answer is there. StatePassReceive waits until the ball
 * has left the passer and come near, and then takes it or lets it slip away. Both look at who owns
 * the ball before they act, because it can be stolen or intercepted in between. If a state ends
 * early, its Exit makes up for the release or the catch.
 */
#include <algorithm>
#include <cmath>

#include "core/probability.h"
#include "core/value_ex.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/qa/qa_manager.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_controller_base.h"

namespace Game {

using Engine::Vector3;
using Packet::BasketballPassType, Packet::BasketballReceiveType, Packet::BasketballPose;
using StatDetail = TypeDesign::CharacterStatDetailType;
using Tavi::ValueEx::SetZeroY;

namespace {

// Front is in degrees to either side, so what counts as the front is 90 wide, for passers and
// receivers alike.
constexpr float Blend = 0.1f, Front = 45;
constexpr float Runner = 7;  // faster than all players

class StatePass : public PlayerState {
 public:
  StatePass() : PlayerState(BasketBallCharacterStateType::Pass) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    isReleased = false;
    if (owner.IsControllable()) {
      auto* receiver = ChooseReceiver(owner);
      // Without a teammate, nothing is requested or animated.
      if (!receiver) return owner.Idle(true, false);
      Request(owner, *receiver);
      owner.GetController()->UseInput(MayWalk(owner) ? UseInputType::Yes : UseInputType::NoInput);
      // Must come after Request, which derives the kind of pass from the old heading. If the
      // player had turned before, the pass would count as one to the front.
      if (owner.PassInfo.PassType == BasketballPassType::OverBack) owner.LookAt(receiver->PlanePosition());
    }
    owner.AnimatePass(owner.PassInfo.PassType);
    owner.SetAnimatorLayerUpperWeight(1, Blend);
  }

  void Execute(Machine& owner) override {
    auto& info = owner.PassInfo;
    float time = stopWatch.DeltaTime();
    // The stopwatch runs on while the answer is awaited, so after a late one the ball leaves at
    // once.
    if (!info.IsSetResponse) return;
    if (!isReleased) {
      if (time >= GetBallDettachTimeSec(info.PassType)) Release(owner);
    } else if (time >= GetEndTimeSec(info.PassType)) {
      owner.Idle(false, false);
    }
  }

  void Exit(Machine& owner) override {
    if (owner.IsControllable()) owner.GetController()->UseInput(UseInputType::NoInput);
    owner.SetAnimatorLayerUpperWeight(0, Blend);
    // On a bad connection, the player's next action may arrive together with the pass. The ball has to fly all the
    // same.
    if (owner.PassInfo.IsSetResponse && !isReleased) Release(owner);
  }

 private:
  // The teammate to whom the stick points, or else the nearest one.
  static Machine* ChooseReceiver(const Machine& owner) {
    float cone = DesignManager::GetBasketBallDesign()->PassChoosingReceiverAngle / 2;
    Vector3 here = owner.PlanePosition(), input = SetZeroY(owner.GetController()->GetInput());
    QAManager::Instance().DrawRay(owner.Position() + Vector3::Up(), input);
    // Pairs are compared by their first part, so a teammate within the cone beats all others
    // whatever the distance. One at 20 degrees and 10 units away ranks as (0, 20), before one at
    // 90 degrees and 2 units away with (1, 2). Without input, the distance alone decides.
    auto rank = [&](const Machine* mate) {
      Vector3 way = mate->PlanePosition() - here;
      float angle = Engine::Angle(input, way);
      return input != Vector3() && angle <= cone ? std::pair(0, angle) : std::pair(1, way.Length());
    };
    auto mates = owner.WorldInfo->World->GetPlayers();
    // Works on a copy of the list, and the passer has to be taken out of it too.
    std::erase_if(mates, [&](auto* mate) { return mate == &owner || !mate->IsMyTeam(owner); });
    auto best = std::ranges::min_element(mates, {}, rank);
    return best == mates.end() ? nullptr : *best;
  }

  // Fills in the pass in the order in which its parts depend on each other: the kind of pass
  // first, then the kind of catch and the speed, and the time last.
  static void Request(Machine& owner, Machine& receiver) {
    auto& info = owner.PassInfo;
    Vector3 way = receiver.PlanePosition() - owner.PlanePosition();
    info.UserIndex = owner.UserIndex();
    info.PasserCharacter = owner;
    info.ReceiverCharacter = receiver;
    info.PassType = ChoosePassType(owner, way);
    // The way is reversed because the receiver's side is judged by where the passer stands.
    info.ReceiveType = ChooseReceiveType(receiver, info.PassType, -way);
    info.PasserPosition = owner.PlanePosition();
    info.PassSpeedPlane = GetPassSpeed(owner, info.PassType, way.Length());
    // The ball can be intercepted until half of its flight is over, counted from the start of the
    // throw. A chest pass over 10 units at speed 10 gives 0.5 + 0.2 = 0.7 seconds. The speed is
    // never below Runner, so the division is sound.
    info.InterceptableTime = way.Length() / info.PassSpeedPlane / 2 + GetBallDettachTimeSec(info.PassType);
    info.AlwaysMissQA = QAManager::Instance().BasketBallPassOverUnstableMiss.Value();
    if (!owner.IsSimulator) PacketHandlerWorld::BasketballPassClientNotify(info);
  }

  // Only a point guard passes on the run.
  static bool MayWalk(const Machine& owner) {
    return owner.ContentsPosition() == TypeDesign::ContentsPosition::BasketBall_PointGuard &&
           owner.Pose != BasketballPose::Pivot;
  }

  // Picks the direction from the angle and the height from the distance. Up to 45 degrees is the
  // front, from 135 the back, and between them the sign tells right from left.
  static BasketballPassType ChoosePassType(const Machine& passer, const Vector3& way) {
    using enum BasketballPassType;
    constexpr float back = 135;
    float angle = AngleFrom(passer.Object().Forward(), way);
    // From this distance on, the ball is thrown over the heads. The passer's stat raises it by a
    // percentage.
    float farthest = DesignManager::GetBasketBallDesign()->PassOverDistance *
                     (1 + passer.GetStatDetail(StatDetail::BasketBall_Pass_Over_Distance) / 100);
    bool isOver = way.Length() >= farthest;
    if (std::abs(angle) <= Front) return isOver ? OverFront : ChestFront;
    if (std::abs(angle) >= back) return isOver ? OverBack : ChestBack;
    if (angle > 0) return isOver ? OverRight : ChestRight;
    return isOver ? OverLeft : ChestLeft;
  }

  static BasketballReceiveType ChooseReceiveType(const Machine& receiver, BasketballPassType passType,
                                                 const Vector3& toPasser) {
    using enum BasketballReceiveType;
    // The distance between a normal catch and its unstable twin. This needs both groups to be
    // declared in the same order, or the sum below gives the wrong side.
    constexpr int unstable = int(OverUnstableFront) - int(OverFront);
    float angle = AngleFrom(receiver.Object().Forward(), toPasser);
    float clumsiness = receiver.GetStatDetail(StatDetail::BasketBall_Pass_Over_Unstable);
    auto& qa = QAManager::Instance();
    // The chance falls as the value grows: 4 gives 0.5 and 100 gives 0.1, while zero or less gives
    // none. Either QA switch forces an unstable catch.
    bool isUnstable = qa.BasketBallPassOverUnstable.Value() || qa.BasketBallPassOverUnstableMiss.Value() ||
                      Tavi::ProbabilityFloat{clumsiness > 0 ? 1 / std::sqrt(clumsiness) : 0}.Generate();
    bool isFront = std::abs(angle) <= Front, isRight = angle > 0;
    // Chest passes ignore the roll. There is no kind of catch for the back, so a passer behind the
    // receiver counts as right or left.
    if (TypeDesign::IsChestPass(passType)) return isFront ? ChestFront : isRight ? ChestRight : ChestLeft;
    auto type = isFront ? OverFront : isRight ? OverRight : OverLeft;
    return isUnstable ? BasketballReceiveType(int(type) + unstable) : type;
  }

  // The speed grows with the root of the distance, so longer passes are faster but still take
  // longer. With a base of 16 and no bonus, 9 units are flown at 12 in 0.75 seconds, and 36 units
  // at 24 in 1.5.
  static float GetPassSpeed(const Machine& passer, BasketballPassType passType, float distance) {
    auto design = DesignManager::GetBasketBallDesign();
    float base = TypeDesign::IsChestPass(passType) ? design->PassChestSpeed : design->PassOverSpeed;
    float speed = std::sqrt(base * distance) * (1 + passer.GetStatDetail(StatDetail::BasketBall_Pass_Speed) / 100);
    return std::max(speed, Runner);  // otherwise a receiver could run away from a short pass
  }

  // Request, Release's callers and Speed all use this moment, so it has to be the same for all of
  // them.
  static float GetBallDettachTimeSec(BasketballPassType type) {
    return TypeDesign::IsChestPass(type) ? 0.2f : DesignManager::GetBasketBallDesign()->PassOverDettachTime;
  }
  // Counted from the start of the state like the release, so a chest pass ends half a second after
  // the ball has left.
  static float GetEndTimeSec(BasketballPassType type) {
    return TypeDesign::IsChestPass(type) ? 0.7f : DesignManager::GetBasketBallDesign()->PassOverEndTime;
  }

  void Release(Machine& owner) {
    auto& info = owner.PassInfo;
    auto& ball = *owner.WorldInfo->Ball;
    // Set before the test, so the state can end and Exit doesn't try again even if no ball flies.
    isReleased = true;
    // The ball may be lost, the pass intercepted or the receiver gone by now. Then the throw is
    // only an animation.
    if (ball.IsOwned(owner) && !info.IsIntecepted && info.ReceiverCharacter)
      ball.Pass(owner, *info.ReceiverCharacter, info.PassType, info.ReceiveType, info.PasserPosition, Speed(owner),
                info.TimerInterceptable.RemainingSecClamp());
  }

  // Slows the ball down so that it arrives on all clients at once, but never below the speed of a running player.
  static float Speed(const Machine& owner) {
    auto& info = owner.PassInfo;
    float speed = info.PassSpeedPlane;
    float way = Engine::Distance(owner.PlanePosition(), info.ReceiverCharacter->PlanePosition());
    // A negative lead is cut to zero, so the ball is never sped up to catch up.
    float late = std::max(info.AheadOfOthers(GetBallDettachTimeSec(info.PassType)), 0.f);
    // Spreads the lead over the flight. With 10 units, a speed of 10 and a lead of 0.25 seconds,
    // the ball flies at 8 and takes 1.25 seconds instead of 1. A lead of one second would give 5,
    // which Runner raises to 7.
    return std::min(speed, std::max(Runner, speed * way / (way + speed * late)));
  }

  bool isReleased = false;
};

class StatePassReceive : public PlayerState {
 public:
  // The steps follow one another in this order and none is repeated. An interception or a lost
  // ball leaves the row early by way of idle.
  enum class SubState { BallDettach, BallMoving, BallAttach };

  StatePassReceive() : PlayerState(BasketBallCharacterStateType::PassReceive) {
    RegisterSubState(SubState::BallDettach, [this](Machine& owner) { ExecuteBallDettach(owner); });
    RegisterSubState(SubState::BallMoving, [this](Machine& owner) { ExecuteBallMoving(owner); });
    RegisterSubState(SubState::BallAttach, [this](Machine& owner) { ExecuteBallAttach(owner); });
  }

  void Enter(Machine& owner) override {
    // A receiver who will miss the ball stands still, so that it slips away in the same direction on all clients.
    if (owner.IsControllable())
      owner.GetController()->UseInput(owner.PassInfo.IsMiss ? UseInputType::NoInput : UseInputType::Yes);
    owner.AnimatePassReceiveReady(owner.PassInfo.ReceiveType);
    owner.SetAnimatorLayerUpperWeight(1, Blend);
    isOver = false;
    ChangeSubState(SubState::BallDettach);
  }
  void Execute(Machine& owner) override { ExecuteSubState(owner); }
  void Exit(Machine& owner) override {
    if (owner.IsControllable()) owner.GetController()->UseInput(UseInputType::NoInput);
    owner.SetAnimatorLayerUpperWeight(0, Blend);
    owner.SetStealTiming(TypeDesign::BasketBallStealTiming::None);
    // On a bad connection, the player's next action may arrive together with the pass. They have the ball all the
    // same.
    if (!isOver && IsComing(owner)) Grip(owner);
    // Has to come after the grip above, which may only now have made the player the owner.
    if (owner.WorldInfo->Ball->IsOwned(owner)) owner.ShootInfo.SetAssist(owner.PassInfo.PasserCharacter);
  }

 private:
  // Goes on as soon as the passer no longer has the ball or no longer exists. Whether it really
  // flies is tested in the next step.
  void ExecuteBallDettach(Machine& owner) {
    auto& info = owner.PassInfo;
    if (info.IsIntecepted) return LowerArms(owner);
    if (!info.PasserCharacter || !owner.WorldInfo->Ball->IsOwned(*info.PasserCharacter))
      ChangeSubState(SubState::BallMoving);
  }

  void ExecuteBallMoving(Machine& owner) {
    constexpr float near = 0.5f;
    auto& ball = *owner.WorldInfo->Ball;
    // The ball may have been taken from the passer before it flew.
    if (owner.PassInfo.IsIntecepted || !ball.Is(BasketBallBallStateType::Pass)) return LowerArms(owner);
    // On their own client, the receiver may have caught the ball already. Here, they would run away from it.
    bool hasIt = !owner.IsControllable() && owner.IsReadyToPlay();
    // Only the distance along the floor counts, so a ball high above the player is near enough.
    if (hasIt || Engine::Distance(owner.PlanePosition(), SetZeroY(ball.Object().Position())) <= near) Catch(owner);
  }

  // Whether the ball is on its way to the player, or about to leave the passer's hand.
  static bool IsComing(const Machine& owner) {
    auto& info = owner.PassInfo;
    auto& ball = *owner.WorldInfo->Ball;
    // A player who already has the ball isn't waiting for it, so Exit won't take it a second time.
    if (info.IsIntecepted || ball.IsOwned(owner)) return false;
    if (ball.Is(BasketBallBallStateType::Pass)) return ball.PassInfo.ReceiverCharacter == &owner;
    return info.PasserCharacter && ball.IsOwned(*info.PasserCharacter);
  }

  // Without a trigger for the animator, the arms would stay stretched out.
  static void LowerArms(Machine& owner) { owner.Idle(true, false); }

  // Grip has to come before Dribble, which does nothing for a player without the ball. An unstable
  // catch moves the whole body, so the input stops and the upper body layer is turned off.
  void Catch(Machine& owner) {
    auto& info = owner.PassInfo;
    bool isUnstable = TypeDesign::IsOverUnstablePassReceive(info.ReceiveType);
    // Started only here, because the time for the last step counts from the catch and not from the
    // start of the state.
    stopWatch.Start();
    if (isUnstable && owner.IsControllable()) owner.GetController()->UseInput(UseInputType::NoInput);
    owner.AnimatePassReceive(info.ReceiveType);
    if (isUnstable) owner.SetAnimatorLayerUpperWeight(0, Blend);
    ChangeSubState(SubState::BallAttach);
    Grip(owner);
    // A player who misses stays in the last step until its time is over, but without dribbling.
    if (info.IsMiss) return;
    Dribble(owner);
    // Applies only to a stable catch of a high pass and lasts until Exit resets it.
    if (IsOverReceive(info.ReceiveType)) owner.SetStealTiming(TypeDesign::BasketBallStealTiming::OverReceive);
  }

  void Grip(Machine& owner) {
    // Set for a miss as well, so Exit can't hand the ball to a player who has let it slip.
    isOver = true;
    auto& info = owner.PassInfo;
    auto& ball = *owner.WorldInfo->Ball;
    // Heights are left out: in its last moments, the ball may have moved steeply up or down to the hands.
    if (info.IsMiss) return ball.Loose(SetZeroY(ball.Velocity).Normalized() * info.PassSpeedPlane, false);
    ball.Own(owner, true);
  }

  void ExecuteBallAttach(Machine& owner) {
    constexpr float unstable = 1.5f, stable = 0.4f;
    // Repeated on each call, since the player may begin to use the stick only after the catch.
    Dribble(owner);
    bool isUnstable = TypeDesign::IsOverUnstablePassReceive(owner.PassInfo.ReceiveType);
    if (stopWatch.DeltaTime() >= (isUnstable ? unstable : stable)) owner.Idle(false, false);
  }

  // Does nothing if the player has missed the ball.
  static void Dribble(Machine& owner) {
    if (!owner.WorldInfo->Ball->IsOwned(owner)) return;
    // Without input the pose stays as it is, so catching the ball doesn't by itself begin a
    // dribble.
    if (owner.IsControllable() && owner.GetController()->HasInput()) owner.PoseChange(BasketballPose::Dribble);
    Machine::ChangeDribbleHand(owner);
  }
  static bool IsOverReceive(BasketballReceiveType type) {
    // Relies on the order of the enum: the stable high catches must lie side by side, from
    // OverFront to OverRight.
    return type >= BasketballReceiveType::OverFront && type <= BasketballReceiveType::OverRight;
  }

  bool isOver = false;  // whether the ball was caught or missed
};

}  // namespace

void AddPassStates(BasketBallCharacterStateMachine& machine) { AddStates<StatePass, StatePassReceive>(machine); }

}  // namespace Game
