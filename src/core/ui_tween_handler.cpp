/*
 * Animates up to five properties of one element with a shared progress that runs from 0 to 1.
 * `StartTween` resets the progress and sets READY. Then `OnUpdate` applies the current progress
 * and `OnLateUpdate` advances it for the next frame. Once it has passed 1, `OnLateUpdate` sets
 * ENDED and calls `End`, which starts a pingpong leg or a replay, or finishes. Reversing and
 * pingpong swap start and end inside the records themselves, so flags remember which swaps have to
 * be undone.
 */
#include "core/ui_tween_handler.h"

#include <cmath>

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/scene_object.h"

namespace Tavi {

using Engine::Graphic;
using Engine::Quaternion;
using Engine::SpriteRenderer;
using Engine::Vector3;

void UITweenHandler::OnEnable() {
  if (!enableStartTween) return;
  // A pingpong may have been interrupted with its records swapped. This brings back the values
  // saved at the first swap.
  if (pingpongCheckBool) RestoreRecords();
  pingpongCheckBool = false;
  currentPingpongCount = currentRePlayCount = 0;
  if (isRelative && positionTween.active && targetTrans) {
    Vector3 now = targetTrans->Object().LocalPosition();
    // Keeps the length of the move but begins at the current place: 0 to 10 on an element at 30
    // becomes 30 to 40. `end` comes first because it needs the old `start`.
    positionTween.end = now + (positionTween.end - positionTween.start);
    positionTween.start = now;
  }
  StartTween(nullptr, true);
}

void UITweenHandler::StartTween(Engine::RectTransform* setTargetTrans, bool isChangeOriginal) {
  // Undoes an earlier `StartReverse`. Callers that want to keep the reversed direction pass false.
  if (isReverse && isChangeOriginal) {
    isReverse = false;
    SwapRecords();
  }
  if (setTargetTrans) targetTrans = setTargetTrans;
  if (!targetTrans) return Engine::Log::Error("Tween Handler Target is Null !!!");
  counterTween = 0;
  state = TweenStates::READY;
  SetEnabled(true);
  auto& object = targetTrans->Object();
  // The start values are set before the object is activated, so it doesn't appear with its old
  // look first.
  if (positionTween.active) object.SetLocalPosition(positionTween.start);
  // On the first run the fade targets aren't known yet, and `ApplyFrame` looks them up.
  if (alphaTween.active && KnowsFadeTargets()) ApplyAlpha(Engine::Clamp01(alphaTween.start));
  if (scaleTween.active) ApplyScale(scaleTween.start);
  object.SetActive(true);
}

void UITweenHandler::StartReverse(bool isImmediatelyStart) {
  // The flag prevents a second swap, so repeated calls keep the reversed direction.
  if (!isReverse) {
    isReverse = true;
    SwapRecords();
  }
  if (isImmediatelyStart) StartTween(nullptr, false);
}

void UITweenHandler::StopTween() {
  state = TweenStates::ENDED;
  End();
  currentRePlayCount = 0;
}

void UITweenHandler::PlayOpenAnimations() {
  counterTween = 0;
  state = TweenStates::READY;
}

void UITweenHandler::OnUpdate() {
  if (AniUpdateStateCheck() && counterTween <= 1) ApplyFrame(counterTween);
}

void UITweenHandler::OnLateUpdate() {
  if (!AniUpdateStateCheck()) return;
  if (counterTween <= 1) {
    auto& clock = Engine::Clock::Current();
    // The progress is a share of the duration: 0.1 seconds of a 2-second tween add 0.05.
    counterTween += (UnscaledTimeAnimation ? clock.UnscaledDeltaTime() : clock.DeltaTime()) / animationDuration;
    return;
  }
  // The last step usually jumps over 1, for example from 0.98 to 1.03, and `OnUpdate` skips such a
  // value. This applies the exact end of the curves.
  if (endLastFrameSetTweenBool) ApplyFrame(1);
  // A listener of the value tween may have stopped the tween during `ApplyFrame`. `End` has then
  // already run.
  if (state == TweenStates::ENDED) return;
  // Must be set before `End`, which may start another run and set READY again.
  state = TweenStates::ENDED;
  End();
}

void UITweenHandler::ApplyFrame(float progress) {
  if (!targetTrans) return;
  auto& object = targetTrans->Object();
  if (positionTween.active) object.SetLocalPosition(positionTween.At(progress));
  if (rotationTween.active) object.SetLocalRotation(Quaternion::FromEuler(rotationTween.At(progress)));
  if (scaleTween.active) ApplyScale(scaleTween.At(progress));
  if (alphaTween.active) {
    // As long as nothing is found, each frame searches again.
    if (!KnowsFadeTargets()) FindFadeTargets();
    // Unlike the other tweens, the fade clamps its curve: a curve value of 1.2 counts as 1, so
    // alpha can't overshoot `end`.
    float eased = Engine::Clamp01(alphaTween.curve.Evaluate(progress));
    ApplyAlpha(std::fabs(alphaTween.start + eased * (alphaTween.end - alphaTween.start)));
  }
  if (valueTween.active) valueTweenCallBack.OnNext(std::fabs(valueTween.At(progress)));
}

void UITweenHandler::ApplyScale(const Vector3& scale) {
  if (!spriteRendererBool) return targetTrans->Object().SetLocalScale(scale);
  // The renderer is taken from this component's own object and kept for the following frames.
  if (!spriteRenderer) spriteRenderer = Object().Get<SpriteRenderer>();
  if (spriteRenderer) spriteRenderer->size = scale.XY();
}

template <class T>
static std::vector<Engine::Ref<T>> FindInElement(const Engine::SceneObject& element, bool withChildren) {
  std::vector<Engine::Ref<T>> found;
  if (auto* own = element.Get<T>()) found.emplace_back(own);
  // `ApplyAlpha` takes the colour from the first entry, which has to be the element's own part.
  // Without one, the children are not searched.
  if (found.empty() || !withChildren) return found;
  for (auto* child : element.Children())
    if (auto* part = child->Get<T>()) found.emplace_back(part);
  return found;
}

void UITweenHandler::FindFadeTargets() {
  graphics = FindInElement<Graphic>(targetTrans->Object(), fadeOverride);
  if (graphics.empty()) sprites = FindInElement<SpriteRenderer>(targetTrans->Object(), fadeOverride);
}

// The children take over the element's whole colour, not only its alpha.
void UITweenHandler::ApplyAlpha(float alpha) {
  if (!graphics.empty() && graphics.front()) {
    auto color = graphics.front()->GetColor().WithAlpha(alpha);
    for (auto& target : graphics)
      if (target) target->SetColor(color);
  }
  if (!sprites.empty() && sprites.front()) {
    auto color = sprites.front()->color.WithAlpha(alpha);
    for (auto& target : sprites)
      if (target) target->color = color;
  }
}

void UITweenHandler::End() {
  // Listeners of `endCallBack` hear nothing between pingpong legs, only after the last one.
  if (pingpongActiveBool && StartNextPingpong()) return;
  endCallBack.OnNext({});
  // The count includes the first run: 3 gives three runs, each with its own end event. The counter
  // never meets a count of 0 on its way up, so 0 keeps repeating.
  if (rePlayTweenBool && ++currentRePlayCount != rePlayTweenCount) return StartTween(nullptr, true);
  currentRePlayCount = 0;
  if (endTweenOffScript) SetEnabled(false);
}

bool UITweenHandler::StartNextPingpong() {
  // The count is the number of legs after the first run, so 1 goes there and back once. With 0 it
  // doesn't stop by itself.
  bool endless = pingpongCount == 0;
  if (!endless && currentPingpongCount == pingpongCount) {
    pingpongActiveBool = false;
    return false;
  }
  SwapRecords();
  pingpongCheckBool = true;
  if (!endless) ++currentPingpongCount;
  StartTween(nullptr, true);
  return true;
}

void UITweenHandler::SwapRecords() {
  for (auto* record : {&positionTween, &rotationTween, &scaleTween}) record->Swap();
  for (auto* record : {&alphaTween, &valueTween}) record->Swap();
}

void UITweenHandler::RestoreRecords() {
  for (auto* record : {&positionTween, &rotationTween, &scaleTween}) record->Restore();
  for (auto* record : {&alphaTween, &valueTween}) record->Restore();
}

template <class T>
static void SetRecord(TweenRecord<T>& record, const T& start, const T& end) {
  record.active = true;
  record.start = start;
  record.end = end;
}

void UITweenHandler::SetMoveTweenValue(const Vector3& start, const Vector3& end) {
  SetRecord(positionTween, start, end);
}
void UITweenHandler::SetScaleTweenValue(const Vector3& start, const Vector3& end) { SetRecord(scaleTween, start, end); }
void UITweenHandler::SetRotationTweenValue(const Vector3& start, const Vector3& end) {
  SetRecord(rotationTween, {start.x, start.y, 0}, {end.x, end.y, 0});
}
void UITweenHandler::SetAlphaTweenValue(float start, float end) { SetRecord(alphaTween, start, end); }
// Each call adds a listener and keeps the earlier ones. The subscriptions are tied to this
// component.
void UITweenHandler::SetValueTweenValue(float start, float end, std::function<void(float)> listener) {
  SetRecord(valueTween, start, end);
  valueTweenCallBack.Subscribe(std::move(listener)).AddTo(this);
}

}  // namespace Tavi
