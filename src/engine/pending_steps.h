#pragma once
#include <functional>
#include <memory>

#include "engine/timers.h"

namespace Engine {

// What somebody has begun and something newer may cut short: waits, tweens, loads. All of it is forgotten with them.
class PendingSteps {
 public:
  // A step that must run: when it is due, or else when it is cut short.
  void Must(double seconds, std::function<void()> step) {
    if (seconds <= 0) return step();
    auto whileOwned = [owned = std::weak_ptr(owner), step = std::move(step)] {
      if (!owned.expired()) step();
    };
    pending.Own(After(seconds).Finally(whileOwned).Subscribe());
  }
  // What may simply end.
  void Own(Subscription subscription) { pending.Own(std::move(subscription)); }

  // In the order in which they came.
  void CutShort() { pending.Clear(); }

 private:
  SubscriptionSet pending;
  std::shared_ptr<void> owner = std::make_shared<char>();  // ends first
};

}  // namespace Engine
