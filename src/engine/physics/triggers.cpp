#include "engine/physics/triggers.h"

#include <algorithm>

#include "engine/physics/sweep.h"

namespace Engine {

void Triggers::FindPairs(const ColliderGrid& grid, const LayerMatrix& layers) {
  pairs.clear();
  for (Collider* trigger : triggers)
    grid.VisitNear(trigger->bounds, [&](Collider& other) {
      // Two triggers find each other twice.
      bool found = &other == trigger || (other.isTrigger && other.id < trigger->id);
      if (found || !layers.Collide(trigger->layer, other.layer)) return;
      if (!Overlap(trigger->shape, trigger->at, other.shape, other.at)) return;
      pairs.push_back(trigger->id < other.id ? Pair{trigger, &other} : Pair{&other, trigger});
    });
  std::sort(pairs.begin(), pairs.end());
}

void Triggers::Tell(TriggerEvent::Kind kind, const Pair& pair) {
  events.push_back({kind, pair.first, pair.second});
  events.push_back({kind, pair.second, pair.first});
}

const std::vector<TriggerEvent>& Triggers::Update(const ColliderGrid& grid, const LayerMatrix& layers) {
  pairs.swap(before);
  FindPairs(grid, layers);
  // What was forgotten has left before it can enter afresh.
  events.swap(farewells);
  farewells.clear();
  auto old = before.begin();
  for (const Pair& pair : pairs) {
    for (; old != before.end() && *old < pair; ++old) Tell(TriggerEvent::Kind::Exit, *old);
    bool stays = old != before.end() && *old == pair;
    Tell(stays ? TriggerEvent::Kind::Stay : TriggerEvent::Kind::Enter, pair);
    if (stays) ++old;
  }
  for (; old != before.end(); ++old) Tell(TriggerEvent::Kind::Exit, *old);
  return events;
}

void Triggers::Forget(Collider& collider) {
  std::erase_if(farewells, [&](const TriggerEvent& e) { return e.listener == &collider; });
  std::erase_if(pairs, [&](const Pair& pair) {
    if (pair.first != &collider && pair.second != &collider) return false;
    farewells.push_back({TriggerEvent::Kind::Exit, pair.first == &collider ? pair.second : pair.first, &collider});
    return true;
  });
}

}  // namespace Engine
