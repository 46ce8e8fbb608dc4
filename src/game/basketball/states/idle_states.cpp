/*
 * Runs a player between two actions and lets the controlling client start those that need no
 * command. Execute tries a row of checks in a fixed order, and the first that succeeds ends the
 * call. If none does, it renews what depends on the pose, the ball and the marked opponent. Other
 * code leaves its wishes on the machine, such as an ankle break to be checked or a pass request,
 * and Enter and Exit clear them so that none outlives the idle phase. The ceremony state only
 * starts an animation.
 */
#include "core/probability.h"
#include "engine/timers.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/court_objects.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_controller_base.h"

namespace Game {

using Engine::Vector3;
using Packet::BasketballPivotRotationType, Packet::BasketballPose;
using Machine = BasketBallCharacterStateMachine;
using IconType = BasketBallMarker::IconType;
using StatDetail = TypeDesign::CharacterStatDetailType;
using StealTiming = TypeDesign::BasketBallStealTiming;

namespace {

// The state between two actions. Some begin by themselves, such as picking up a loose ball or intercepting a pass.
class StateIdle : public PlayerState {
 public:
  StateIdle() : PlayerState(BasketBallCharacterStateType::Idle) {}

  void Enter(Machine& owner) override {
    // A new timer on each entry, so that a pause left from an earlier idle phase doesn't delay the
    // first look at the ball.
    timerCatchLooseBall = Tavi::Timer(false);
    SetMovable(owner);
    Machine::SetDefense(owner);
    Machine::ChangeDribbleHand(owner);
    owner.SetStealTiming(StealTiming::Normal);
    // Cleared on entering and on leaving, so only a drive that is reported during this idle phase
    // can make the player stumble.
    owner.AnkleBreakInfo.ClearChecking();
    if (owner.IdleInfo.UseTrigger) owner.AnimateIdle(owner.IdleInfo.IsImmediately);
    owner.PassRequested = false;
  }

  void Execute(Machine& owner) override {
    bool mayAct = owner.IsControllable() && owner.IsHeard();
    // The order is a ranking. Each check may start an action, and the short circuit makes sure
    // that at most one of them does so per call.
    if (mayAct && (Machine::DetectCollision(owner, false) || CheckAnkleBreak(owner) || CheckCatchLooseBall(owner) ||
                   CheckPivotRotation(owner) || CheckPostupDefend(owner) || CheckIntercept(owner)))
      return;
    // Renewed on each call because the pose may change while the player idles, and with it whether
    // they may walk.
    SetMovable(owner);
    if (mayAct) Machine::SetDefense(owner);
    Machine::ChangeDribbleHand(owner);
    if (owner.IsControllable()) owner.WorldInfo->World->BallClear(owner);
    ShowPassRequest(owner);
    if (!owner.WorldInfo->World->isEnd && owner.WorldInfo->Ball->TryCheckLongHoldPenalty(owner))
      ShowIcon(owner, IconType::Penalty);
    auto* mine = owner.WorldInfo->World->GetMatchPlayer();
    // The collider is on only while this player marks the match's own player and that one has the
    // ball. Both can change at any moment, hence the test on each call.
    owner.SetActiveColliderDefense(mine && owner.MarkedCharacter == mine && owner.WorldInfo->Ball->IsOwned(*mine));
  }

  void Exit(Machine& owner) override {
    owner.SetStealTiming(StealTiming::None);
    owner.AnkleBreakInfo.ClearChecking();
    // The gesture's timer would otherwise fire during a later state and lower the upper body layer
    // there. The lines below do at once what it would have done.
    disposablePassRequest.Dispose();
    owner.PassRequested = owner.isPlayingPassRequestAnimation = false;
    owner.SetAnimatorLayerUpperWeight(0, blend);
    owner.SetActiveColliderDefense(false);
    if (!owner.IsControllable()) return;
    owner.GetController()->UseInput(UseInputType::NoInput);
    // The mark survives only one exit per request, since reading the flag clears it.
    if (!std::exchange(owner.IsKeepMark, false)) owner.Mark(nullptr);
  }

 private:
  static constexpr float blend = 0.1f;

  // A player who pivots on one foot can't walk.
  static void SetMovable(Machine& owner) {
    if (owner.IsControllable())
      owner.GetController()->UseInput(owner.Pose == BasketballPose::Pivot ? UseInputType::NoUpdate : UseInputType::Yes);
  }

  // An opponent has driven past. A defender who stood still in their way falls, and one who moved to the wrong side may
  // stumble or fall.
  static bool CheckAnkleBreak(Machine& owner) {
    auto& info = owner.AnkleBreakInfo;
    if (!info.IsCheckingTime() || !info.PenetrationTarget) return false;
    // Cleared before the tests, so each drive is judged once. Otherwise a defender who got away
    // with it would be tested again on the next call.
    info.ClearChecking();
    auto design = DesignManager::GetBasketBallDesign();
    auto& driver = *info.PenetrationTarget;
    Vector3 here = owner.PlanePosition(), from = driver.PlanePosition(), rim = owner.WorldInfo->RimCenterPosPlane;
    float distance = Engine::Distance(here, from);
    // Measured at the driver, between the ways to the defender and to the rim. The design angle is
    // the whole cone: 60 would allow 30 to either side.
    if (Engine::Angle(here - from, rim - from) > design->AnkleBreakAngle / 2 ||
        distance > design->AnkleBreakDistanceFar)
      return false;
    // Stays true without a roll if the defender gives no input.
    bool isStrong = true;
    if (owner.GetController()->HasInput()) {
      float attack = driver.GetStatDetail(StatDetail::BasketBall_Dribble_AnkleBreak_Success);
      float resistance = owner.GetStatDetail(StatDetail::BasketBall_Defense_AnkleBreak_Resist);
      // The attacker's share of both values: 30 against 10 gives 0.75. If the sum isn't positive,
      // the chance is zero, which also avoids a division by zero.
      float chance = attack + resistance > 0 ? attack / (attack + resistance) : 0;
      float lean = Engine::SignedAngle(rim - here, owner.GetController()->GetInput(), Vector3::Up());
      // Positive angles are to the right, as in PivotTowards, seen on the way to the rim. Against
      // a drive to the left, a lean of 90 is wrong, while -90 goes along with the driver.
      bool isWrongSide = std::abs(lean) >= 50 && std::abs(lean) <= 140 && (lean >= 0) == info.PenetrationIsLeft;
      if (!isWrongSide || !Tavi::ProbabilityFloat{chance}.Generate()) return false;
      // A second roll parts a fall from a stumble. With a chance of 0.75, a near defender falls in
      // about 56 percent of all cases, and one beyond the near distance in about 28.
      isStrong = Tavi::ProbabilityFloat{distance > design->AnkleBreakDistanceNear ? chance / 2 : chance}.Generate();
    }
    owner.AnkleBreak(owner.Object().Rotation().Euler().y, isStrong, info.PenetrationIsLeft);
    return true;
  }

