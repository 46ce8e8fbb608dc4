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
  float lean = 0, twist = 0;  // of the upper body
  float nod = 0, turn = 0;    // of the head
  Limb leftArm, rightArm, leftLeg, rightLeg;

  // The seconds only keep it alive: breathing, glances, dangling legs.
  static FigurePose Idle(float seconds);
  // A phase of 1 is two steps; `run` leads from a walk at 0 to a run at 1.
  static FigurePose Moving(float phase, float run);
  static FigurePose Crouch();
  static FigurePose Jump();
  static FigurePose Fall(float seconds);
  static FigurePose Sit(float seconds);

  // From the hip to the sole, and how much of it is above the knee.
  static constexpr float LegLength = 0.73f, ThighLength = 0.32f;
  // Who sits has their feet where they stood before the seat.
  static constexpr float SeatHeight = 0.45f, SeatDistance = 0.6f;
};

FigurePose Lerp(const FigurePose& a, const FigurePose& b, float t);

}  // namespace Game
