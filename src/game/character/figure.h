#pragma once
#include "engine/animation/animator.h"
#include "game/character/figure_pose.h"

namespace Game {

// Animates a body without clips. It walks and runs as fast as its animator says, also sideways and backwards, jumps,
// falls, lands and sits, and looks around when it stands still. Clips play on top. The joints are objects below this
// one, found by their names.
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

  // How much of each pose is blended in, from 0 to 1.
  float moving = 0, running = 0, jumping = 0, falling = 0, landing = 0, sitting = 0, alert = 0;
  float right = 0, ahead = 1;  // the direction in which it walks
  float height = 0;            // in the world, in the last frame
  float phase = 0, seconds = 0;
};

}  // namespace Game
