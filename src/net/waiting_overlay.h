#pragma once
#include <utility>

#include "net/upward_calls.h"

namespace Tavi {

// Blocks input from its construction until `Back` is called. Further calls do nothing, so that every way in which a
// wait can end may call it.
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
