#include "engine/bodies/physics.h"

#include "engine/bodies/collider_base.h"
#include "engine/bodies/trigger_handler.h"
#include "engine/class_wide.h"
#include "engine/log.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

struct State {
  PhysicsWorld world;
  std::vector<ColliderBase*> moved;
};

void Tell(TriggerHandler& handler, TriggerEvent::Kind kind, ColliderBase* other) {
  if (kind == TriggerEvent::Kind::Enter)
    handler.OnTriggerEnter(other);
  else if (kind == TriggerEvent::Kind::Stay)
    handler.OnTriggerStay(other);
  else
    handler.OnTriggerExit(other);
}

}  // namespace

std::vector<ColliderBase*>& Physics::Moved() { return ClassWide<State>().moved; }

PhysicsWorld& Physics::World() {
  auto& state = ClassWide<State>();
  while (!state.moved.empty()) {
    auto* collider = state.moved.back();
    state.moved.pop_back();
    collider->Follow();
  }
  return state.world;
}

void Physics::Step() {
  // The events are copied, since handlers may change anything in the physics world.
  for (auto event : std::vector(World().UpdateTriggers())) {
    auto* listener = ComponentOf(*event.listener);
    // A handler of an earlier event may have deactivated this listener, which then gets no more events.
    if (!listener || !listener->Object().IsActive() || listener->Object().IsDoomed()) continue;
    for (auto* handler : listener->Object().GetAll<TriggerHandler>()) try {
        Tell(*handler, event.kind, ComponentOf(*event.other));
      } catch (const std::exception& error) {
        Log::Exception(error);
      }
  }
}

}  // namespace Engine
