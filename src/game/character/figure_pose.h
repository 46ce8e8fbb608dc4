#pragma once

namespace Game {

// How a figure holds itself: angles in degrees, and the place of its hips in metres from that of a straight stand.
struct FigurePose {
  struct Limb {
    float swing = 0;   // forward
    float spread = 0;  // away from the body
    float bend = 0;    // of the elbow or knee
  };
  float lift = 0, back = 0, sway = 0;
  float heading = 0;          // of the hips alone
  float lean = 0, twist = 0;  // of the upper body
  float nod = 0, turn = 0;    // of the head
  Limb leftArm, rightArm, leftLeg, rightLeg;

  // The seconds only keep it alive: breathing, glances, dangling legs.
  static FigurePose Idle(float seconds);
  // A phase of 1 is two steps; `run` leads from a walk at 0 to a run at 1. The way may lead to the side or back.
  static FigurePose Moving(float phase, float run, float right = 0, float ahead = 1);
  static FigurePose Crouch();
  static FigurePose Jump();
  static FigurePose Fall(float seconds);
  static FigurePose Sit(float seconds);

  // From the hip to the sole, and how much of it is above the knee and below the ankle.
  static constexpr float LegLength = 0.73f, ThighLength = 0.32f, FootHeight = 0.09f;
  // Who sits has their feet where they stood before the seat.
  static constexpr float SeatHeight = 0.45f, SeatDistance = 0.6f;
};

// How far the ankle bends the toes down. As long as it can, it keeps the sole level.
float AnkleOf(const FigurePose::Limb& leg);

FigurePose Lerp(const FigurePose& a, const FigurePose& b, float t);

}  // namespace Game
