// Tells the animator what a basketball player does: a trigger for each action, and numbers for its variants.
#include "engine/tween.h"
#include "game/basketball/basketball_character_state_machine.h"

namespace Game {

using Engine::IdOf;
using Packet::BasketballPose;

namespace {

// Value and Value2 are shared by the actions below, so a number in them means something only
// together with the trigger that was set. The same 1 is a weak block after Block and a move to the
// right after PenetrationMove.
constexpr Engine::NameId Value = IdOf("Value"), Value2 = IdOf("Value2"), AniSpeedRate = IdOf("AniSpeedRate"),
                         PoseId = IdOf("Pose"), DribbleLeft = IdOf("DribbleLeft");
constexpr int UpperBody = 1;

}  // namespace

// The first number goes into Value and the second into Value2, so callers may pass two at most,
// the size of `names`. A parameter that gets no number keeps what an earlier action left there: a
// pass after a block replaces Value, while Value2 still holds the block's height.
void BasketBallCharacterStateMachine::Animate(Engine::NameId trigger, std::initializer_list<int> values) {
  animator->SetTrigger(trigger);
  Engine::NameId names[] = {Value, Value2};
  auto* name = names;
  for (int value : values) animator->SetInteger(*name++, value);
}

void BasketBallCharacterStateMachine::AnimateIdle(bool isImmediately) {
  Animate(IdOf("Idle"), {isImmediately ? 0 : 1});
}
void BasketBallCharacterStateMachine::AnimateCeremony(StateCeremonyInfo::Type type, int value) {
  Animate(IdOf("Ceremony"), {int(type), value});
}
// The pose is a lasting number without a trigger. While IsDefenseFar holds, DefenceFar is shown
// instead, and Pose itself stays unchanged, so the next call after that can show it again.
void BasketBallCharacterStateMachine::AnimatePose() {
  animator->SetInteger(PoseId, int(IsDefenseFar() ? BasketballPose::DefenceFar : Pose));
}
// The animator itself holds the dribbling side, as 1 for left and 0 for right. IsDribbleLeft reads
// it back from there, and takes any number but 0 as left.
void BasketBallCharacterStateMachine::AnimateDribbleLeft(bool left) { animator->SetFloat(DribbleLeft, left ? 1 : 0); }
bool BasketBallCharacterStateMachine::IsDribbleLeft() const { return animator->GetFloat(DribbleLeft) != 0; }
void BasketBallCharacterStateMachine::SetAnimateSpeed(float rate) { animator->SetFloat(AniSpeedRate, rate); }

// ---------- the ball ----------

void BasketBallCharacterStateMachine::AnimateShootPhase1() { Animate(IdOf("ShootPhase1")); }
// ShootInfo.ShootDesign must be set before this call and before AnimateShootBlocked, because both
// read it without a null check.
void BasketBallCharacterStateMachine::AnimateShootPhase2() {
  Animate(IdOf("ShootPhase2"), {ShootInfo.ShootDesign->AnimId});
}
void BasketBallCharacterStateMachine::AnimateShootFakeExit() { Animate(IdOf("ShootFakeExit")); }
void BasketBallCharacterStateMachine::AnimateShootBlocked() {
  Animate(IdOf("ShootBlocked"), {int(ShootInfo.ShootDesign->BlockReaction)});
}
// The flags are turned around here: strong and low are 0, weak and high are 1. A strong, high
// block sends 0 and 1.
void BasketBallCharacterStateMachine::AnimateBlock(bool strong, bool isLow) {
  Animate(IdOf("Block"), {strong ? 0 : 1, isLow ? 0 : 1});
}
void BasketBallCharacterStateMachine::AnimateRebound(TypeDesign::BasketBallReboundType type) {
  Animate(IdOf("Rebound"), {int(type)});
}
void BasketBallCharacterStateMachine::AnimatePass(Packet::BasketballPassType type) {
  Animate(IdOf("Pass"), {int(type)});
}
void BasketBallCharacterStateMachine::AnimatePassReceiveReady(Packet::BasketballReceiveType type) {
  Animate(IdOf("PassReceiveReady"), {int(type)});
}
void BasketBallCharacterStateMachine::AnimatePassReceive(Packet::BasketballReceiveType type) {
  Animate(IdOf("PassReceive"), {int(type)});
}
void BasketBallCharacterStateMachine::AnimatePassRequest() { Animate(IdOf("PassRequest")); }
void BasketBallCharacterStateMachine::AnimateSteal() { Animate(IdOf("Steal")); }
void BasketBallCharacterStateMachine::AnimateIntercept() {
  Animate(IdOf("Intercept"), {int(InterceptInfo.InterceptType)});
}
void BasketBallCharacterStateMachine::AnimateCatchLooseBall(bool low) {
  Animate(IdOf("CatchLooseBall"), {low ? 0 : 1});
}
void BasketBallCharacterStateMachine::AnimateCatchLooseBallDiving(bool isStand, bool isCatched) {
  Animate(isStand ? IdOf("CatchLooseBallDivingStand") : IdOf("CatchLooseBallDiving"), {isCatched ? 1 : 0});
}

// ---------- penetration, screens and contacts ----------

void BasketBallCharacterStateMachine::AnimateKnockBack(Packet::BasketballKnockBackType type) {
  Animate(IdOf("KnockBack"), {int(type)});
}
void BasketBallCharacterStateMachine::AnimatePenetration() { Animate(IdOf("Penetration")); }
// Two choices are packed into one number: a post-up adds 2, and right adds 1. Left and right are
// thus 0 and 1 normally, and 2 and 3 out of a post-up.
void BasketBallCharacterStateMachine::AnimatePenetrationMove(bool isPostup, bool left) {
  Animate(IdOf("PenetrationMove"), {(isPostup ? 2 : 0) + (left ? 0 : 1)});
}
// A strong ankle break is 0 for both sides, so `left` matters only for a weak one, with 1 for left
// and 2 for right.
void BasketBallCharacterStateMachine::AnimateAnkleBreak(bool isStrong, bool left) {
  Animate(IdOf("AnkleBreak"), {isStrong ? 0 : left ? 1 : 2});
}
void BasketBallCharacterStateMachine::AnimateScreen() { Animate(IdOf("Screen")); }
void BasketBallCharacterStateMachine::AnimateScreenFail() { Animate(IdOf("ScreenFail")); }
void BasketBallCharacterStateMachine::AnimateScreenCollision(bool left) {
  Animate(IdOf("ScreenCollision"), {left ? 0 : 1});
}
void BasketBallCharacterStateMachine::AnimatePivotRotation() {
  Animate(IdOf("PivotRotation"), {int(PivotRotationInfo.Type)});
}
void BasketBallCharacterStateMachine::AnimateBoxout() { Animate(IdOf("Boxout")); }

// -1 begins a post-up, and -2 ends it. All other values are its actions.
void BasketBallCharacterStateMachine::AnimatePostupAttack(bool begin) {
  // Left is 1 here, unlike in PenetrationMove and ScreenCollision, where it adds or sends 0.
  // Ending sends one number only, so Value2 keeps the side.
  if (begin)
    Animate(IdOf("PostupAttack"), {-1, PostupAttackInfo.IsLeft ? 1 : 0});
  else
    Animate(IdOf("PostupAttack"), {-2});
}
void BasketBallCharacterStateMachine::AnimatePostupDefend() { Animate(IdOf("PostupDefend"), {-1}); }
// This uses the same trigger and the same Value as beginning and ending, so no action may have the
// number -1 or -2.
void BasketBallCharacterStateMachine::AnimatePostupAttackAction() {
  Animate(IdOf("PostupAttack"), {int(PostupActionInfo.Action)});
}
void BasketBallCharacterStateMachine::AnimatePostupDefendAction() {
  Animate(IdOf("PostupDefend"), {int(PostupActionInfo.Action)});
}

// An earlier fade is stopped first, even for an immediate change. Otherwise it would go on writing
// its own weights over the new ones.
void BasketBallCharacterStateMachine::SetAnimatorLayerUpperWeight(float weight, float duration) {
  disposableAnimWeight.Dispose();
  if (duration == 0) return animator->SetLayerWeight(UpperBody, weight);
  // Starting from the present weight avoids a jump when a fade is interrupted. If a fade towards 1
  // is stopped at 0.4 and the new target is 0, half of the new fade gives 0.4 + (0 - 0.4) * 0.5 =
  // 0.2.
  float before = animator->LayerWeight(UpperBody);
  disposableAnimWeight = Engine::Tween(duration).Subscribe(
      [=, this](float share) { animator->SetLayerWeight(UpperBody, before + (weight - before) * share); });
}

}  // namespace Game
