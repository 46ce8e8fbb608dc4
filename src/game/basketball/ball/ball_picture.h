#pragma once
#include <optional>

#include "engine/component.h"

namespace Game {

// What one sees of the ball, on an object below it. The ball is in a hand at once; its picture gets there in moments.
class BasketBallBallPicture : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnLateUpdate() override;
  void OnDisable() override { place.reset(); }

 private:
  std::optional<Engine::Vector3> place;  // of the ball, in the last frame
  Engine::Vector3 velocity;
  Engine::Vector3 behind;  // what its picture had to make up when it jumped
  float left = 0;          // of the time for that, in seconds
};

}  // namespace Game
