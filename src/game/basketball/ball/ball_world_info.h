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

// The court and the ball, as all players of a match share them.
struct BasketBallBallWorldInfo {
  Engine::Ref<WorldObjectBasketBall> World;
  Engine::Ref<BasketBallBallStateMachine> Ball;
  Engine::Ref<Engine::SceneObject> RimCenter;
  Engine::Vector3 RimCenterPosPlane;  // on the floor
  Engine::Ref<Engine::Animator> RimAnimator;
  // While the ball rolls around the rim, it is a child of this object, which the rim's animation moves.
  Engine::Ref<Engine::SceneObject> RimAnimatorBallPivot;
  float GravityDefault = -9.8f, GravityShoot = -9.8f;  // for a loose ball, and for a shot
  Engine::Vector3 GroundBreakRatio{0.7f, 0.7f, 0.7f};  // the share of its velocity that the ball keeps in a bounce

  // Only set by the shot simulator. They replace the values of the tables.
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
