/*
 * Runs actions at moments of a time that only `Advance` moves. Timers are sorted by when they are
 * due, so `Advance` takes them from the front, runs them, and puts back those that aren't
 * disposed. A timer counts as disposed once its action is empty.
 */
#include "server/clock.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <utility>

#include "engine/log.h"

namespace Server {

struct Clock::Timer : Engine::Disposable {
  Timer(Action action, double period) : action(std::move(action)), period(period) {}
  void Dispose() override { action = nullptr; }
  bool IsDisposed() const override { return !action; }

  // The action may dispose of its own timer, or throw. Neither affects other timers.
  void Run() try {
    // A periodic action runs as a copy, so it survives disposing of its own timer. A single one is
    // moved out, which disposes of the timer.
    auto running = period ? action : std::exchange(action, nullptr);
    if (running) running();
  } catch (const std::exception& error) {
    Engine::Log::Exception(error);
  }

  Action action;
  double period;
};

Clock::Clock() : date(std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1)) {}

Engine::Subscription Clock::Start(double seconds, double period, Action action) {
  auto timer = std::make_shared<Timer>(std::move(action), period);
  timers.emplace(elapsed + seconds, timer);
  return Engine::Subscription(timer);
}

Engine::Subscription Clock::Every(double seconds, Action action) {
  if (seconds <= 0) throw std::invalid_argument("a timer would never come to rest");
  return Start(seconds, seconds, std::move(action));
}

void Clock::Advance(double seconds) {
  double end = elapsed + seconds;
  while (!timers.empty() && timers.begin()->first <= end) {
    auto due = timers.extract(timers.begin());
    elapsed = std::max(elapsed, due.key());
    due.mapped()->Run();
    if (due.mapped()->IsDisposed()) continue;
    // Counts from the due moment, not from `end`: a period of 1 runs three times in `Advance(3)`.
    due.key() += due.mapped()->period;
    timers.insert(std::move(due));
  }
  elapsed = end;
}

}  // namespace Server
