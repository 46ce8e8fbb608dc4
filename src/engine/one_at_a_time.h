#pragma once
#include <utility>

#include "engine/subscription.h"

namespace Engine {

// Something that must not run twice at once, such as a request behind a button: who starts it again meanwhile, by a
// double tap, isn't heard.
class OneAtATime {
 public:
  template <class Stream, class... F>
  void Start(const Stream& stream, F... callbacks) {
    if (running.IsDisposed()) running.Follow(stream, std::move(callbacks)...);
  }
  // Lets go of it.
  void Stop() { running.Dispose(); }

 private:
  SerialSubscription running;
};

}  // namespace Engine
