/*
 * Turns the animator's parameters into joint rotations, frame by frame. PoseBeneathClips first
 * lets Advance move the blend shares and the step cycle on, then CurrentPose layers the poses by
 * these shares, and Apply writes the result to the joints that OnCreate found. The shares last
 * from frame to frame, so a new state fades in instead of snapping.
 */
#include "game/character/figure.h"

#include <utility>

#include "core/constant.h"
#include "engine/scene_object.h"
#include "net/schema/types.h"

namespace Game {

using Engine::MoveTowards, Engine::Quaternion;
using Packet::MoveState, Packet::CharacterActionType;
using Names = Tavi::Constant::CharacterAnimator;

void Figure::OnCreate() {
  animator = Object().GetOrAdd<Engine::Animator>();
  animator->ground = this;
  hips = Object().Find("Bip001");
  spine = Object().Find("Bip001 Spine1");
  head = Object().Find("Bip001 Head");
  leftArm = FindLimb("L", "UpperArm", "Forearm", "Hand");
  rightArm = FindLimb("R", "UpperArm", "Forearm", "Hand");
  leftLeg = FindLimb("L", "Thigh", "Calf", "Foot");
  rightLeg = FindLimb("R", "Thigh", "Calf", "Foot");
  // Remembered once, because Apply sets the height anew from it. Adding to the current height
  // would let the hips drift.
  if (hips) hipsHeight = hips->LocalPosition().y;
  // Different starting times keep neighbours from breathing and walking in step.
  auto& place = Object().Position();
  seconds = Engine::Repeat(place.x * 3.7f + place.z * 5.3f, 60);
  phase = Engine::Repeat(seconds, 1);
}

// Builds names such as "Bip001 L Thigh". The sign in `outward` mirrors the spread, so that equal
// angles move both sides away from the body.
Figure::Limb Figure::FindLimb(const char* side, const char* upper, const char* lower, const char* end) {
  auto find = [&](const char* part) { return Object().Find(std::string("Bip001 ") + side + " " + part); };
  return {find(upper), find(lower), find(end), *side == 'L' ? -1.f : 1.f};
}

void Figure::PoseBeneathClips(float delta) {
  Advance(delta);
  Apply(CurrentPose());
}

void Figure::Advance(float delta) {
  auto state = MoveState(animator->GetInteger(Names::AnimIDMoveState));
  auto action = CharacterActionType(animator->GetInteger(Names::ActionType));
  bool sits = action == CharacterActionType::Sit || action == CharacterActionType::SitBeautyShop;
  bool isOnGround = state == MoveState::Ground;
  // The move state changes from `Jump` to `FreeFall` soon after the start, but the pose is that of a jump while the
  // figure rises.
  float before = std::exchange(height, Object().Position().y);
  bool jumps = state == MoveState::Jump || (state == MoveState::FreeFall && height > before);
  float speed = std::min(animator->GetFloat(Names::AnimIDSpeed), 30.f);
  // The rate is the inverse of the time for a full change: 4 takes a quarter of a second, 2 takes
  // half a second.
  auto follow = [&](float& value, float wanted, float perSecond) {
    value = MoveTowards(value, wanted, delta * perSecond);
  };
  // Must run before jumping and falling are updated, as they still tell that the figure was in the
  // air. A hop too short to bring their sum above 0.5 causes no landing.
  if (isOnGround && jumping + falling > 0.5f) landing = 1;
  follow(landing, 0, 4);
  // Fully blended in from a speed of 1.2. Running starts at 2 and is complete at 4.5, so 3.25 asks
  // for half of it.
  follow(moving, isOnGround && !sits ? Engine::Clamp01(speed / 1.2f) : 0, 7);
  follow(running, Engine::InverseLerp(2, 4.5f, speed), 5);
  follow(jumping, jumps, jumps ? 9 : 5);
  follow(falling, !jumps && !isOnGround, 9);
  follow(sitting, sits ? 1 : 0, 2);
  follow(alert, animator->GetInteger(Names::Pose) ? 1 : 0, 5);
  Turn(delta);
  // The distance covered in one cycle of two steps. Dividing by it keeps the feet in time with the
  // ground: at a walk, a speed of 1.3 gives one cycle per second.
  float stride = Engine::Lerp(1.3f, 2.9f, running);
  phase = Engine::Repeat(phase + speed * delta / stride, 1);
  seconds += delta;
}

// Without a direction from the animator, the figure walks straight ahead.
void Figure::Turn(float delta) {
  Engine::Vector2 way{animator->GetFloat(Names::VelocityX), animator->GetFloat(Names::VelocityZ)};
  // Only the direction counts, not its length. The threshold also keeps the division away from
  // zero.
  way = way.Length() > 0.2f ? way / way.Length() : Engine::Vector2{0, 1};
  right = MoveTowards(right, way.x, delta * 6);
  ahead = MoveTowards(ahead, way.y, delta * 6);
}

// Later layers cover earlier ones, so a share of 1 for sitting hides all the rest. The curve
// softens both ends of a blend: 0.25 becomes about 0.16, while 0.5 stays.
FigurePose Figure::CurrentPose() const {
  auto pose = FigurePose::Idle(seconds);
  auto mix = [&](float share, auto make) {
    if (share > 0) pose = Lerp(pose, make(), share * share * (3 - 2 * share));
  };
  mix(moving, [&] { return FigurePose::Moving(phase, running, right, ahead); });
  // During a match, the knees are always a little bent.
  mix(alert * 0.45f, [] { return FigurePose::Crouch(); });
  mix(landing * 0.75f, [] { return FigurePose::Crouch(); });
  mix(falling, [&] { return FigurePose::Fall(seconds); });
  mix(jumping, [] { return FigurePose::Jump(); });
  mix(sitting, [&] { return FigurePose::Sit(seconds); });
  return pose;
}

void Figure::Apply(const FigurePose& pose) {
  if (!hips || !spine || !head) return;
  hips->SetLocalPosition({hips->LocalPosition().x, hipsHeight + pose.lift, -pose.back});
  hips->SetLocalRotation(Quaternion::FromEuler(0, pose.heading - 0.4f * pose.twist, pose.sway));
  // Added to the turn of the hips, the heading cancels out and exactly one twist is left: -0.4 +
  // 1.4. The sway is undone in the same way, so the chest stays upright.
  spine->SetLocalRotation(Quaternion::FromEuler(pose.lean, 1.4f * pose.twist - pose.heading, -pose.sway));
  head->SetLocalRotation(Quaternion::FromEuler(pose.nod, pose.turn, 0));
  // Elbows and knees bend in opposite directions, hence the sign. A limb without its upper or
  // lower joint is skipped.
  auto bend = [](const Limb& limb, const FigurePose::Limb& to, float lowerSign) {
    if (!limb.upper || !limb.lower) return;
    limb.upper->SetLocalRotation(Quaternion::FromEuler(-to.swing, 0, limb.outward * to.spread));
    limb.lower->SetLocalRotation(Quaternion::FromEuler(lowerSign * to.bend, 0, 0));
  };
  bend(leftArm, pose.leftArm, -1);
  bend(rightArm, pose.rightArm, -1);
  bend(leftLeg, pose.leftLeg, 1);
  bend(rightLeg, pose.rightLeg, 1);
  // High heels tilt the feet around their z axis, which therefore has to run across the foot.
  static const auto across = Quaternion::FromEuler(0, 90, 0);
  for (auto [leg, to] : {std::pair(&leftLeg, &pose.leftLeg), std::pair(&rightLeg, &pose.rightLeg)})
    if (leg->end) leg->end->SetLocalRotation(Quaternion::FromEuler(AnkleOf(*to), 0, 0) * across);
}

}  // namespace Game
