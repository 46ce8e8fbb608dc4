#pragma once
#include <unordered_map>
#include <vector>

#include "engine/physics/collider.h"

namespace Engine {

// Finds enabled colliders near a place or along a ray. They are kept in a grid with cells of 8 m over x and z.
// Colliders that cover many cells, or lie far out, are in a separate list that every search goes through.
//
// Only one search can run at a time: the visitor must not start another.
class ColliderGrid {
 public:
  void Add(Collider& collider);
  void Remove(Collider& collider);
  // Must be called after the collider's bounds have changed.
  void Move(Collider& collider);

  template <class Visit>
  void VisitNear(const Bounds& area, Visit visit) const {
    ++visits;
    auto test = [&](Collider& c) {
      if (Meet(c.bounds, area)) visit(c);
    };
    for (Collider* c : wide) test(*c);
    Collider::Cells cells = Common(CellsOf(area), used);
    for (int x = cells.minX; x <= cells.maxX; ++x)
      for (int z = cells.minZ; z <= cells.maxZ; ++z) VisitCell(x, z, test);
  }

  // Visits the colliders whose bounds the ray passes through. `length` is read again for each one, so that the visitor
  // can shorten it.
  template <class Visit>
  void VisitAlong(const Ray& ray, const float& length, Visit visit) const {
    ++visits;
    auto test = [&](Collider& c) {
      if (!Clip(ray, length, Grown(c.bounds, Margin)).IsEmpty()) visit(c);
    };
    for (Collider* c : wide) test(*c);
    for (CellWalk walk = Along(ray, length); walk.entered <= length; walk.Next())
      VisitCell(walk.x.cell, walk.z.cell, test);
  }

 private:
  static constexpr float CellSize = 8, Margin = 1e-3f;
  static constexpr int Farthest = 512, MostCells = 64;

  // Walks through the cells that a ray crosses, nearest first.
  struct CellWalk {
    struct Axis {
      int cell = 0, last = 0, step = 0;
      float next = INFINITY;    // distance at which the ray leaves this cell
      float across = INFINITY;  // distance along the ray from one cell border to the next

      Axis() = default;
      Axis(float origin, float speed, int from, int to);
      void Advance();
    };
    Axis x, z;
    float entered = INFINITY;

    void Next();
  };

  static int CellOf(float coordinate);
  static Collider::Cells CellsOf(const Bounds& bounds);
  static Collider::Cells Common(const Collider::Cells& a, const Collider::Cells& b);
  static bool IsWide(const Bounds& bounds);
  CellWalk Along(const Ray& ray, float length) const;

  static uint64_t Key(int x, int z) { return uint64_t(uint32_t(x)) << 32 | uint32_t(z); }

  template <class Test>
  void VisitCell(int x, int z, Test& test) const {
    auto found = cells.find(Key(x, z));
    if (found == cells.end()) return;
    for (Collider* c : found->second) {
      if (c->lastVisit == visits) continue;
      c->lastVisit = visits;
      test(*c);
    }
  }

  std::unordered_map<uint64_t, std::vector<Collider*>> cells;
  std::vector<Collider*> wide;
  Collider::Cells used;  // the smallest range of cells that covers all colliders ever added
  mutable uint32_t visits = 0;
};

}  // namespace Engine
