#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>

#include "engine/subscription.h"

namespace Server {

// A clock for timers, timestamps and timeouts. It starts at the system's date, and only advances by `Advance`.
class Clock {
 public:
  using Action = std::function<void()>;

  Clock();
  // Since 1970, as packets carry it.
  std::int64_t Milliseconds() const { return date + std::int64_t(elapsed * 1000); }
  // Runs all timers that are due in this time, each at its own moment.
  void Advance(double seconds);
  // Changes the date only: timers still wait as long as before.
  void SetDate(std::int64_t milliseconds) { date = milliseconds - std::int64_t(elapsed * 1000); }

  Engine::Subscription After(double seconds, Action action) { return Start(seconds, 0, std::move(action)); }
  Engine::Subscription Every(double seconds, Action action);

 private:
  struct Timer;
  Engine::Subscription Start(double seconds, double period, Action action);

  std::int64_t date;
  double elapsed = 0;
  std::multimap<double, std::shared_ptr<Timer>> timers;  // by the `elapsed` at which they are due
};

}  // namespace Server
