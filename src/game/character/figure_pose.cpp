/*
 * Computes poses as plain angles from a time or a step phase, and keeps no state. Sine waves drive
 * whatever repeats. For poses on the ground, Stand derives the height of the hips from the
 * finished leg angles; sitting takes it from the seat, and jumping and falling leave it at zero.
 * Lerp blends two poses, so that a caller can layer them.
 */
#include "game/character/figure_pose.h"

#include <algorithm>

#include "engine/maths.h"

namespace Game {

using Engine::DegToRad, Engine::Pi;

namespace {

// Counts in whole cycles, so `seconds / 3.4f` repeats every 3.4 seconds. A quarter cycle gives 1,
// a half gives 0.
float Wave(float cycles) { return std::sin(cycles * 2 * Pi); }

// The height of the hip above the sole: the upright parts of thigh, shin and foot added up. A
// straight leg gives 0.32 + 0.32 + 0.09 = 0.73, the full length.
float Reach(const FigurePose::Limb& leg) {
  constexpr float shin = FigurePose::LegLength - FigurePose::ThighLength - FigurePose::FootHeight;
  float below = leg.swing - leg.bend;
  return (FigurePose::ThighLength * std::cos(leg.swing * DegToRad) + shin * std::cos(below * DegToRad)) *
             std::cos(leg.spread * DegToRad) +
         FigurePose::FootHeight * std::cos((below - AnkleOf(leg)) * DegToRad);
}

// Sets the height of the hips so that the lower foot stands on the ground.
void Stand(FigurePose& pose) {
  // The leg that reaches lower carries the figure; using the other would push this one into the
  // ground. The crouch reaches about 0.56, so its lift is about -0.17.
  pose.lift = std::max(Reach(pose.leftLeg), Reach(pose.rightLeg)) - FigurePose::LegLength;
}

// In steps to the side, the feet meet but never cross.
FigurePose::Limb MovingLeg(float phase, float run, float outward, float ahead) {
  // The knee bends while the leg comes forward, and gives a little as it lands.
  float forward = 0.5f + 0.5f * Wave(phase + 0.3f), aside = std::abs(outward);
  // In the order swing, spread, bend. The spread can't become negative, because `aside` is at
  // least as large as the wave's part: fully sideways at a walk, it goes from 0 to 20 degrees.
  return {Wave(phase) * Engine::Lerp(27, 44, run) * ahead + run * 12 * std::max(ahead, 0.f) + 14 * aside,
          (Wave(phase) * outward + aside) * Engine::Lerp(10, 17, run),
          Engine::Lerp(6, 16, run) + forward * forward * Engine::Lerp(42, 88, run) * (1 - 0.6f * aside) + 26 * aside};
}

FigurePose::Limb MovingArm(float phase, float run) {
  float swing = Wave(phase);
  return {swing * Engine::Lerp(26, 48, run) - run * 8, Engine::Lerp(7, 12, run),
          Engine::Lerp(14, 82, run) + swing * Engine::Lerp(8, 14, run)};
}

FigurePose::Limb Lerp(const FigurePose::Limb& a, const FigurePose::Limb& b, float t) {
  return {Engine::Lerp(a.swing, b.swing, t), Engine::Lerp(a.spread, b.spread, t), Engine::Lerp(a.bend, b.bend, t)};
}

}  // namespace

FigurePose FigurePose::Idle(float seconds) {
  float breath = Wave(seconds / 3.4f), glance = Wave(seconds / 11) * Wave(seconds / 7.3f);
  FigurePose pose;
  pose.lean = 1 + breath;
  pose.nod = -1.5f * breath + 3 * Wave(seconds / 9.1f);
  // Squaring with the sign kept flattens small glances: 0.5 turns the head by 6.5 degrees, not 13.
  // It mostly looks ahead.
  pose.turn = 26 * glance * std::abs(glance);
  pose.sway = 1.2f * Wave(seconds / 6.7f);
  pose.leftArm = {2 + 1.5f * breath, 9 + breath, 12};
  pose.rightArm = {2 - breath, 9 + breath, 14};
  pose.leftLeg = {3, 3, 5};
  pose.rightLeg = {0, 3, 3};
  Stand(pose);
  return pose;
}

FigurePose FigurePose::Moving(float phase, float run, float right, float ahead) {
  FigurePose pose;
  // On a diagonal way, the hips turn so that the legs can walk forwards or backwards. The chest keeps its direction.
  pose.heading = 80 * right * ahead;
  // Expresses the way as seen from the turned hips. With right and ahead both 0.71, the heading is
  // 40 degrees, and the legs get about 0.09 sideways and 1 ahead.
  float sine = std::sin(pose.heading * DegToRad), cosine = std::cos(pose.heading * DegToRad);
  float ofLegs = right * cosine - ahead * sine;
  // Comes after `ofLegs`, which needs the old value.
  ahead = ahead * cosine + right * sine;
  pose.leftLeg = MovingLeg(phase, run, -ofLegs, ahead);
  pose.rightLeg = MovingLeg(phase + 0.5f, run, ofLegs, ahead);
  // Each arm shares its phase with the opposite leg.
  pose.leftArm = MovingArm(phase + 0.5f, run);
  pose.rightArm = MovingArm(phase, run);
  pose.lean = Engine::Lerp(3, 13, run) * std::max(ahead, 0.2f);
  pose.twist = Wave(phase) * Engine::Lerp(6, 11, run);
  // Turns the head back against the twist, which keeps the gaze nearly steady.
  pose.turn = -0.8f * pose.twist;
  pose.nod = -0.7f * pose.lean;
  pose.sway = Wave(phase + 0.25f) * Engine::Lerp(2.5f, 3.5f, run);
  // Overwrites the lift, so the height of the flight has to be added afterwards.
  Stand(pose);
  // Between two steps of a run, both feet are in the air.
  pose.lift += run * 0.07f * std::abs(Wave(phase + 0.05f));
  return pose;
}

FigurePose FigurePose::Crouch() {
  FigurePose pose;
  pose.lean = 22;
  pose.nod = -14;
  pose.leftArm = pose.rightArm = {-24, 26, 30};
  pose.leftLeg = pose.rightLeg = {48, 6, 84};
  Stand(pose);
  return pose;
}

// No Stand here or in Fall, since no foot carries the weight.
FigurePose FigurePose::Jump() {
  FigurePose pose;
  pose.lean = 4;
  pose.nod = -10;
  pose.leftArm = {150, 24, 18};
  pose.rightArm = {118, 30, 26};
  pose.leftLeg = {52, 4, 78};
  pose.rightLeg = {-14, 5, 30};
  return pose;
}

FigurePose FigurePose::Fall(float seconds) {
  float flutter = Wave(seconds * 2.6f);
  FigurePose pose;
  pose.lean = 8;
  pose.nod = 10;
  pose.leftArm = {14, 98 + 12 * flutter, 16};
  pose.rightArm = {14, 98 - 12 * flutter, 16};
  pose.leftLeg = {24 + 5 * flutter, 9, 34};
  pose.rightLeg = {4 - 5 * flutter, 9, 26};
  return pose;
}

FigurePose FigurePose::Sit(float seconds) {
  float breath = Wave(seconds / 3.6f), swing = Wave(seconds / 2.3f);
  FigurePose pose;
  // 0.45 + 0.1 - 0.73 = -0.18: the hip joints end up 0.1 above the seat.
  pose.lift = SeatHeight + 0.1f - LegLength;
  pose.back = SeatDistance;
  pose.lean = -4 + breath;
  pose.nod = 3 - breath;
  pose.turn = 16 * Wave(seconds / 8.7f) * Wave(seconds / 5.9f);
  pose.leftArm = {24, 8, 34};
  pose.rightArm = {24, 8, 34};
  pose.leftLeg = {86, 5, 82 + 7 * swing};
  pose.rightLeg = {86, 5, 82 - 7 * swing};
  return pose;
}

// A soft limit. Small angles pass almost unchanged, and large ones approach 45 without passing it:
// -36 gives about -33, and 90 gives about 44.
float AnkleOf(const FigurePose::Limb& leg) {
  constexpr float most = 45;
  float level = (leg.swing - leg.bend) / most;
  return most * level / std::sqrt(std::sqrt(1 + level * level * level * level));
}

FigurePose Lerp(const FigurePose& a, const FigurePose& b, float t) {
  auto mix = [&](float FigurePose::*part) { return Engine::Lerp(a.*part, b.*part, t); };
  // The values fill the fields in the order of their declaration. As they are all floats, a
  // changed order would compile and mix up the angles.
  return {mix(&FigurePose::lift),          mix(&FigurePose::back),        mix(&FigurePose::sway),
          mix(&FigurePose::heading),       mix(&FigurePose::lean),        mix(&FigurePose::twist),
          mix(&FigurePose::nod),           mix(&FigurePose::turn),        Lerp(a.leftArm, b.leftArm, t),
          Lerp(a.rightArm, b.rightArm, t), Lerp(a.leftLeg, b.leftLeg, t), Lerp(a.rightLeg, b.rightLeg, t)};
}

}  // namespace Game