  // Starts a catch if the ball is loose, near and at a height that can be reached. After a failed
  // look, it rests for a tenth of a second.
  bool CheckCatchLooseBall(Machine& owner) {
    constexpr float pause = 0.1f;
    if (owner.IsSimulator || !owner.WorldInfo->World->isAiPlayerEnabled || !timerCatchLooseBall.IsExpired())
      return false;
    auto design = DesignManager::GetBasketBallDesign();
    auto& ball = *owner.WorldInfo->Ball;
    Vector3 place = ball.Object().Position();
    // Must be read before the height is set to zero below. An empty result rules out a catch,
    // while a false one means a ball that is caught high.
    auto isLow = design->IsLowLooseBall(place.y);
    place.y = 0;
    if (ball.Is(BasketBallBallStateType::Loose) && ball.IsEnableCatchLoose && isLow &&
        Engine::Distance(place, owner.PlanePosition()) <= design->LooseBallDistance) {
      owner.CatchLooseBall(*isLow);
      return true;
    }
    timerCatchLooseBall.SetRemainingTimeSec(pause);
    return false;
  }

  // Turns an angle into a step: less than 80 gives none, less than 120 a quarter turn, and more a
  // half turn. So 100 becomes Right90 and -150 becomes Left180.
  static std::optional<BasketballPivotRotationType> PivotTowards(float angle) {
    float size = std::abs(angle);
    if (size < 80) return std::nullopt;
    if (angle >= 0) return size < 120 ? BasketballPivotRotationType::Right90 : BasketballPivotRotationType::Right180;
    return size < 120 ? BasketballPivotRotationType::Left90 : BasketballPivotRotationType::Left180;
  }

  static bool CheckPivotRotation(Machine& owner) {
    if (owner.Pose != BasketballPose::Pivot || !owner.GetController()->HasInput()) return false;
    auto type =
        PivotTowards(Engine::SignedAngle(owner.Object().Forward(), owner.GetController()->GetInput(), Vector3::Up()));
    if (type) owner.PivotRotation(*type);
    return type.has_value();
  }

  // A player who stands between the rim and an opponent in a post-up pushes back.
  static bool CheckPostupDefend(Machine& owner) {
    // Degrees to either side of the line from the attacker to the rim.
    constexpr float inTheWay = 30;
    auto* attacker = owner.MarkedCharacter.Get();
    if (!attacker || !attacker->InPostupAttack()) return false;
    Vector3 from = attacker->PlanePosition();
    if (Engine::Angle(owner.WorldInfo->RimCenterPosPlane - from, owner.PlanePosition() - from) > inTheWay) return false;
    owner.PostupDefend(attacker, true);
    return true;
  }

  static bool CheckIntercept(Machine& owner) {
    constexpr float ahead = 0.22f;
    auto& ball = *owner.WorldInfo->Ball;
    // A ball of the player's own team is never tried. An empty type covers this case as well as a
    // failed try.
    auto type = ball.IsOwnedMyTeam(owner) ? std::nullopt : ball.TryIntercept(owner.Position(), ahead);
    if (!type) return false;
    owner.Intercept(ball.PassInfo.PasserCharacter, ball.PassInfo.ReceiverCharacter, ball.PassInfo.PasserPosition,
                    *type);
    return true;
  }

  // Only the upper body shows the gesture, so that the player can run on.
  void ShowPassRequest(Machine& owner) {
    constexpr float gesture = 1;
    // Reading clears the request, so one request shows one gesture.
    if (!std::exchange(owner.PassRequested, false)) return;
    owner.AnimatePassRequest();
    owner.SetAnimatorLayerUpperWeight(1, blend);
    ShowIcon(owner, IconType::PassRequest);
    owner.isPlayingPassRequestAnimation = true;
    disposablePassRequest = Engine::After(gesture).Subscribe([&owner] {
      owner.isPlayingPassRequestAnimation = false;
      owner.SetAnimatorLayerUpperWeight(0, blend);
    });
  }

  Tavi::Timer timerCatchLooseBall{false};
  Engine::SerialSubscription disposablePassRequest;
};

class StateCeremony : public PlayerState {
 public:
  StateCeremony() : PlayerState(BasketBallCharacterStateType::Ceremony) {}
  void Enter(Machine& owner) override {
    owner.AnimateCeremony(owner.CeremonyInfo.CeremonyType, owner.CeremonyInfo.Value);
  }
};

}  // namespace

void AddIdleStates(Machine& machine) { AddStates<StateIdle, StateCeremony>(machine); }

}  // namespace Game
