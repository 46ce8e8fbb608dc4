#include "engine/tween.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/timers.h"

namespace Engine {

Observable<float> Tween(float duration, EasingType easing, float elapsed) {
  return Observable<float>::Create([=](Observer<float> observer) -> Subscription {
    double start = Clock::Current().Time();
    float limit = duration - elapsed;
    // Returns whether the tween goes on.
    auto step = [=] {
      float t = std::min(float(Clock::Current().Time() - start), limit);
      observer.OnNext(duration > 0 ? Ease(easing, std::min((elapsed + t) / duration, 1.f)) : 1);
      if (t < limit) return true;
      observer.OnCompleted();
      return false;
    };
    // Runs among the timers, so that what ends in the same frame ends in order of creation.
    return step() ? Timers::Current().StartFrames(1, step, 1) : Subscription();
  });
}

}  // namespace Engine
