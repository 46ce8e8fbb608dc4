/*
 * Ends subscriptions safely even when their callbacks reach back into the same object: an action,
 * a set or a serial holder first takes its content out of its own state, and only then runs or
 * disposes of it.
 */
#include "engine/subscription.h"

#include <algorithm>
#include <utility>

namespace Engine {

namespace {

class Action : public Disposable {
 public:
  explicit Action(std::function<void()> action) : action(std::move(action)) {}
  void Dispose() override {
    if (auto run = std::exchange(action, nullptr)) run();
  }
  bool IsDisposed() const override { return !action; }

 private:
  std::function<void()> action;
};

}  // namespace

Subscription::Subscription(std::function<void()> onDispose) : running(std::make_shared<Action>(std::move(onDispose))) {}

void SubscriptionSet::Own(Subscription subscription) {
  if (subscription.IsDisposed()) return;
  // A service that runs for hours makes millions of requests, so those that have ended are removed.
  if (subscriptions.size() >= tidyAt) {
    std::erase_if(subscriptions, [](auto& each) { return each.IsDisposed(); });
    // With 10 of 16 left, the next tidying waits for 20 entries, so its cost stays small per added
    // subscription.
    tidyAt = std::max<std::size_t>(16, subscriptions.size() * 2);
  }
  subscriptions.push_back(std::move(subscription));
}

void SubscriptionSet::Clear() {
  auto ending = std::exchange(subscriptions, {});
  for (auto& subscription : ending) subscription.Dispose();
}

SerialSubscription& SerialSubscription::operator=(Subscription next) {
  // Tells `Follow` that its turn is over.
  ++turns;
  std::exchange(current, std::move(next)).Dispose();
  return *this;
}

}  // namespace Engine
