#pragma once
#include <optional>
#include <vector>

#include "engine/physics/capsule_mover.h"

namespace Engine {

// Finds paths over the ground by walking them: a copy of the walker's capsule tries every step that may lead to the
// target. All positions are those of the capsule's middle.
class WayFinder {
 public:
  WayFinder(PhysicsWorld& world, const Collider& walker, float slopeLimit);
  ~WayFinder() { world.Destroy(body); }
  WayFinder(const WayFinder&) = delete;

  // The place nearest to `near` where the capsule can stand. Empty if there is none within `radius`.
  std::optional<Vector3> FindPlace(const Vector3& near, float radius);
  // The corners of the shortest path, with its end last. Empty if there is no path, or only a very long detour.
  std::vector<Vector3> FindWay(const Vector3& from, const Vector3& to);

 private:
  struct Cell;
  struct Reached;
  struct Search;
  std::optional<Vector3> Land(const Vector3& above, float depth);
  std::optional<Vector3> Step(const Vector3& from, const Vector3& to);
  bool IsStraight(Vector3 from, const Vector3& to);
  void TryStep(Search& search, const Cell& cell, Cell there);
  std::vector<Vector3> CornersUpTo(const Search& search, Cell cell);

  PhysicsWorld& world;
  Collider* body;
  CapsuleMover mover;
};

}  // namespace Engine
