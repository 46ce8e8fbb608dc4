/*
 * Turns the progress of a tween into a stream of `Vector3` values and writes each one to a
 * property of the object. Building a stream moves nothing yet; the tween runs once it is
 * subscribed. `disposable` holds the one running playback, so starting another, in either
 * direction, ends the former. Loops repeat the same passes, and groups hand their calls to the
 * tweens collected at the start.
 */
#include "core/tween_handler.h"

#include <algorithm>
#include <stdexcept>

#include "core/constant.h"
#include "engine/bodies/collider_base.h"
#include "engine/bodies/trigger_handler.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "engine/tween.h"

namespace Tavi {

using Engine::Observable;
using Engine::Quaternion;
using Engine::SceneObject;
using Engine::Vector3;

static void Apply(SceneObject& object, TweenType type, const Vector3& value) {
  switch (type) {
    case TweenType::WorldPosition:
      return object.SetPosition(value);
    case TweenType::LocalPosition:
      return object.SetLocalPosition(value);
    case TweenType::WorldRotation:
      return object.SetRotation(Quaternion::FromEuler(value));
    case TweenType::LocalRotation:
      return object.SetLocalRotation(Quaternion::FromEuler(value));
    case TweenType::Scale:
      return object.SetLocalScale(value);
    // The two rect types use only x and y of the value, and need an object with a rect transform.
    case TweenType::AnchoredPosition:
      return object.Rect()->SetAnchoredPosition(value.XY());
    case TweenType::RectSize:
      return object.Rect()->SetSizeDelta(value.XY());
  }
  throw std::invalid_argument("Invalid Tween Type");
}

Observable<Vector3> TweenHandlerExention::ApplyTween(const Observable<Vector3>& values, TweenType type,
                                                     SceneObject& object) {
  // The reference lets a stream outlive its object: values then pass through without being
  // applied.
  return values.Tap([type, target = Engine::Ref<SceneObject>(object)](const Vector3& value) {
    if (target) Apply(*target, type, value);
  });
}

Engine::Subscription TweenHandlerExention::SubScribeTween(const Observable<Vector3>& values, TweenType type,
                                                          SceneObject& object) {
  return ApplyTween(values, type, object).Subscribe();
}

// Elapsed time uses up the wait first, and the rest skips into the tween. With `waits` 2, an
// elapsed 0.5 leaves 1.5 seconds to wait, while an elapsed 3 starts at once, 1 second in.
Observable<Vector3> TweenHandler::Play(Vector3 start, Vector3 end, float duration, EasingType easing,
                                       float elapsedTimeSec, float waits) const {
  bool turns = tweenType == TweenType::WorldRotation || tweenType == TweenType::LocalRotation;
  auto values = Engine::Tween(duration, easing, std::max(elapsedTimeSec - waits, 0.f)).Map([=](float progress) {
    if (!turns) return start + (end - start) * progress;
    // Blended as orientations, not angle by angle, then turned back into degrees because the
    // stream carries `Vector3`.
    return Engine::Lerp(Quaternion::FromEuler(start), Quaternion::FromEuler(end), progress).Euler();
  });
  float later = waits - elapsedTimeSec;
  if (later <= 0) return values;
  return Engine::After(later).Then([values] { return values; });
}

Observable<Vector3> TweenHandler::Forward(Vector3 start, float elapsed) const {
  return Play(start, to, animationDurationFoward, easingType, elapsed, delay);
}

Observable<Vector3> TweenHandler::Backward(Vector3 start, float elapsed) const {
  // Without settings of its own, the way back takes as long as the way there, with the easing
  // changed by `CalcBackwardEasingType`.
  float duration = useBackwardSetting ? animationDurationBack : animationDurationFoward;
  EasingType easing = useBackwardSetting ? easingTypeBack : CalcBackwardEasingType(easingType);
  return Play(start, from, duration, easing, elapsed, reverseDelay);
}

void TweenHandler::Play(float elapsedTimeSec) {
  // Starting at the current value avoids a jump when a running tween is turned round, though the
  // full duration still applies.
  auto values = Forward(animateFromCurrentValue ? GetCurrentValue() : from, elapsedTimeSec);
  disposable = TweenHandlerExention::SubScribeTween(values, tweenType, Object());
}

void TweenHandler::PlayBack(float elapsedTimeSec) {
  auto values = Backward(animateFromCurrentValue ? GetCurrentValue() : to, elapsedTimeSec);
  disposable = TweenHandlerExention::SubScribeTween(values, tweenType, Object());
}

Vector3 TweenHandler::GetCurrentValue() const {
  switch (tweenType) {
    case TweenType::WorldPosition:
      return Object().Position();
    case TweenType::LocalPosition:
      return Object().LocalPosition();
    case TweenType::WorldRotation:
      return Object().Rotation().Euler();
    case TweenType::LocalRotation:
      return Object().LocalEuler();
    case TweenType::Scale:
      return Object().LocalScale();
    // The rect types end up here too, so `animateFromCurrentValue` suits only the types above.
    default:
      throw std::invalid_argument("Invalid Tween Type");
  }
}

EasingType TweenHandler::CalcBackwardEasingType(EasingType easing) {
  // Values up to 10 change sign, so 3 becomes -3 and -3 becomes 3; larger ones are kept.
  return int(easing) <= 10 ? EasingType(-int(easing)) : easing;
}

// ---------- loops ----------

void TweenHandlerLoopOnly::OnStart() {
  if (loopType == LoopType::Loop)
    PlayLoop(loopStartDelay);
  else
    PlayPingPong(loopStartDelay);
}

void TweenHandlerLoopOnly::PlayLater(float startDelay, Observable<Vector3> pass) {
  // Repeated before the start delay is added, so that delay comes once, while `delay` recurs in
  // each pass: with 3 and 1, the first movement starts after 4 seconds, and later passes wait 1.
  auto loop = pass.Repeat();
  if (startDelay > 0) loop = Engine::After(startDelay).Then([loop] { return loop; });
  disposable = TweenHandlerExention::SubScribeTween(loop, tweenType, Object());
}

void TweenHandlerLoopOnly::PlayLoop(float startDelay) { PlayLater(startDelay, Forward(from, 0)); }
void TweenHandlerLoopOnly::PlayPingPong(float startDelay) {
  PlayLater(startDelay, Forward(from, 0).Concat(Backward(to, 0)));
}

// ---------- groups ----------

void TweenGroup::OnStart() {
  // Collected once, so tweens added to the tree later don't take part.
  for (auto* tween : Object().GetAllInTree<TweenHandler>(true)) tweens.emplace_back(tween);
}

void TweenGroup::Play(float elapsedTimeSec) {
  for (auto& tween : tweens)
    if (tween) tween->Play(elapsedTimeSec);
}

void TweenGroup::PlayBack(float elapsedTimeSec) {
  for (auto& tween : tweens)
    if (tween) tween->PlayBack(elapsedTimeSec);
}

void TweenGroupTriggerEnter::OnStart() {
  TweenGroup::OnStart();
  for (auto* collider : Object().GetAllInTree<Engine::ColliderBase>()) {
    if (!collider->IsTrigger()) continue;
    auto isPlayer = [](Engine::ColliderBase* other) { return other && other->Object().Tag() == Constant::Tag::Player; };
    Engine::TriggerEntered(collider->Object()).Filter(isPlayer).Subscribe([this] { Play(0); }).AddTo(this);
    Engine::TriggerExited(collider->Object()).Filter(isPlayer).Subscribe([this] { PlayBack(0); }).AddTo(this);
    // Only the first trigger collider found is watched, so entering a second one doesn't replay
    // the group.
    return;
  }
}

}  // namespace Tavi
