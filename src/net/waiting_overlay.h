#pragma once
#include <utility>

#include "net/upward_calls.h"

namespace Tavi {

// Keeps input off from its making until it is given back: once, however the wait ends.
class WaitingOverlay {
 public:
  WaitingOverlay() { UpwardCalls::Current().ShowWaiting(); }
  WaitingOverlay(const WaitingOverlay&) = delete;
  void Back() {
    if (std::exchange(shown, false)) UpwardCalls::Current().BackWaiting(false);
  }

 private:
  bool shown = true;
};

}  // namespace Tavi
