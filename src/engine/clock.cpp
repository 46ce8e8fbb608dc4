#include "engine/clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>

#include "engine/class_wide.h"

namespace Engine {

// Also counts the time during which the phone sleeps. Some systems have a separate clock for that.
static double SteadySeconds() {
#ifdef CLOCK_BOOTTIME
  timespec now{};
  if (clock_gettime(CLOCK_BOOTTIME, &now) == 0) return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
#endif
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

Clock::Clock() { SetSource(SteadySeconds); }

Clock& Clock::Current() { return ClassWide<Clock>(); }

void Clock::SetSource(std::function<double()> seconds) {
  double elapsed = source ? RealTime() : 0;
  source = std::move(seconds);
  start = source() - elapsed;
  last = elapsed;
}

void Clock::BeginFrame() {
  double now = RealTime();
  double elapsed = std::min(now - last, LongestFrame);
  last = now;
  unscaledDeltaTime = float(elapsed);
  deltaTime = float(elapsed * timeScale);
  time += elapsed * timeScale;
  awakeTime += elapsed;
  ++frameCount;
}

bool Clock::TakePhysicsStep() {
  // Half a microsecond makes up for rounding errors: frames of exactly one step must get one step each.
  if (physicsTime + PhysicsStep > time + 5e-7) return false;
  physicsTime += PhysicsStep;
  return true;
}

}  // namespace Engine
