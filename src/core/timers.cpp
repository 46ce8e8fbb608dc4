/*
 * Computes times as differences from a clock: a timer stores when it expires, a stopwatch when it
 * started. Pausing stores the remaining or the reached time, so the clock no longer matters.
 */
#include "core/timers.h"

#include <algorithm>

#include "engine/clock.h"

namespace Tavi {

namespace {
float Now(bool realtime) {
  const auto& clock = Engine::Clock::Current();
  return float(realtime ? clock.RealTime() : clock.Time());
}
}  // namespace

float Timer::GetCurrentTime() const { return Now(realtime); }
float Timer::RemainingSec() const { return isPaused ? pausedRemainingSec : expiredSec - GetCurrentTime(); }
float Timer::RemainingSecClamp() const { return std::max(RemainingSec(), 0.0f); }

Timer& Timer::SetRemainingTimeSec(float seconds) {
  if (isPaused)
    pausedRemainingSec = seconds;
  else
    expiredSec = GetCurrentTime() + seconds;
  return *this;
}

void Timer::Pause() {
  if (isPaused) return;
  pausedRemainingSec = RemainingSec();
  isPaused = true;
}

// The expiry moves along with the pause: due at 10 and paused at 7, a timer resumed at 20 expires
// at 23.
void Timer::Resume() {
  if (!isPaused) return;
  // Cleared first, or the next call would only set `pausedRemainingSec`.
  isPaused = false;
  SetRemainingTimeSec(pausedRemainingSec);
}

float StopWatch::GetCurrentTime() const { return Now(realtime); }
float StopWatchPhysics::GetCurrentTime() const { return float(Engine::Clock::Current().PhysicsTime()); }

void StopWatch::Start() {
  startTime = GetCurrentTime();
  isPaused = false;
}

void StopWatch::Pause() {
  if (isPaused) return;
  pausedTime = GetCurrentTime();
  isPaused = true;
}

}  // namespace Tavi
