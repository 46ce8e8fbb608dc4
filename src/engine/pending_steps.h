#pragma once
#include <functional>
#include <memory>

#include "engine/timers.h"

namespace Engine {

// An owner's steps that are still to come, such as waits, tweens and loads. Something newer may cut them short. When
// the owner is destroyed, they end without running.
class PendingSteps {
 public:
  // Runs the step after `seconds`, or earlier if it is cut short.
  void Must(double seconds, std::function<void()> step) {
    if (seconds <= 0) return step();
    auto whileOwned = [owned = std::weak_ptr(owner), step = std::move(step)] {
      if (!owned.expired()) step();
    };
    pending.Own(After(seconds).Finally(whileOwned).Subscribe());
  }
  // For steps that just end when they are cut short.
  void Own(Subscription subscription) { pending.Own(std::move(subscription)); }

  // Ends all steps, in the order in which they were added.
  void CutShort() { pending.Clear(); }

 private:
  SubscriptionSet pending;
  std::shared_ptr<void> owner = std::make_shared<char>();  // destroyed before `pending`, which then runs no steps
};

}  // namespace Engine
