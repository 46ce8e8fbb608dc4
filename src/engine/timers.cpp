/*
 * Holds timed actions in one list and, whenever Run is called, runs those that are due. Start and
 * StartFrames add an Entry and return a Subscription to it. Disposing an entry only marks it; the
 * next Run takes it out of the list. After, Every and AfterFrames wrap this as observables, whose
 * timers start on subscription.
 */
#include "engine/timers.h"

#include <algorithm>
#include <cmath>

#include "engine/class_wide.h"
#include "engine/clock.h"
#include "engine/log.h"

namespace Engine {

class Timers::Entry : public Disposable {
 public:
  Entry(double due, double period, TimeKind kind, bool frames, std::function<void()> action)
      : due(due), period(period), kind(kind), frames(frames), action(std::move(action)) {}

  void Dispose() override { disposed = true; }
  bool IsDisposed() const override { return disposed; }

  // Real time leaves out the phone's sleep. Otherwise, all time-outs would expire when it wakes up.
  static double Now(TimeKind kind) {
    auto& clock = Clock::Current();
    return kind == TimeKind::Real ? clock.AwakeTime() : clock.Time();
  }

  void Run() {
    double now = frames ? double(Clock::Current().FrameCount()) : Now(kind);
    // Timers may fire a tiny bit early, since sums of frame times miss round numbers by rounding errors.
    double late = now - due + 1e-6;
    if (disposed || late < 0) return;
    // Moves on by whole periods to the first due time after now, so that the rhythm doesn't drift.
    // With due 1, period 0.5 and now 2.2, late is about 1.2, floor gives 2, and due becomes 1 +
    // 0.5 * 3 = 2.5.
    if (period > 0)
      due += period * (std::floor(late / period) + 1);
    else
      disposed = true;
    // Comes last, so that the next due time or the end is already settled if the action throws.
    action();
  }

 private:
  double due, period;
  TimeKind kind;
  bool frames, disposed = false;
  std::function<void()> action;
};

Timers& Timers::Current() { return ClassWide<Timers>(); }

void Timers::Run() {
  std::erase_if(entries, [](auto& entry) { return entry->IsDisposed(); });
  // The count is taken before the loop, so timers started by an action wait for the next Run.
  for (std::size_t i = 0, count = entries.size(); i < count; ++i) {
    // Copied, since the action may add timers, which can reallocate the vector.
    auto entry = entries[i];
    try {
      entry->Run();
    } catch (const std::exception& error) {
      Log::Exception(error);
    }
  }
}

Subscription Timers::Start(double seconds, double period, TimeKind kind, std::function<void()> action) {
  entries.push_back(std::make_shared<Entry>(Entry::Now(kind) + seconds, period, kind, false, std::move(action)));
  return Subscription(entries.back());
}

Subscription Timers::StartFrames(int count, std::function<void()> action, int period) {
  // A count of 0 or less still waits for one frame.
  double due = double(Clock::Current().FrameCount() + std::max(count, 1));
  entries.push_back(std::make_shared<Entry>(due, period, TimeKind::Scaled, true, std::move(action)));
  return Subscription(entries.back());
}

Observable<Unit> After(double seconds, TimeKind kind) {
  return Observable<Unit>::Create(
      [=](Observer<Unit> observer) { return Timers::Current().Start(seconds, 0, kind, [=] { observer.Finish({}); }); });
}

Observable<Unit> Every(double seconds, TimeKind kind) {
  return Observable<Unit>::Create([=](Observer<Unit> observer) {
    return Timers::Current().Start(seconds, seconds, kind, [=] { observer.OnNext({}); });
  });
}

Observable<Unit> AfterFrames(int count) {
  return Observable<Unit>::Create(
      [=](Observer<Unit> observer) { return Timers::Current().StartFrames(count, [=] { observer.Finish({}); }); });
}

}  // namespace Engine
