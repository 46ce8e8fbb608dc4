/*
 * Plays the spline animation on the same object, at once if delaySec is zero or negative,
 * otherwise when the timer fires.
 */
#include "game/world/delay_start_spline_animate.h"

#include "engine/log.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "engine/world/spline_animate.h"

namespace Game {

void DelayStartSplineAnimate::OnStart() {
  auto* animation = Object().Get<Engine::SplineAnimate>();
  if (!animation) return Engine::Log::Error(Object().Name() + " has no spline to follow");
  if (delaySec <= 0) return animation->Play();
  // Bound to this component, so the timer can't fire after it is gone.
  Engine::After(delaySec).Subscribe([animation] { animation->Play(); }).AddTo(this);
}

}  // namespace Game
