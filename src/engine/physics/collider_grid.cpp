/*
 * Sorts colliders into square cells over x and z, and finds the cells that a ray crosses. `Add`
 * notes in the collider which cells it went into, or that it is in the wide list, and `Remove`
 * goes by that note rather than by the bounds. This is why `Move` can run after the bounds have
 * changed. A ray is first clipped to the range of cells in use, then followed from border to
 * border.
 */
#include "engine/physics/collider_grid.h"

namespace Engine {

int ColliderGrid::CellOf(float coordinate) {
  float cell = std::floor(coordinate / CellSize);
  // The limits come before the conversion to int, which is undefined for huge floats. The negated
  // test sends NaN to the lowest cell.
  if (!(cell > -Farthest)) return -Farthest;
  return cell < Farthest ? int(cell) : Farthest;
}

// Enlarges the bounds slightly, so that a ray through the corner between four cells can't miss a collider there.
Collider::Cells ColliderGrid::CellsOf(const Bounds& b) {
  return {CellOf(b.min.x - Margin), CellOf(b.min.z - Margin), CellOf(b.max.x + Margin), CellOf(b.max.z + Margin)};
}

Collider::Cells ColliderGrid::Common(const Collider::Cells& a, const Collider::Cells& b) {
  return {std::max(a.minX, b.minX), std::max(a.minZ, b.minZ), std::min(a.maxX, b.maxX), std::min(a.maxZ, b.maxZ)};
}

// The conditions are negated, so that bounds with NaN count as far out, too.
bool ColliderGrid::IsWide(const Bounds& b) {
  constexpr float edge = CellSize * (Farthest - 1);
  if (!(b.min.x > -edge && b.min.z > -edge && b.max.x < edge && b.max.z < edge)) return true;
  Collider::Cells cells = CellsOf(b);
  return (cells.maxX - cells.minX + 1) * (cells.maxZ - cells.minZ + 1) > MostCells;
}

void ColliderGrid::Add(Collider& c) {
  c.isWide = IsWide(c.bounds);
  if (c.isWide) return wide.push_back(&c);
  c.cells = CellsOf(c.bounds);
  for (int x = c.cells.minX; x <= c.cells.maxX; ++x)
    for (int z = c.cells.minZ; z <= c.cells.maxZ; ++z) cells[Key(x, z)].push_back(&c);
  // The initial range is empty but starts at 0, so merging with it would add cell 0 for no reason.
  if (used.maxX < used.minX) used = c.cells;
  used = {std::min(used.minX, c.cells.minX), std::min(used.minZ, c.cells.minZ), std::max(used.maxX, c.cells.maxX),
          std::max(used.maxZ, c.cells.maxZ)};
}

void ColliderGrid::Remove(Collider& c) {
  if (c.isWide) {
    std::erase(wide, &c);
    return;
  }
  for (int x = c.cells.minX; x <= c.cells.maxX; ++x)
    for (int z = c.cells.minZ; z <= c.cells.maxZ; ++z) {
      auto& cell = cells[Key(x, z)];
      *std::find(cell.begin(), cell.end(), &c) = cell.back();
      cell.pop_back();
    }
}

void ColliderGrid::Move(Collider& c) {
  if (!c.isWide && !IsWide(c.bounds) && c.cells == CellsOf(c.bounds)) return;
  Remove(c);
  Add(c);
}

ColliderGrid::CellWalk ColliderGrid::Along(const Ray& ray, float length) const {
  if (used.maxX < used.minX) return {};
  constexpr float anyHeight = 1e9f;
  Bounds area{{used.minX * CellSize, -anyHeight, used.minZ * CellSize},
              {(used.maxX + 1) * CellSize, anyHeight, (used.maxZ + 1) * CellSize}};
  RaySpan span = Clip(ray, length, area);
  if (span.IsEmpty()) return {};
  Vector3 from = ray.At(span.from), to = ray.At(span.to);
  return {{ray.origin.x, ray.direction.x, CellOf(from.x), CellOf(to.x)},
          {ray.origin.z, ray.direction.z, CellOf(from.z), CellOf(to.z)},
          span.from};
}

ColliderGrid::CellWalk::Axis::Axis(float origin, float speed, int from, int to) : cell(from), last(to) {
  if (from == to) return;
  step = to > from ? 1 : -1;
  across = CellSize / std::fabs(speed);
  // With the origin at 3, a speed of 0.5 and a way from cell 0 to 1, the border at 8 is reached
  // after (8 - 3) / 0.5 = 10.
  next = ((from + (step > 0)) * CellSize - origin) / speed;
}

void ColliderGrid::CellWalk::Axis::Advance() {
  cell += step;
  // In its last cell an axis has no border left to cross. Once both axes are there, `entered`
  // becomes infinite and the walk ends.
  next = cell == last ? INFINITY : next + across;
}

void ColliderGrid::CellWalk::Next() {
  Axis& first = x.next < z.next ? x : z;
  entered = first.next;
  first.Advance();
}

}  // namespace Engine
