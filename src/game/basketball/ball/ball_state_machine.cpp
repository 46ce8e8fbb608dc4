/*
 * Moves the ball between being owned, shot, on the rim, loose and passed, and answers questions
 * about who has it. A transition stores the data and timers that its state needs before it calls
 * `ChangeState`. `LastOwnedCharacter` outlasts the possession: it still names the shooter or
 * passer while the ball flies, until `Own` replaces it or `Hide` clears it. The interception test
 * and the penalty for holding the ball too long rely on timers and flags that `Pass` and `Own`
 * reset.
 */
#include "game/basketball/ball/ball_state_machine.h"

#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/clock.h"
#include "engine/render/material.h"
#include "engine/scene_object.h"
#include "engine/world/effects.h"
#include "engine/world/mesh_renderer.h"
#include "game/basketball/basketball_character_state_machine.h"

namespace Game {

using Engine::Vector3;
using Packet::BasketballInterceptType, Packet::BasketballPose;
using Tavi::ValueEx::SetZeroY;
using enum BasketBallBallStateType;
using Property = Tavi::Constant::Shader::Property;

void BasketBallBallStateMachine::OnCreate() {
  AddBallStates(*this);
  // May be null if the ball has no trail; `EnableTrail` then does nothing.
  trailRenderer = Object().GetInTree<Engine::Trail>();
  EnableTrail(false);
}

// ---------- changes of state ----------

void BasketBallBallStateMachine::Own(BasketBallCharacterStateMachine& owner, bool effect) {
  // Has to come before `LastOwnedCharacter` changes, since it resets the pose of the previous
  // owner. If the same player takes the ball again, the default pose is thus replaced by the one
  // set below.
  Discard();
  if (effect) BlinkOnce();
  LastOwnedCharacter = owner;
  owner.AttachBall(effect);
  if (owner.IsControllable()) owner.PoseChange(BasketballPose::TripleThreat);
  // Each call starts the holding time afresh, and clearing the flag lets the penalty be reported
  // once more.
  TimerLongHold.SetRemainingTimeSec(DesignManager::GetBasketBallDesign()->LongHoldPenaltyTimeSec);
  IsCheckedLongHoldPenalty = false;
  ChangeState(Owned);
}

void BasketBallBallStateMachine::Shoot(const Vector3& shooterPosition, DesignPtr<BasketBallShootDesign> shootDesign,
                                       DesignPtr<BasketBallGoalDesign> goalDesign, float timeSecToRim,
                                       const Vector3& freeVelocity) {
  ShootInfo = {shooterPosition, std::move(shootDesign), std::move(goalDesign), timeSecToRim, freeVelocity};
  // Rebounds are timed from half of the flight: for a shot that takes 1.2 seconds to the rim, the
  // timer runs for 0.6.
  TimerReboundableInShooting.SetRemainingTimeSec(timeSecToRim * 0.5f);
  // The enumerator needs its full name because `Shoot` alone means this method here. The same goes
  // for `Rim`, `Loose` and `Pass`.
  ChangeState(BasketBallBallStateType::Shoot);
}

void BasketBallBallStateMachine::Rim() { ChangeState(BasketBallBallStateType::Rim); }

void BasketBallBallStateMachine::Loose(const Vector3& velocity, bool isGoalIn) {
  LooseInfo = {velocity, isGoalIn};
  IsEnableCatchLoose = false;
  ChangeState(BasketBallBallStateType::Loose);
}

// Doesn't touch `LastOwnedCharacter`, so the passer must already own the ball. Otherwise
// `IsOwnedMyTeam` would go by an earlier owner during the flight.
void BasketBallBallStateMachine::Pass(BasketBallCharacterStateMachine& passer,
                                      BasketBallCharacterStateMachine& receiver, Packet::BasketballPassType passType,
                                      Packet::BasketballReceiveType receiveType, const Vector3& passerPosition,
                                      float passSpeedPlane, float interceptableTime) {
  PassInfo = {passer, receiver, passType, receiveType, passerPosition, passSpeedPlane, Tavi::Timer(false)};
  PassInfo.TimerInterceptable.SetRemainingTimeSec(interceptableTime);
  // Allows one successful `TryIntercept` for each pass.
  TriedIntercept = false;
  ChangeState(BasketBallBallStateType::Pass);
}

// Detaches the ball, but keeps both its state and `LastOwnedCharacter`; changing these is up to
// the caller. A ball that nobody has owned yet is left alone.
void BasketBallBallStateMachine::Discard() {
  if (!LastOwnedCharacter) return;
  if (LastOwnedCharacter->IsControllable()) LastOwnedCharacter->PoseChange(BasketballPose::Default);
  Object().SetParent(nullptr);
}

void BasketBallBallStateMachine::Hide() {
  Discard();
  // Cleared only after `Discard`, which needs the owner to reset the pose and detach the ball.
  LastOwnedCharacter = nullptr;
  Object().SetActive(false);
}

// ---------- queries ----------

bool BasketBallBallStateMachine::IsOwned(bool onlyOnHand) const {
  // With `onlyOnHand` false, a ball in a pass counts as owned, so it still belongs to the passer's
  // team until someone takes it.
  return Is(Owned) || (!onlyOnHand && Is(BasketBallBallStateType::Pass));
}

bool BasketBallBallStateMachine::IsOwned(const BasketBallCharacterStateMachine& owner) const {
  return Is(Owned) && LastOwnedCharacter == &owner;
}

bool BasketBallBallStateMachine::IsOwnedMyTeam(const BasketBallCharacterStateMachine& mine) const {
  return IsOwned(false) && LastOwnedCharacter && LastOwnedCharacter->IsMyTeam(mine);
}

bool BasketBallBallStateMachine::HasLongHoldPenalty(const BasketBallCharacterStateMachine& owner) const {
  return IsOwned(owner) && TimerLongHold.IsExpired();
}

float BasketBallBallStateMachine::GetLongHoldPenalty(const BasketBallCharacterStateMachine& owner) const {
  return HasLongHoldPenalty(owner) ? DesignManager::GetBasketBallDesign()->LongHoldPenaltyValue : 1;
}

// Returns true once per possession, at the first call after the time has run out. The flag stays
// set until the next `Own`.
bool BasketBallBallStateMachine::TryCheckLongHoldPenalty(const BasketBallCharacterStateMachine& owner) {
  if (IsCheckedLongHoldPenalty || !HasLongHoldPenalty(owner)) return false;
  return IsCheckedLongHoldPenalty = true;
}

std::optional<Vector3> BasketBallBallStateMachine::CalculatePredictedPosition(float deltaTime) const {
  auto* state = dynamic_cast<StateBase*>(CurrentState());
  // The cast gives null if there is no current state or it isn't a `StateBase`; then there is no
  // prediction.
  return state ? state->CalculatePredictedPosition(*this, deltaTime) : std::nullopt;
}

static BasketballInterceptType InterceptTypeOf(bool isChest, bool isNear, bool isLeft) {
  // Adds up 4 for far, 2 for any pass but a chest pass and 1 for right, so the enumerators must
  // keep this order. A near chest pass on the left gives 0, a far one on the right 5.
  return BasketballInterceptType((isNear ? 0 : 4) + (isChest ? 0 : 2) + (isLeft ? 0 : 1));
}

std::optional<BasketballInterceptType> BasketBallBallStateMachine::TryIntercept(const Vector3& position,
                                                                                float deltaTime) {
  constexpr float reach = 3, nearReach = 1.75f, across = 90;
  // Until the ball has a velocity, nobody can tell where it will be.
  bool isPassing = Is(BasketBallBallStateType::Pass) && !TriedIntercept && Velocity != Vector3();
  auto predicted = CalculatePredictedPosition(deltaTime);
  // The ball must still be interceptable when the player gets there: 0.4 seconds ahead is too late
  // if 0.3 remain. Failing here or below leaves `TriedIntercept` unset, so a later call may
  // succeed.
  if (!isPassing || !predicted || deltaTime > PassInfo.TimerInterceptable.RemainingSec()) return std::nullopt;
  // Heights are dropped, so the reach is measured along the ground.
  Vector3 here = SetZeroY(position), toBall = SetZeroY(*predicted) - here;
  float angle = Engine::SignedAngle(PassInfo.PasserPosition - here, toBall, Vector3::Up()), distance = toBall.Length();
  float tolerance = DesignManager::GetBasketBallDesign()->InterceptAngle;
  // The angle lies between the directions to the passer and to the predicted ball, and must be
  // near 90 degrees on either side. With a tolerance of 30, -70 is 20 off and passes, while 40 is
  // 50 off and fails.
  if (distance > reach || std::abs(std::abs(angle) - across) > tolerance) return std::nullopt;
  TriedIntercept = true;
  return InterceptTypeOf(TypeDesign::IsChestPass(PassInfo.PassType), distance <= nearReach, angle < 0);
}

// ---------- appearance ----------

void BasketBallBallStateMachine::SetMaterial(Engine::NameId property, float value) {
  for (auto* renderer : Object().GetAllInTree<Engine::MeshRenderer>())
    renderer->WritableMaterial().SetFloat(property, value);
}

void BasketBallBallStateMachine::Blink(bool enable) {
  // The materials are written only when the value changes, so repeated calls with the same value
  // cost little.
  if (std::exchange(isBlink, enable) != enable) SetMaterial(Property::BasketBallReboundBlink, enable ? 1 : 0);
}

void BasketBallBallStateMachine::BlinkOnce() {
  SetMaterial(Property::OneBlinkTime, float(Engine::Clock::Current().Time()));
}

void BasketBallBallStateMachine::EnableTrail(bool enable, bool clear) {
  if (!trailRenderer) return;
  // Stopping and clearing are separate: without `clear`, this doesn't wipe what the trail has
  // already drawn.
  trailRenderer->emitting = enable;
  if (clear) trailRenderer->Clear();
}

}  // namespace Game
