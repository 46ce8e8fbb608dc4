#pragma once
#include <functional>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/curve.h"
#include "engine/rect_transform.h"
#include "engine/subject.h"
#include "engine/world/sprite_renderer.h"

namespace Tavi {

enum class TweenStates { AWAKE, READY, START, ENDED, COUNT };

// One animated property: two values, and the curve between them.
template <class T>
struct TweenRecord : Engine::Record {
  FIELDS(Engine::Record, active, start, end, curve)
  bool active = false;
  T start{}, end{};
  Engine::Curve curve;

  T At(float progress) const { return start + (end - start) * curve.Evaluate(progress); }
  void Swap() {
    if (!saved) {
      saved = true;
      firstStart = start;
      firstEnd = end;
    }
    std::swap(start, end);
  }
  void Restore() {
    if (!saved) return;
    start = firstStart;
    end = firstEnd;
  }

 private:
  bool saved = false;
  T firstStart{}, firstEnd{};
};

// Animates a screen element along curves, when `StartTween` is called or, with `enableStartTween`, whenever it is
// enabled. It can repeat, or run to and fro.
class UITweenHandler : public Engine::Component {
 public:
  FIELDS(Engine::Component, targetTrans, positionTween, rotationTween, scaleTween, alphaTween, valueTween,
         spriteRendererBool, spriteRenderer, fadeOverride, enableStartTween, endTweenOffScript, isRelative,
         animationDuration, rePlayTweenBool, rePlayTweenCount, pingpongActiveBool, pingpongCount, UnscaledTimeAnimation,
         endLastFrameSetTweenBool)

  UITweenHandler() { alphaTween.end = 1; }

  void StartTween(Engine::RectTransform* setTargetTrans = nullptr, bool isChangeOriginal = false);
  void StartReverse(bool isImmediatelyStart);
  void StopTween();
  // Plays from the beginning. Unlike `StartTween`, it leaves the element as it is until the next update.
  void PlayOpenAnimations();

  void SetTweenTimeValue(float seconds) { animationDuration = seconds; }
  void SetMoveTweenValue(const Engine::Vector3& start, const Engine::Vector3& end);
  void SetScaleTweenValue(const Engine::Vector3& start, const Engine::Vector3& end);
  void SetRotationTweenValue(const Engine::Vector3& start, const Engine::Vector3& end);
  void SetAlphaTweenValue(float start, float end);
  void SetValueTweenValue(float start, float end, std::function<void(float)> listener);
  Engine::Observable<Engine::Unit> Ended() const { return endCallBack.AsObservable(); }

  bool AniUpdateStateCheck() const { return state == TweenStates::READY || state == TweenStates::START; }
  TweenStates AnimationStates() const { return state; }

  float animationDuration = 1;

  void OnEnable() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  void ApplyFrame(float progress);
  void ApplyScale(const Engine::Vector3& scale);
  void ApplyAlpha(float alpha);
  bool KnowsFadeTargets() const { return !graphics.empty() || !sprites.empty(); }
  void FindFadeTargets();
  void End();
  bool StartNextPingpong();
  void SwapRecords();
  void RestoreRecords();

  Engine::Ref<Engine::RectTransform> targetTrans;
  TweenRecord<Engine::Vector3> positionTween, rotationTween, scaleTween;
  TweenRecord<float> alphaTween, valueTween;
  bool spriteRendererBool = false;  // the scale sets the size of a `SpriteRenderer`
  Engine::Ref<Engine::SpriteRenderer> spriteRenderer;
  bool fadeOverride = false, enableStartTween = false, endTweenOffScript = false, isRelative = false;
  bool rePlayTweenBool = false, pingpongActiveBool = false, UnscaledTimeAnimation = false;
  bool endLastFrameSetTweenBool = true;
  int rePlayTweenCount = 0, pingpongCount = 0;

  Engine::Subject<Engine::Unit> endCallBack;
  Engine::Subject<float> valueTweenCallBack;
  // The parts that fade. The element's own graphic comes first, then those of its children. Only one of the lists is in
  // use.
  std::vector<Engine::Ref<Engine::Graphic>> graphics;
  std::vector<Engine::Ref<Engine::SpriteRenderer>> sprites;
  TweenStates state = TweenStates::AWAKE;
  float counterTween = 2;
  int currentPingpongCount = 0, currentRePlayCount = 0;
  bool pingpongCheckBool = false, isReverse = false;
};

}  // namespace Tavi
