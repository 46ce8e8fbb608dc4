#pragma once
#include <utility>

#include "engine/subscription.h"

namespace Engine {

// Runs something that must not run twice at the same time, such as the request behind a button. Starting it again
// meanwhile, for example by a double tap, does nothing.
class OneAtATime {
 public:
  template <class Stream, class... F>
  void Start(const Stream& stream, F... callbacks) {
    if (running.IsDisposed()) running.Follow(stream, std::move(callbacks)...);
  }
  // Disposes of what is running.
  void Stop() { running.Dispose(); }

 private:
  SerialSubscription running;
};

}  // namespace Engine
