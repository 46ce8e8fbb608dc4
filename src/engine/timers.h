#pragma once
#include <memory>
#include <vector>

#include "engine/observable.h"

namespace Engine {

enum class TimeKind { Scaled, Real };

// Once, after a time. Fired in the frame's timer stage, in order of creation.
Observable<Unit> After(double seconds, TimeKind kind = TimeKind::Scaled);
// Each time the period has passed; what a stall swallowed is not made up for.
Observable<Unit> Every(double seconds, TimeKind kind = TimeKind::Scaled);
// In the timer stage of the n-th frame from now: never in the frame in which the wait began.
Observable<Unit> AfterFrames(int count = 1);

// Runs what waits for a time or a frame.
class Timers {
 public:
  static Timers& Current();
  // The frame loop's timer stage.
  void Run();

  // A period of 0 fires once.
  Subscription Start(double seconds, double period, TimeKind kind, std::function<void()> action);
  Subscription StartFrames(int count, std::function<void()> action, int period = 0);

 private:
  class Entry;
  std::vector<std::shared_ptr<Entry>> entries;
};

template <class T>
Observable<T> Observable<T>::Delay(float seconds) const {
  return Observable(Detail::Delay(source, &Detail::Keep<T>, [seconds] { return After(seconds).source; }));
}

template <class T>
Observable<T> Observable<T>::DelayFrames(int count) const {
  return Observable(Detail::Delay(source, &Detail::Keep<T>, [count] { return AfterFrames(count).source; }));
}

}  // namespace Engine
