#pragma once
#include <functional>
#include <memory>
#include <vector>

namespace Engine {

// Something that runs, and ends once: by itself or by `Dispose`.
class Disposable {
 public:
  virtual ~Disposable() = default;
  virtual void Dispose() = 0;
  virtual bool IsDisposed() const = 0;
};

// A handle to a running subscription. Destroying the handle doesn't end the subscription, so give it to an owner.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<Disposable> running) : running(std::move(running)) {}
  // Runs the function once, when disposed of.
  explicit Subscription(std::function<void()> onDispose);

  void Dispose() const {
    if (auto keep = running) keep->Dispose();
  }
  bool IsDisposed() const { return !running || running->IsDisposed(); }

  // The owner ends the subscription when it ends itself. It may be a component, an app or a set.
  template <class Owner>
  Subscription AddTo(Owner* owner) const {
    owner->Own(*this);
    return *this;
  }
  template <class Owner>
  Subscription AddTo(Owner& owner) const {
    return AddTo(&owner);
  }

 private:
  std::shared_ptr<Disposable> running;
};

// Ends its subscriptions together. Can be cleared, and added to, from inside their callbacks.
class SubscriptionSet {
 public:
  SubscriptionSet() = default;
  SubscriptionSet(const SubscriptionSet&) = delete;
  ~SubscriptionSet() { Clear(); }

  void Own(Subscription subscription);
  void Clear();

 private:
  std::vector<Subscription> subscriptions;
  std::size_t tidyAt = 16;
};

// Holds one subscription, which ends when the next one replaces it.
class SerialSubscription {
 public:
  SerialSubscription() = default;
  SerialSubscription(const SerialSubscription&) = delete;
  ~SerialSubscription() { current.Dispose(); }

  SerialSubscription& operator=(Subscription next);
  void Dispose() { *this = Subscription(); }
  bool IsDisposed() const { return current.IsDisposed(); }
  // Subscribes to a stream. If its callbacks already put another subscription here during the call, that one stays.
  template <class Stream, class... F>
  void Follow(const Stream& stream, F... callbacks) {
    Dispose();
    int turn = turns;
    auto next = stream.Subscribe(std::move(callbacks)...);
    if (turn == turns)
      *this = std::move(next);
    else
      next.Dispose();
  }

 private:
  Subscription current;
  int turns = 0;
};

}  // namespace Engine
