#pragma once
#include "character/figure_pose.h"
#include "engine/component.h"

namespace Packet {
enum class MoveState : signed char;
}

namespace Game {

enum class FigurePosture { Stand, Sit };

// Moves the joints of a body without clips: it walks and runs as fast as it is told, jumps, falls, lands, sits and,
// left alone, looks around. Joints are objects below it, found by their names.
class Figure : public Engine::Component {
 public:
  FIELDS(Engine::Component, speed, state, posture)

  // Along the ground, in metres per second.
  void SetSpeed(float value) { speed = value; }
  void SetState(Packet::MoveState value) { state = value; }
  void SetPose(FigurePosture value) { posture = value; }

  void OnCreate() override;
  void OnUpdate() override;

 private:
  struct Limb {
    Engine::Ref<Engine::SceneObject> upper, lower;
    float outward;
  };
  Limb FindLimb(const char* side, const char* upper, const char* lower);
  void Advance(float seconds);
  FigurePose CurrentPose() const;
  void Apply(const FigurePose& pose);

  Engine::Ref<Engine::SceneObject> hips, spine, head;
  Limb leftArm, rightArm, leftLeg, rightLeg;
  float hipsHeight = 0;

  float speed = 0;
  Packet::MoveState state{};
  FigurePosture posture = FigurePosture::Stand;

  // How far it has come from one pose to the other, from 0 to 1.
  float moving = 0, running = 0, jumping = 0, falling = 0, landing = 0, sitting = 0;
  float phase = 0, seconds = 0;
};

}  // namespace Game
