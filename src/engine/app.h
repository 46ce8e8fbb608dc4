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
  // All stages of one frame, in the one order that everything relies on.
  void Frame();

  // What outlives the component that started it belongs to the app.
  static App& Current();
  void Own(Subscription subscription) { subscriptions.Own(std::move(subscription)); }

 private:
  Slots slots;
  SubscriptionSet subscriptions;
};

}  // namespace Engine
