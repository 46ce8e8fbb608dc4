#pragma once
#include <vector>

#include "engine/component.h"
#include "engine/easing.h"
#include "engine/observable.h"

namespace Tavi {

using Engine::EasingType;

// The property that a tween animates. Rotations are in degrees.
enum class TweenType { WorldPosition, LocalPosition, WorldRotation, LocalRotation, Scale, AnchoredPosition, RectSize };

struct TweenHandlerExention {
  static Engine::Subscription SubScribeTween(const Engine::Observable<Engine::Vector3>& values, TweenType type,
                                             Engine::SceneObject& object);
  // Applies each value to the object, and passes it on.
  static Engine::Observable<Engine::Vector3> ApplyTween(const Engine::Observable<Engine::Vector3>& values,
                                                        TweenType type, Engine::SceneObject& object);
};

// Moves, turns or scales its object between two values.
class TweenHandler : public Engine::Component {
 public:
  FIELDS(Engine::Component, tweenType, delay, reverseDelay, from, to, animationDurationFoward, easingType,
         useBackwardSetting, animationDurationBack, easingTypeBack, animateFromCurrentValue)

  // Plays as if it had begun `elapsedTimeSec` ago.
  void Play(float elapsedTimeSec = 0);
  void PlayBack(float elapsedTimeSec = 0);

  Engine::Observable<Engine::Vector3> Play(Engine::Vector3 start, Engine::Vector3 end, float duration,
                                           EasingType easing, float elapsedTimeSec, float waits) const;
  Engine::Vector3 GetCurrentValue() const;
  static EasingType CalcBackwardEasingType(EasingType easing);

  void OnDisable() override { disposable.Dispose(); }
  void OnDestroy() override { disposable.Dispose(); }

 protected:
  Engine::Observable<Engine::Vector3> Forward(Engine::Vector3 start, float elapsed) const;
  Engine::Observable<Engine::Vector3> Backward(Engine::Vector3 start, float elapsed) const;

  TweenType tweenType = TweenType::WorldPosition;
  float delay = 0, reverseDelay = 0;
  Engine::Vector3 from, to;
  float animationDurationFoward = 1;
  EasingType easingType = EasingType::Linear;
  bool useBackwardSetting = false;
  float animationDurationBack = 1;
  EasingType easingTypeBack = EasingType::Linear;
  bool animateFromCurrentValue = false;
  Engine::SerialSubscription disposable;
};

enum class LoopType { Loop, PingPong };

// Plays over and over, as soon as the component starts.
class TweenHandlerLoopOnly : public TweenHandler {
 public:
  FIELDS(TweenHandler, loopStartDelay, loopType)

  void PlayLoop(float startDelay);
  void PlayPingPong(float startDelay);
  void PlayLoopImmediately() { PlayLoop(0); }
  void PlayPingPongImmediately() { PlayPingPong(0); }
  void OnStart() override;

 private:
  void PlayLater(float startDelay, Engine::Observable<Engine::Vector3> pass);

  float loopStartDelay = 0;
  LoopType loopType = LoopType::Loop;
};

// Plays all tweens of its tree together that are active when the group starts.
class TweenGroup : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
  virtual void Play(float elapsedTimeSec = 0);
  virtual void PlayBack(float elapsedTimeSec = 0);

 private:
  std::vector<Engine::Ref<TweenHandler>> tweens;
};

// Plays forwards when the player enters the group's trigger, and backwards when the player leaves.
class TweenGroupTriggerEnter : public TweenGroup {
 public:
  FIELDS(TweenGroup)
  void OnStart() override;
};

}  // namespace Tavi
