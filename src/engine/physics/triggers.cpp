/*
 * Turns overlaps between triggers and other colliders into enter, stay and exit events. Each
 * update makes the last step's pairs the old ones, builds the new ones, and walks through both
 * sorted lists side by side to see what began, lasted or ended. Pairs whose colliders are both at
 * rest are carried over, and only moved ones are looked up in the grid. Forget works between
 * updates and leaves its exit events for the next one.
 */
#include "engine/physics/triggers.h"

#include <algorithm>
#include <iterator>

#include "engine/physics/sweep.h"

namespace Engine {

void Triggers::FindPairs(const ColliderGrid& grid, const LayerMatrix& layers) {
  pairs.clear();
  // Leaving out pairs from a sorted list keeps it sorted, so only the pairs found below need
  // sorting before the merge.
  std::copy_if(before.begin(), before.end(), std::back_inserter(pairs),
               [](const Pair& pair) { return !pair.first->hasMoved && !pair.second->hasMoved; });
  auto kept = std::ptrdiff_t(pairs.size());
  for (Collider* collider : moved)
    if (collider->enabled) FindPairsOf(*collider, grid, layers);
  std::sort(pairs.begin() + kept, pairs.end());
  std::inplace_merge(pairs.begin(), pairs.begin() + kept, pairs.end());
  // The flags must last until all searches are done, since FindPairsOf uses them to skip pairs
  // that are found twice.
  for (Collider* collider : moved) collider->hasMoved = false;
  moved.clear();
}

void Triggers::FindPairsOf(Collider& collider, const ColliderGrid& grid, const LayerMatrix& layers) {
  grid.VisitNear(collider.bounds, [&](Collider& other) {
    // Two colliders that have both moved find each other twice. Only the older one adds the pair.
    bool found = &other == &collider || (other.hasMoved && other.id < collider.id);
    if (found || !(collider.isTrigger || other.isTrigger) || !layers.Collide(collider.layer, other.layer)) return;
    const Collider &trigger = collider.isTrigger ? collider : other, &body = collider.isTrigger ? other : collider;
    if (!Overlap(trigger.shape, trigger.at, body.shape, body.at)) return;
    // The lower id comes first, so that a pair looks the same in both lists, whichever collider
    // found it.
    pairs.push_back(collider.id < other.id ? Pair{&collider, &other} : Pair{&other, &collider});
  });
}

void Triggers::Tell(TriggerEvent::Kind kind, const Pair& pair) {
  events.push_back({kind, pair.first, pair.second});
  events.push_back({kind, pair.second, pair.first});
}

const std::vector<TriggerEvent>& Triggers::Update(const ColliderGrid& grid, const LayerMatrix& layers) {
  pairs.swap(before);
  FindPairs(grid, layers);
  // Exit events of forgotten colliders come first, since these may enter again in the same update.
  events.swap(farewells);
  farewells.clear();
  auto old = before.begin();
  // With old pairs 1-2 and 1-4 and new pairs 1-2 and 1-3, this tells Stay for 1-2 and Enter for
  // 1-3. The loop after it tells Exit for 1-4.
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
  // A forgotten collider must not be a listener any more, even of exits that wait from an earlier
  // call.
  std::erase_if(farewells, [&](const TriggerEvent& e) { return e.listener == &collider; });
  std::erase_if(pairs, [&](const Pair& pair) {
    if (pair.first != &collider && pair.second != &collider) return false;
    farewells.push_back({TriggerEvent::Kind::Exit, pair.first == &collider ? pair.second : pair.first, &collider});
    return true;
  });
}

}  // namespace Engine
