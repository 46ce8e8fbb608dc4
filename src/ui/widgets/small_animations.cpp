/*
 * Small components that start an animator, hide an object or move it by the clock. They take their
 * start time when enabled, or add a step in each update.
 */
#include "ui/widgets/small_animations.h"

#include "core/ui_events.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/scene_object.h"
#include "engine/timers.h"

namespace Tavi {

void AnimationOnEnable::OnCreate() {
  if (!whileUIShow) return;
  // OnEnable only reads this flag, so the screen must have been shown before the object is
  // enabled.
  OnUIShowAsObservable(&Object()).Subscribe([this] { shown = true; }).AddTo(this);
  OnUIHideAsObservable(&Object()).Subscribe([this] { shown = false; }).AddTo(this);
}

void AnimationOnEnable::OnEnable() {
  if (animator && (shown || !whileUIShow)) animator->Play("play");
}

void HideAfter::OnEnable() { end = Engine::Clock::Current().RealTime() + seconds; }

void HideAfter::OnUpdate() {
  if (Engine::Clock::Current().RealTime() >= end) Object().SetActive(false);
}

void AnimationPosition::OnEnable() { start = Engine::Clock::Current().Time(); }

void AnimationPosition::OnUpdate() {
  if (duration <= 0) return;
  // With a duration of 2, the share is 0.5 after one second, 1 after two, and 0 again after four.
  double phase = (Engine::Clock::Current().Time() - start) / duration;
  float share = float(0.5 - 0.5 * std::cos(phase * Engine::Pi));
  Object().SetLocalPosition(Engine::Lerp(positionBegin, positionEnd, share));
}

void AnimationRotation::OnUpdate() {
  auto turn = Engine::Quaternion::FromEuler(velocity * Engine::Clock::Current().DeltaTime());
  // The turn is the right factor, so it is about the object's own axes. Normalizing keeps rounding
  // errors from adding up.
  Object().SetLocalRotation((Object().LocalRotation() * turn).Normalized());
}

void DelayStartAnimation::OnStart() {
  auto* animator = Object().Get<Engine::Animator>();
  if (!animator) return Engine::Log::Error("<DelayStartAnimation> Animation is Null");
  if (delaySec <= 0) return animator->Play("play");
  animator->SetEnabled(false);
  Engine::After(delaySec)
      .Subscribe([animator = Engine::Ref<Engine::Animator>(animator)] {
        if (!animator) return;
        animator->SetEnabled(true);
        animator->Play("play");
      })
      .AddTo(this);
}

}  // namespace Tavi
