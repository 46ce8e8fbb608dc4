#pragma once
#include <optional>

#include "engine/component.h"

namespace Game {

// Shows the ball, on a child of its object. When the ball jumps, such as into a hand, this child follows smoothly
// within a moment.
class BasketBallBallPicture : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnLateUpdate() override;
  void OnDisable() override { place.reset(); }

 private:
  std::optional<Engine::Vector3> place;  // where the ball was in the last frame
  Engine::Vector3 velocity;
  Engine::Vector3 behind;  // from the ball to this object, after the last jump
  float left = 0;          // seconds until this object has caught up with the ball
};

}  // namespace Game
