#pragma once
#include "engine/animation/animator.h"
#include "game/character/figure_pose.h"

namespace Game {

// Moves the joints of a body by itself: it walks and runs as fast as the animator beside it is told, also sideways and
// backwards, jumps, falls, lands, sits and, left alone, looks around. Clips lie on top. Joints are objects below it,
// found by their names.
class Figure : public Engine::Component, public Engine::PoseGround {
 public:
  void OnCreate() override;
  void PoseBeneathClips(float seconds) override;

 private:
  struct Limb {
    Engine::Ref<Engine::SceneObject> upper, lower, end;
    float outward;
  };
  Limb FindLimb(const char* side, const char* upper, const char* lower, const char* end);
  void Advance(float seconds);
  void Turn(float seconds);
  FigurePose CurrentPose() const;
  void Apply(const FigurePose& pose);

  Engine::Ref<Engine::Animator> animator;
  Engine::Ref<Engine::SceneObject> hips, spine, head;
  Limb leftArm, rightArm, leftLeg, rightLeg;
  float hipsHeight = 0;

  // How far it has come from one pose to the other, from 0 to 1.
  float moving = 0, running = 0, jumping = 0, falling = 0, landing = 0, sitting = 0, alert = 0;
  float right = 0, ahead = 1;  // the way it walks
  float height = 0;            // in the world
  float phase = 0, seconds = 0;
};

}  // namespace Game
