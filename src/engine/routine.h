#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/observable.h"

namespace Engine {

// What a routine waits for. Each wait must be a statement of its own, such as `co_await Seconds(2);`, since g++ 12
// miscompiles others.
class Wait {
 public:
  explicit Wait(int frames) : frames(frames) {}
  explicit Wait(double seconds) : seconds(seconds) {}

  bool await_ready() const noexcept { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> routine) noexcept {
    routine.promise().Suspend(*this);
  }
  void await_resume() const noexcept {}

 private:
  friend class Routines;
  int frames = 0;
  double seconds = 0;
};

inline Wait NextFrame() { return Wait(1); }
inline Wait Frames(int count) {
  if (count < 1) throw std::out_of_range("Cannot wait for less that 1 frame");
  return Wait(count);
}
inline Wait Seconds(double seconds) { return Wait(seconds); }

// A coroutine that runs over many frames.
class Routine {
 public:
  struct promise_type {
    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
    void Suspend(const Wait& next) { wait = next; }

    Wait wait{0};
    std::exception_ptr error;
  };

  Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
  ~Routine() {
    if (handle) handle.destroy();
  }

 private:
  friend class Routines;
  explicit Routine(std::coroutine_handle<promise_type> handle) : handle(handle) {}
  std::coroutine_handle<promise_type> handle;
};

// Resumes the routines that are due in a frame, in the order in which they were started.
class Routines {
 public:
  static Routines& Current();
  // Runs the routine to its first wait inside the call. Disposing of the subscription destroys the routine with its
  // variables. `onEnd` gets the error, or null. Without `onEnd`, an error is logged.
  Subscription Start(Routine routine, std::function<void(std::exception_ptr)> onEnd = nullptr);
  // For the frame loop.
  void Run();

 private:
  class Entry;
  std::vector<std::shared_ptr<Entry>> entries;
};

// Runs the routine anew for each subscription. Delivers one value when it ends, or its error.
Observable<Unit> ToObservable(std::function<Routine()> start);

}  // namespace Engine
