/*
 * Turns calls for a player's action into changes of state, and keeps the data that the states
 * share. An action first clears or fills its info and then calls ChangeState, so that the new
 * state finds its input. Screens, boxouts and post-up defence are also switched off here: the
 * server is told, and the player goes back to Idle. Poses and marks exist beside the states. A
 * pose changes at once and is then announced, while a mark is only requested and takes effect in
 * MarkFromServer. OnCreate must run first, because it finds the components that the other methods
 * use without a check.
 */
#include "game/basketball/basketball_character_state_machine.h"

#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/bodies/collider_base.h"
#include "engine/clock.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/court_objects.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/user_model.h"

namespace Game {

using Engine::Vector3;
using Packet::BasketballPose;
using Tavi::Constant;
using Tavi::ValueEx::SetZeroY;
using enum BasketBallCharacterStateType;
using StealTiming = TypeDesign::BasketBallStealTiming;

// ---------- creation ----------

BasketBallCharacterStateMachine* BasketBallCharacterStateMachine::Of(const CharacterObjectBase* character) {
  // A null character gives null, so callers have to check the result.
  return character ? character->Object().Get<BasketBallCharacterStateMachine>() : nullptr;
}

void BasketBallCharacterStateMachine::OnCreate() {
  parent = Object().Get<CharacterObjectDefault>();
  movement = Object().Get<CharacterMovementDefault>();
  animator = Object().Get<Engine::Animator>();
  boneHead = Object().Find(Constant::CharacterBone::CharacterHead);
  boneBall = Object().Find(Constant::CharacterBone::BasketBallCatch);
  // Each function registers its own group of states with this player. They run after the
  // components are found, so they can already use them. A new group has to be added to this list.
  for (auto* add : {AddIdleStates, AddShootStates, AddBlockState, AddReboundState, AddPassStates, AddStealState,
                    AddInterceptState, AddLooseBallStates, AddPenetrationStates, AddScreenStates, AddPostupStates})
    add(*this);
}

void BasketBallCharacterStateMachine::OnStart() {
  // Without a design, the colliders keep the sizes they already have.
  if (auto design = DesignManager::GetBasketBallDesign()) {
    movement->SetColliderRadius(design->ColliderRadiusNormal);
    if (colliderDefense)
      colliderDefense->SetSize(
          {2 * design->ColliderRadiusDefenseNear, colliderDefense->Size().y, 2 * design->ColliderRadiusNormal});
  }
  // The defence collider starts switched off, with or without a design.
  SetActiveColliderDefense(false);
  floatingUserName = Object().GetInTree<UserNameObjectBasketBall>();
}

// ---------- identity and position ----------

CharacterControllerBase* BasketBallCharacterStateMachine::GetController() const { return movement->Controller(); }

bool BasketBallCharacterStateMachine::IsControllable() const {
  // A player without a controller counts as not controllable. Callers rely on this to decide which
  // client may act and send.
  auto* controller = GetController();
  return controller && controller->IsControllable();
}

int BasketBallCharacterStateMachine::UserIndex() const { return parent->Model()->UserIdx; }

TypeDesign::ContentsPosition BasketBallCharacterStateMachine::ContentsPosition() const {
  return parent->Model()->ContentsStorageModel->Current().second;
}

float BasketBallCharacterStateMachine::GetStatDetail(TypeDesign::CharacterStatDetailType type) const {
  auto contents = parent->Model()->ContentsStorageModel->Get();
  // Contents may exist without a StatModel. This gives 0 as well.
  return contents && contents->StatModel ? contents->StatModel->GetStatDetail(type) : 0;
}

Vector3 BasketBallCharacterStateMachine::PlanePosition() const { return SetZeroY(Position()); }
Vector3 BasketBallCharacterStateMachine::WayToRim() const { return WorldInfo->RimCenterPosPlane - PlanePosition(); }

void BasketBallCharacterStateMachine::LookAt(const Vector3& planePosition) {
  // The height is removed, so that the player stays upright. If the point is where they stand,
  // there is no direction to look in, and they keep their rotation.
  Vector3 way = SetZeroY(planePosition - Position());
  if (way.Length() > 1e-4f) Object().SetRotation(Engine::Quaternion::LookRotation(way));
}

// ---------- queries ----------

bool BasketBallCharacterStateMachine::IsShooting(bool includeFake) const {
  // In ShootPhase1, ShootFake can still turn the shot into a fake, so that phase only counts if
  // the caller asks for it.
  return Is(ShootPhase2) || (includeFake && Is(ShootPhase1));
}

bool BasketBallCharacterStateMachine::InPostupAttack() const {
  // PostupAttackEnd is not in this list, so a player in that state no longer counts.
  return In({PostupAttackBegin, PostupAttackIdle, PostupAttackAction});
}

bool BasketBallCharacterStateMachine::IsReadyToPlay() const {
  return Pose == BasketballPose::TripleThreat || Pose == BasketballPose::Dribble;
}

bool BasketBallCharacterStateMachine::IsDefenseNear() const {
  return Pose == BasketballPose::DefenceNear && MarkedCharacter;
}

bool BasketBallCharacterStateMachine::IsDefenseFar() const {
  // DefenceNear without a mark counts as far. So a player is never near and far at once, and
  // losing the mark turns near into far without a change of pose.
  return Pose == BasketballPose::DefenceFar || (Pose == BasketballPose::DefenceNear && !MarkedCharacter);
}

StealTiming BasketBallCharacterStateMachine::GetStealTiming() const {
  float now = float(Engine::Clock::Current().Time());
  // The begin belongs to the window and the end doesn't: from 10 to 10.5, the timing counts at 10
  // but not at 10.5. It runs out by itself, without anybody resetting `stealTiming`.
  return now >= stealTimingDuration.begin && now < stealTimingDuration.end ? stealTiming : StealTiming::None;
}

// ---------- the ball ----------

void BasketBallCharacterStateMachine::Idle(bool useTriggerIdle, bool isImmediately) {
  IdleInfo = {useTriggerIdle, isImmediately};
  // `StateType::` is needed wherever a method has the same name as a state, because the method
  // hides the name that `using enum` brings in. ShootPhase1 has no such method and needs no
  // prefix.
  ChangeState(StateType::Idle);
}

void BasketBallCharacterStateMachine::Ceremony(StateCeremonyInfo::Type type, int value) {
  CeremonyInfo = {type, value};
  ChangeState(StateType::Ceremony);
}

void BasketBallCharacterStateMachine::Shoot() {
  auto design = ChooseShoot();
  // If no shot fits, nothing changes, and the infos of the last shot stay as they are.
  if (!design) return;
  ShootInfo.Clear();
  // ShootFake does nothing once IsSetResponse is true, so the decision about the last shot must be
  // gone before a new one begins.
  ShootFakeInfo.Clear();
  ShootInfo.UserIndex = UserIndex();
  ShootInfo.ShootDesign = std::move(design);
  ChangeState(ShootPhase1);
}

// Decides whether the shot is a fake, at most once for each shot and only during ShootPhase1. At
// any other time, the call has no effect.
void BasketBallCharacterStateMachine::ShootFake(bool fake) {
  // Without a connection, this doesn't count as decided, so that a later call tells the others.
  if (!Is(ShootPhase1) || ShootFakeInfo.IsSetResponse || !IsHeard()) return;
  ShootFakeInfo.Set(UserIndex(), fake);
  if (!IsSimulator) PacketHandlerWorld::BasketballShootFakeClientNotify(ShootFakeInfo);
}

void BasketBallCharacterStateMachine::Block() {
  BlockInfo.Clear();
  // Set before the change of state, so that it already holds when the new state begins. Steal does
  // the same.
  IsKeepMark = true;
  ChangeState(StateType::Block);
}

void BasketBallCharacterStateMachine::Rebound() {
  ReboundInfo.Clear();
  ChangeState(StateType::Rebound);
}

void BasketBallCharacterStateMachine::Pass() {
  // The method takes no receiver, so the state begins with an empty PassInfo.
  PassInfo.Clear();
  ChangeState(StateType::Pass);
}

void BasketBallCharacterStateMachine::Steal() {
  StealInfo.Clear();
  IsKeepMark = true;
  ChangeState(StateType::Steal);
}

// Doesn't look at the ball. Whether it is loose and has touched the ground, as IsEnableCatchLoose
// tells, isn't checked at this point.
void BasketBallCharacterStateMachine::CatchLooseBall(bool isLow) {
  CatchLooseBallInfo.Clear();
  CatchLooseBallInfo.UserIndex = UserIndex();
  CatchLooseBallInfo.IsLow = isLow;
  ChangeState(StateType::CatchLooseBall);
}

void BasketBallCharacterStateMachine::CatchLooseBallDiving() {
  CatchLooseBallDivingInfo.Clear();
  ChangeState(StateType::CatchLooseBallDiving);
}

void BasketBallCharacterStateMachine::Intercept(BasketBallCharacterStateMachine* passer,
                                                BasketBallCharacterStateMachine* receiver,
                                                const Vector3& passerPosition, Packet::BasketballInterceptType type) {
  InterceptInfo.Clear();
  InterceptInfo.UserIndex = UserIndex();
  InterceptInfo.PasserCharacter = passer;
  InterceptInfo.ReceiverCharacter = receiver;
  // Kept as a value of its own, because the passer may have moved on since the pass.
  InterceptInfo.PasserPosition = passerPosition;
  InterceptInfo.InterceptType = type;
  ChangeState(StateType::Intercept);
}

void BasketBallCharacterStateMachine::PassRequest() {
  constexpr float pause = 1.5f;
  PassRequested = true;
  // The timer is only started here, not checked. Another call within the 1.5 s would start it
  // again and send another message, so callers have to look at it first.
  TimerPassRequest.SetRemainingTimeSec(pause);
  PacketHandlerWorld::BasketballPassRequestClientNotify(UserIndex());
}

// Only moves the ball's object to the hand and leaves the ball's state alone. The effect is a
// blink of the player, not of the ball.
void BasketBallCharacterStateMachine::AttachBall(bool effect) {
  auto& held = WorldInfo->Ball->Object();
  held.SetParent(boneBall, false);
  // Puts the ball's centre on the bone. Without this, it would keep an offset from its former
  // parent.
  held.SetLocalPosition({});
  if (effect) parent->BlinkOnce();
}

// ---------- penetration, screens and contacts ----------

void BasketBallCharacterStateMachine::KnockBack(Packet::BasketballKnockBackType type) {
  KnockBackInfo.Clear();
  KnockBackInfo.Type = type;
  ChangeState(StateType::KnockBack);
}

void BasketBallCharacterStateMachine::Penetration() {
  PenetrationInfo.Clear();
  // A drive has two states, each with its own info. Both are cleared here, so that the second
  // can't begin with data of an earlier drive.
  PenetrationMoveInfo.Clear();
  ChangeState(StateType::Penetration);
}

// Only makes a note in AnkleBreakInfo. The player's state changes when AnkleBreak is called.
void BasketBallCharacterStateMachine::SetCheckingAnkleBreak(BasketBallCharacterStateMachine* target, bool isLeft) {
  AnkleBreakInfo.SetChecking(UserIndex(), target, isLeft);
}

// Replaces these three fields without clearing the info first, so the rest of it stays.
void BasketBallCharacterStateMachine::AnkleBreak(float angle, bool isStrong, bool isLeft) {
  AnkleBreakInfo.Angle = angle;
  AnkleBreakInfo.IsStrong = isStrong;
  AnkleBreakInfo.IsLeft = isLeft;
  ChangeState(StateType::AnkleBreak);
}

void BasketBallCharacterStateMachine::Screen(bool enable) {
  if (enable) return ChangeState(StateType::Screen);
  // Switching off only counts for a player who is still in the screen. A late call neither
  // interrupts another action nor sends a message.
  if (!Is(StateType::Screen)) return;
  PacketHandlerWorld::BasketballScreenClientNotify(UserIndex(), false);
  Idle(true, false);
}

void BasketBallCharacterStateMachine::ScreenFail(BasketBallCharacterStateMachine* source) {
  ScreenFailInfo.Source = source;
  ChangeState(StateType::ScreenFail);
}

void BasketBallCharacterStateMachine::ScreenCollision(bool isLeft) {
  ScreenCollisionInfo.Clear();
  ScreenCollisionInfo.UserIndex = UserIndex();
  ScreenCollisionInfo.IsLeft = isLeft;
  ChangeState(StateType::ScreenCollision);
}

void BasketBallCharacterStateMachine::PivotRotation(Packet::BasketballPivotRotationType type) {
  PivotRotationInfo = {UserIndex(), type};
  ChangeState(StateType::PivotRotation);
}

// Switching off doesn't change the state. It only sets IsEnabled to false, and it is up to the
// running state to react to that. The target is removed in both cases.
void BasketBallCharacterStateMachine::PostupAttack(bool enable) {
  PostupAttackInfo.UserIndex = UserIndex();
  PostupAttackInfo.IsEnabled = enable;
  PostupAttackInfo.Target = nullptr;
  if (enable) ChangeState(PostupAttackBegin);
}

// Unlike Screen and Boxout, switching off doesn't ask for the present state: any player goes to
// Idle. So call it only for somebody who is defending a post-up.
void BasketBallCharacterStateMachine::PostupDefend(BasketBallCharacterStateMachine* target, bool enable) {
  PostupDefendInfo.UserIndex = UserIndex();
  PostupDefendInfo.Target = enable ? target : nullptr;
  PostupDefendInfo.IsEnabled = enable;
  if (enable) return ChangeState(PostupDefendBegin);
  // Sent after the info is filled, so the message carries IsEnabled as false and no target.
  PacketHandlerWorld::BasketballPostupDefendClientNotify(PostupDefendInfo);
  Idle(true, false);
}

void BasketBallCharacterStateMachine::Boxout(bool enable) {
  if (enable) return ChangeState(StateType::Boxout);
  // As with a screen, a player who has already left the boxout isn't disturbed.
  if (!Is(StateType::Boxout)) return;
  PacketHandlerWorld::BasketballBoxoutClientNotify(UserIndex(), false);
  Idle(true, false);
}

// ---------- poses and marks ----------

void BasketBallCharacterStateMachine::PoseChange(BasketballPose pose) {
  // Stores the new pose and compares it with the old one in one step. Calling this again with the
  // same pose, even in each frame, neither repeats the animation nor sends a message.
  if (std::exchange(Pose, pose) == pose) return;
  AnimatePose();
  // The player may have no WorldInfo or World yet. The match then counts as not over.
  bool isOver = WorldInfo && WorldInfo->World && WorldInfo->World->isEnd;
  // Only the client that controls the player sends the pose. The others call this as well, and
  // would otherwise send it back.
  if (IsControllable() && !IsSimulator && !isOver)
    PacketHandlerWorld::BasketballPoseChangeClientNotify(UserIndex(), pose);
}

bool BasketBallCharacterStateMachine::IsHeard() const { return IsSimulator || WorldObjectBasketBall::IsHeard(); }

void BasketBallCharacterStateMachine::Mark(BasketBallCharacterStateMachine* target) {
  // Without a connection, this doesn't count as requested, so that a later call asks again.
  if (IsSimulator || RequestedMarkedCharacter == target || !WorldObjectBasketBall::IsHeard()) return;
  RequestedMarkedCharacter = target;
  PacketHandlerWorld::BasketballMarkClient(UserIndex(), target);
}

void BasketBallCharacterStateMachine::MarkFromServer(BasketBallCharacterStateMachine* target) {
  // Both are set, so that Mark can ask again if the server decides otherwise. If A was requested
  // and the server answers B, a later Mark for A is sent.
  MarkedCharacter = RequestedMarkedCharacter = target;
  // The pose itself is the same, but whether a defence counts as near or far depends on the mark.
  AnimatePose();
}

// Works on this client only and sends nothing. The request is forgotten, too, so the same target
// can be requested again.
void BasketBallCharacterStateMachine::ClearMark() {
  MarkFromServer(nullptr);
  SetActiveColliderDefense(false);
}

void BasketBallCharacterStateMachine::SetActiveColliderDefense(bool active) {
  if (colliderDefense) colliderDefense->SetEnabled(active);
}

void BasketBallCharacterStateMachine::SetStealTiming(StealTiming timing) {
  constexpr float always = 3600;
  stealTiming = timing;
  auto design = DesignManager::GetBasketBallStealDesign(timing);
  // The window is measured on the engine's clock, not from this call. Without a design it begins
  // at 0, so the timing counts at once.
  stealTimingDuration = design ? design->CalculateTime() : BasketBallStealDesign::Window{0, always};
}

void BasketBallCharacterStateMachine::ChangeDribbleHand(BasketBallCharacterStateMachine& owner) {
  // Only a player who holds the ball and already dribbles can change hands.
  if (!owner.WorldInfo->Ball->IsOwned(owner) || owner.Pose != BasketballPose::Dribble) return;
  Vector3 toRim = owner.WayToRim(), forward = owner.Object().Forward();
  // The sign tells on which side of the player the rim is. Facing (0, 0, 1) with the rim towards
  // (1, 0, 0), this is 0 - 1 = -1, so the left hand dribbles. With the rim straight ahead or
  // behind, it is 0 and the right hand does.
  owner.AnimateDribbleLeft(toRim.z * forward.x - toRim.x * forward.z < 0);
}

}  // namespace Game
