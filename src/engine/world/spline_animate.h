#pragma once
#include "engine/component.h"
#include "engine/spline.h"

namespace Engine {

// Holds a spline in the space of its object.
class SplineContainer : public Component {
 public:
  FIELDS(Component, knots)

  const Spline& Way() const { return way; }
  void SetWay(Spline value) { way = std::move(value); }
  Spline::Place At(float share) const;

 private:
  void OnCreate() override { way = Spline(knots); }

  std::vector<SplineKnot> knots;  // set by files, and turned into `way` at the start
  Spline way;
};

// Moves its object along a spline, facing ahead.
class SplineAnimate : public Component {
 public:
  FIELDS(Component, container, duration, loops, playsAtStart)

  void Play();
  bool IsPlaying() const { return playing; }

 private:
  void OnStart() override;
  void OnUpdate() override;

  Ref<SplineContainer> container;
  float duration = 1;  // seconds from one end to the other
  bool loops = false, playsAtStart = false, playing = false;
  float elapsed = 0;
};

}  // namespace Engine
