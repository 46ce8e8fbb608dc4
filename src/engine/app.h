#pragma once
#include "engine/class_wide.h"
#include "engine/subscription.h"

namespace Engine {

// One running game with all its class-wide state. Several can live in a process; one at a time is current.
class App {
 public:
  App();
  ~App();
  App(const App&) = delete;

  void MakeCurrent() { Slots::current = &slots; }
  // Runs all stages of one frame. Everything relies on their order.
  void Frame();

  static App& Current();
  // Ends the subscription when the app ends. For work that outlives the component that started it.
  void Own(Subscription subscription) { subscriptions.Own(std::move(subscription)); }

 private:
  Slots slots;
  SubscriptionSet subscriptions;
};

}  // namespace Engine
