#pragma once
#include <memory>
#include <vector>

#include "engine/observable.h"

namespace Engine {

enum class TimeKind { Scaled, Real };

// Fires once, after a time. Timers that are due in the same frame fire in order of creation.
Observable<Unit> After(double seconds, TimeKind kind = TimeKind::Scaled);
// Fires each time the period has passed. After a long frame, it fires once, and doesn't make up for what it missed.
Observable<Unit> Every(double seconds, TimeKind kind = TimeKind::Scaled);
// Fires `count` frames from now, and never in the frame in which the wait began.
Observable<Unit> AfterFrames(int count = 1);

// Runs actions that wait for a time or a frame.
class Timers {
 public:
  static Timers& Current();
  // The timer stage of the frame loop.
  void Run();

  // If `period` is 0, the action only runs once.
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
