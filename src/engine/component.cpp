/*
 * Hands a component's requests on to the app's lifecycle and routine list, and itself keeps only
 * the id and the switch.
 */
#include "engine/component.h"

#include "engine/class_wide.h"
#include "engine/lifecycle.h"
#include "engine/routine.h"

namespace Engine {

static unsigned long NextId() {
  struct Counter {
    unsigned long next = 0;
  };
  // The counter is class-wide state, so ids start at 0 again in a fresh app.
  return ClassWide<Counter>().next++;
}

Component::Component() : id(NextId()) {}
Component::~Component() = default;

void Component::SetEnabled(bool value) {
  if (enabled == value) return;
  enabled = value;
  Lifecycle::Current().Settle(*this);
}

Subscription Component::StartRoutine(Routine routine) {
  return Routines::Current().Start(std::move(routine)).AddTo(routines);
}

void Component::Destroy() { Lifecycle::Current().Doom(*this); }
void Component::DestroyNow() { Lifecycle::Current().DestroyNow(*this); }

}  // namespace Engine
