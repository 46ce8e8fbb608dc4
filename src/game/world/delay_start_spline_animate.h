#pragma once
#include "engine/component.h"

namespace Game {

// Makes its object follow its spline, after a delay.
class DelayStartSplineAnimate : public Engine::Component {
 public:
  FIELDS(Engine::Component, delaySec)
  void OnStart() override;

 private:
  float delaySec = 0;
};

}  // namespace Game
