#pragma once

namespace Game {

// The pose of a figure: angles in degrees, and how many metres its hips are away from where they are when it stands
// straight.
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

  // `seconds` only drives small movements: breathing, glances, dangling legs.
  static FigurePose Idle(float seconds);
  // `phase` goes from 0 to 1 in two steps. `run` leads from a walk at 0 to a run at 1. `right` and `ahead` are the
  // direction.
  static FigurePose Moving(float phase, float run, float right = 0, float ahead = 1);
  static FigurePose Crouch();
  static FigurePose Jump();
  static FigurePose Fall(float seconds);
  static FigurePose Sit(float seconds);

  // Metres from the hip to the sole, and how many of them are above the knee and below the ankle.
  static constexpr float LegLength = 0.73f, ThighLength = 0.32f, FootHeight = 0.09f;
  // A seated figure keeps its position in front of the seat. Only its hips move back.
  static constexpr float SeatHeight = 0.45f, SeatDistance = 0.6f;
};

// How many degrees the ankle bends the toes down. It keeps the sole level, as far as an ankle can.
float AnkleOf(const FigurePose::Limb& leg);

FigurePose Lerp(const FigurePose& a, const FigurePose& b, float t);

}  // namespace Game
