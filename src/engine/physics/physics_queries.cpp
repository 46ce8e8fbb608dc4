/*
 * Answers questions about the colliders in the world: rays, sweeps and overlaps. Each query takes
 * candidates from the grid, drops those that the filter or `Blocks` rules out, and runs the exact
 * shape test on the rest where one is needed. Queries for the nearest hit shorten their length
 * with each hit, so that later candidates are rejected early. Lists are sorted before they are
 * returned, and ties go to the older collider, so results don't depend on the order in which the
 * grid visits.
 */
#include <algorithm>

#include "engine/physics/physics_world.h"
#include "engine/physics/ray_test.h"
#include "engine/physics/sweep.h"
#include "engine/physics/triangle_mesh.h"

namespace Engine {

namespace {

bool Passes(const Collider& c, QueryFilter filter) {
  return (filter.layers >> c.layer & 1) && (filter.triggers || !c.isTrigger);
}

// Of two hits at the same distance, the one with the lower id comes first: at distance 5, id 3
// beats id 7.
bool IsNearer(const PhysicsHit& a, const PhysicsHit& b) {
  return a.distance != b.distance ? a.distance < b.distance : a.collider->id < b.collider->id;
}

bool IsOlder(const Collider* a, const Collider* b) { return a->id < b->id; }

// Limits lengths to 100 km. Farther out, floats can't tell centimetres apart, and an infinite sweep would result in
// NaN.
float Finite(float length) { return std::min(length, 1e5f); }

// With a unit direction, distances along the ray are in world units. A direction of length 2 would
// otherwise halve them.
Ray WithUnitDirection(const Ray& ray) { return {ray.origin, ray.direction.Normalized()}; }

std::optional<PhysicsHit> HitBy(const Ray& ray, float length, Collider& c) {
  auto hit = HitByRay(c.shape, c.at, ray, length);
  if (!hit) return {};
  PhysicsHit result{&c, hit->distance, ray.At(hit->distance), hit->normal};
  // Only hits on a mesh carry a triangle, and only then may `mesh` be read.
  if (hit->triangle >= 0)
    result.textureCoordinate = c.shape.mesh->TextureCoordinate(hit->triangle, hit->weight1, hit->weight2);
  return result;
}

template <class Accepts>
std::optional<PhysicsHit> NearestHit(const ColliderGrid& grid, const Ray& anyRay, float length, Accepts accepts) {
  std::optional<PhysicsHit> nearest;
  Ray ray = WithUnitDirection(anyRay);
  if (ray.direction == Vector3::Zero()) return {};
  length = Finite(length);
  // The grid keeps a reference to this very `length`, so the assignment in the visitor also ends
  // the walk through the cells sooner. Passing a copy would still give the right hit, but search
  // the full length.
  grid.VisitAlong(ray, length, [&](Collider& c) {
    if (!accepts(c)) return;
    auto hit = HitBy(ray, length, c);
    if (!hit || (nearest && !IsNearer(*hit, *nearest))) return;
    nearest = hit;
    length = hit->distance;
  });
  return nearest;
}

}  // namespace

std::optional<PhysicsHit> PhysicsWorld::Raycast(const Ray& ray, float length, QueryFilter filter) const {
  return NearestHit(grid, ray, length, [&](const Collider& c) { return Passes(c, filter); });
}

// Goes by the same rule as movement: triggers, the body itself, its group and layers that don't
// collide with it are passed through.
std::optional<PhysicsHit> PhysicsWorld::RaycastBlocking(const Collider& body, const Ray& ray, float length) const {
  return NearestHit(grid, ray, length, [&](const Collider& c) { return Blocks(c, body); });
}

std::vector<PhysicsHit> PhysicsWorld::RaycastAll(const Ray& anyRay, float length, QueryFilter filter) const {
  std::vector<PhysicsHit> hits;
  Ray ray = WithUnitDirection(anyRay);
  if (ray.direction == Vector3::Zero()) return hits;
  length = Finite(length);
  // The length stays as it is here, since hits behind the nearest one are wanted, too. Each
  // collider adds one hit at most.
  grid.VisitAlong(ray, length, [&](Collider& c) {
    if (!Passes(c, filter)) return;
    if (auto hit = HitBy(ray, length, c)) hits.push_back(*hit);
  });
  std::sort(hits.begin(), hits.end(), IsNearer);
  return hits;
}

std::optional<PhysicsHit> PhysicsWorld::SphereCast(const Ray& anyRay, float radius, float length,
                                                   QueryFilter filter) const {
  if (radius <= 0) return Raycast(anyRay, length, filter);
  std::optional<PhysicsHit> nearest;
  Ray ray = WithUnitDirection(anyRay);
  length = Finite(length);
  Shape sphere = Shape::Sphere(radius);
  Placement start = Pose{ray.origin, {}};
  // `VisitAlong` would miss colliders that only the side of the sphere touches, so everything near
  // the whole sweep is visited. This area is fixed at the start; a shorter `length` only takes
  // effect in the `Clip` test below, which spares the exact sweep.
  grid.VisitNear(Swept(BoundsOf(sphere, start), ray.direction * length), [&](Collider& c) {
    if (!Passes(c, filter) || Clip(ray, length, Grown(c.bounds, radius)).IsEmpty()) return;
    auto hit = SweepSphere(ray.origin, radius, ray.direction, length, c.shape, c.at);
    // Colliders that the sphere already overlaps at the start are ignored. The test comes after
    // the sweep, so that it only runs for colliders that would be hit.
    if (!hit || Overlap(sphere, start, c.shape, c.at)) return;
    PhysicsHit result{&c, hit->distance, hit->point, hit->normal};
    if (nearest && !IsNearer(result, *nearest)) return;
    nearest = result;
    length = hit->distance;
  });
  return nearest;
}

std::vector<PhysicsHit> PhysicsWorld::BoxCastAll(const Pose& box, const Vector3& halfSize, const Vector3& direction,
                                                 float length, QueryFilter filter) const {
  std::vector<PhysicsHit> hits;
  Placement start = box;
  Vector3 unit = direction.Normalized();
  length = Finite(length);
  // `Shape::Box` takes the full size, unlike the parameter. There is no separate test for overlaps
  // at the start, as in `SphereCast`: the result of `SweepBox` decides.
  grid.VisitNear(Swept(BoundsOf(Shape::Box(halfSize * 2), start), unit * length), [&](Collider& c) {
    if (!Passes(c, filter)) return;
    if (auto hit = SweepBox(halfSize, start, unit, length, c.shape, c.at))
      hits.push_back({&c, hit->distance, hit->point, hit->normal});
  });
  std::sort(hits.begin(), hits.end(), IsNearer);
  return hits;
}

std::vector<Collider*> PhysicsWorld::FindOverlapping(const Shape& shape, const Placement& at,
                                                     QueryFilter filter) const {
  std::vector<Collider*> found;
  grid.VisitNear(BoundsOf(shape, at), [&](Collider& c) {
    if (Passes(c, filter) && Overlap(shape, at, c.shape, c.at)) found.push_back(&c);
  });
  std::sort(found.begin(), found.end(), IsOlder);
  return found;
}

std::vector<Collider*> PhysicsWorld::OverlapBox(const Pose& box, const Vector3& halfSize, QueryFilter filter) const {
  return FindOverlapping(Shape::Box(halfSize * 2), box, filter);
}

std::vector<Collider*> PhysicsWorld::OverlapSphere(const Vector3& center, float radius, QueryFilter filter,
                                                   size_t limit) const {
  auto found = FindOverlapping(Shape::Sphere(radius), Pose{center, {}}, filter);
  // The list is sorted by age, so the limit keeps the oldest colliders, not the nearest.
  if (found.size() > limit) found.resize(limit);
  return found;
}

// Group 0 means no group, so two colliders with group 0 do block each other, while two with group
// 3 don't. Whether `other` is enabled isn't checked, as the grid holds enabled colliders only.
bool PhysicsWorld::Blocks(const Collider& other, const Collider& body) const {
  return &other != &body && !other.isTrigger && layers.Collide(other.layer, body.layer) &&
         (!body.group || other.group != body.group);
}

void PhysicsWorld::FindBlocking(const Collider& body, const Bounds& area, std::vector<Collider*>& found) const {
  found.clear();
  grid.VisitNear(area, [&](Collider& c) {
    if (Blocks(c, body)) found.push_back(&c);
  });
  // Only bounds have been compared so far; the caller has to measure the shapes. The fixed order
  // matters to callers that keep the first of several equally near surfaces.
  std::sort(found.begin(), found.end(), IsOlder);
}

}  // namespace Engine
