#pragma once
#include <optional>

#include "engine/animation/animator.h"
#include "engine/ref.h"

namespace Engine {
class SceneObject;
}

namespace Game {

class BasketBallBallStateMachine;
class WorldObjectBasketBall;

// The court and the ball, as everybody in a match knows them.
struct BasketBallBallWorldInfo {
  Engine::Ref<WorldObjectBasketBall> World;
  Engine::Ref<BasketBallBallStateMachine> Ball;
  Engine::Ref<Engine::SceneObject> RimCenter;
  Engine::Vector3 RimCenterPosPlane;  // on the floor
  Engine::Ref<Engine::Animator> RimAnimator;
  // The ball rides it while it rolls about the rim.
  Engine::Ref<Engine::SceneObject> RimAnimatorBallPivot;
  float GravityDefault = -9.8f, GravityShoot = -9.8f;  // of a loose ball, and of a shot
  Engine::Vector3 GroundBreakRatio{0.7f, 0.7f, 0.7f};  // what a bounce leaves of the velocity

  // Of tools that try out shots; a match has none.
  std::optional<float> ShootBallSpeed;
  std::optional<Engine::Vector2> TimeToRimMinMax;
  void SetTest(std::optional<float> shootBallSpeed, std::optional<Engine::Vector2> timeToRimMinMax, float gravityShoot,
               float groundBreakRatioY, float groundBreakRatioPlane) {
    ShootBallSpeed = shootBallSpeed;
    TimeToRimMinMax = timeToRimMinMax;
    GravityShoot = gravityShoot;
    GroundBreakRatio = {groundBreakRatioPlane, groundBreakRatioY, groundBreakRatioPlane};
  }
};

}  // namespace Game
