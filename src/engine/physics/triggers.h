#pragma once
#include <compare>
#include <utility>
#include <vector>

#include "engine/physics/collider_grid.h"
#include "engine/physics/layer_matrix.h"

namespace Engine {

struct TriggerEvent {
  enum class Kind { Enter, Stay, Exit };

  Kind kind;
  Collider* listener;
  Collider* other;  // its `owner` is null once it is destroyed
};

// Remembers which triggers and colliders overlapped at the last physics step. Only colliders that have changed since
// then are compared with their neighbours, so that those at rest cost next to nothing.
class Triggers {
 public:
  // Must be called when a collider's place, shape, layer or anything else has changed that decides what it overlaps.
  void Moved(Collider& collider) {
    if (!std::exchange(collider.hasMoved, true)) moved.push_back(&collider);
  }

  // Compares the overlaps with those of the last step. Both colliders of a pair get an event, the older one first.
  const std::vector<TriggerEvent>& Update(const ColliderGrid& grid, const LayerMatrix& layers);
  // Ends all overlaps of a collider without an event for itself. The other colliders get an exit event at the next
  // update.
  void Forget(Collider& collider);

 private:
  struct Pair {
    Collider *first, *second;

    auto operator<=>(const Pair& b) const {
      return first->id != b.first->id ? first->id <=> b.first->id : second->id <=> b.second->id;
    }
    bool operator==(const Pair&) const = default;
  };

  void FindPairs(const ColliderGrid& grid, const LayerMatrix& layers);
  void FindPairsOf(Collider& collider, const ColliderGrid& grid, const LayerMatrix& layers);
  void Tell(TriggerEvent::Kind kind, const Pair& pair);

  std::vector<Collider*> moved;
  std::vector<Pair> pairs, before;
  std::vector<TriggerEvent> events, farewells;
};

}  // namespace Engine
