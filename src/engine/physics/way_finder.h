#pragma once
#include <optional>
#include <vector>

#include "engine/physics/capsule_mover.h"

namespace Engine {

// Finds ways over the ground by walking them: a capsule like the walker's takes every step that may lead there. Places
// are those of its middle.
class WayFinder {
 public:
  WayFinder(PhysicsWorld& world, const Collider& walker, float slopeLimit);
  ~WayFinder() { world.Destroy(body); }
  WayFinder(const WayFinder&) = delete;

  // Where it can stand, near a place.
  std::optional<Vector3> FindPlace(const Vector3& near, float radius);
  // The corners of the shortest way, its end last. Empty when there is none, or only one many times as long.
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
