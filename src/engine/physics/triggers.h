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
  Collider* other;  // its `owner` reads as none once it was destroyed
};

// Remembers which colliders overlapped at the last physics step. What rests costs nothing: only what has moved is
// compared with its neighbours.
class Triggers {
 public:
  // Its place, shape or anything else that decides whom it meets has changed.
  void Moved(Collider& collider) {
    if (!std::exchange(collider.hasMoved, true)) moved.push_back(&collider);
  }

  // Compares with the last step. Both sides of a pair hear of it, in the order of creation.
  const std::vector<TriggerEvent>& Update(const ColliderGrid& grid, const LayerMatrix& layers);
  // From now on the collider hears nothing of the pairs it was in; the others hear its exit at the next update.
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
