#pragma once
#include "engine/component.h"

namespace Game {

// Starts its object's way along a spline, after a while.
class DelayStartSplineAnimate : public Engine::Component {
 public:
  FIELDS(Engine::Component, delaySec)
  void OnStart() override;

 private:
  float delaySec = 0;
};

}  // namespace Game
