/*
 * Drives coroutines from the frame loop. `Start` wraps a routine in an entry, appends it to the
 * list and resumes it at once; `Run` then resumes the entries that are due. A `co_await` leaves
 * its wait in the promise, from which the entry computes its next due moment when control comes
 * back. An entry that has ended or been disposed of is only marked, and the next `Run` drops it.
 */
#include "engine/routine.h"

#include "engine/class_wide.h"
#include "engine/clock.h"
#include "engine/log.h"

namespace Engine {

class Routines::Entry : public Disposable {
 public:
  Entry(Routine routine, std::function<void(std::exception_ptr)> onEnd)
      : routine(std::make_unique<Routine>(std::move(routine))), onEnd(std::move(onEnd)) {}

  // A routine that disposes of itself is still running, so `Resume` destroys it afterwards.
  void Dispose() override {
    disposed = true;
    if (!running) routine = nullptr;
  }
  bool IsDisposed() const override { return disposed; }

  void ResumeIfDue() {
    auto& clock = Clock::Current();
    // Frame and time must both be due. The small slack keeps rounding in the summed times from
    // delaying a routine by another frame.
    if (disposed || clock.FrameCount() < dueFrame || clock.Time() < dueTime - 1e-6) return;
    Resume();
  }

  void Resume() {
    auto handle = routine->handle;
    running = true;
    handle.resume();
    running = false;
    if (disposed) {
      routine = nullptr;
    } else if (handle.done()) {
      End(handle.promise().error);
    } else {
      auto& wait = handle.promise().wait;
      // At least one frame passes, even after `Seconds(0)`, whose frame count is 0. `Frames(3)` in
      // frame 10 is due in frame 13.
      dueFrame = Clock::Current().FrameCount() + std::max(wait.frames, 1);
      dueTime = Clock::Current().Time() + wait.seconds;
    }
  }

 private:
  void End(std::exception_ptr error) {
    // `error` is a copy, so it outlives the promise, which is destroyed here before `onEnd` runs.
    disposed = true;
    routine = nullptr;
    if (onEnd) return onEnd(error);
    if (!error) return;
    try {
      std::rethrow_exception(error);
    } catch (const std::exception& caught) {
      Log::Exception(caught);
    }
  }

  std::unique_ptr<Routine> routine;
  std::function<void(std::exception_ptr)> onEnd;
  long dueFrame = 0;
  double dueTime = 0;
  bool running = false, disposed = false;
};

Routines& Routines::Current() { return ClassWide<Routines>(); }

Subscription Routines::Start(Routine routine, std::function<void(std::exception_ptr)> onEnd) {
  auto entry = std::make_shared<Entry>(std::move(routine), std::move(onEnd));
  entries.push_back(entry);
  entry->Resume();
  return Subscription(entry);
}

void Routines::Run() {
  std::erase_if(entries, [](auto& entry) { return entry->IsDisposed(); });
  // The count is fixed beforehand: routines started inside the loop have already run to their
  // first wait and are next looked at in the following call. The pointer is copied because such a
  // start may move the vector's storage.
  for (std::size_t i = 0, count = entries.size(); i < count; ++i) {
    auto entry = entries[i];
    try {
      entry->ResumeIfDue();
    } catch (const std::exception& error) {
      Log::Exception(error);
    }
  }
}

Observable<Unit> ToObservable(std::function<Routine()> start) {
  return Observable<Unit>::Create([start](Observer<Unit> observer) {
    return Routines::Current().Start(start(), [observer](std::exception_ptr error) {
      if (error)
        observer.OnError(error);
      else
        observer.Finish({});
    });
  });
}

}  // namespace Engine
