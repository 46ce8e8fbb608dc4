#pragma once
#include "engine/animation/animator.h"
#include "engine/component.h"

namespace Tavi {

// Plays the animator's state "play" each time it is enabled. With `whileUIShow`, only while its screen is shown.
class AnimationOnEnable : public Engine::Component {
 public:
  FIELDS(Engine::Component, animator, whileUIShow)
  void OnCreate() override;
  void OnEnable() override;

 private:
  Engine::Ref<Engine::Animator> animator;
  bool whileUIShow = false, shown = false;
};

// Deactivates its object `seconds` after it was activated.
class HideAfter : public Engine::Component {
 public:
  FIELDS(Engine::Component, seconds)
  void OnEnable() override;
  void OnUpdate() override;

 private:
  float seconds = 1;
  double end = 0;
};

// Moves its object to and fro between two positions.
class AnimationPosition : public Engine::Component {
 public:
  FIELDS(Engine::Component, positionBegin, positionEnd, duration)
  void OnEnable() override;
  void OnUpdate() override;

 private:
  Engine::Vector3 positionBegin, positionEnd;
  float duration = 1;
  double start = 0;
};

class AnimationRotation : public Engine::Component {
 public:
  FIELDS(Engine::Component, velocity)
  void OnUpdate() override;

 private:
  Engine::Vector3 velocity;  // degrees per second about its own axes
};

// Delays the animator of the same object.
class DelayStartAnimation : public Engine::Component {
 public:
  FIELDS(Engine::Component, delaySec)
  void OnStart() override;

 private:
  float delaySec = 0;
};

}  // namespace Tavi
