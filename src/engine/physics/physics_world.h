#pragma once
#include <limits>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/physics/collider_grid.h"
#include "engine/physics/layer_matrix.h"
#include "engine/physics/triggers.h"

namespace Engine {

inline constexpr float Unlimited = std::numeric_limits<float>::infinity();

struct QueryFilter {
  uint32_t layers = AllLayers;  // one bit per layer
  bool triggers = true;
};

struct PhysicsHit {
  Collider* collider = nullptr;
  float distance = 0;
  Vector3 point{}, normal{};
  Vector2 textureCoordinate{};  // only set if a ray hits a mesh
};

// All colliders of the game, queries about them, and the events of triggers. This class knows nothing of scene objects:
// a component creates a collider, names itself as its owner, and places it when the object moves.
//
//   Collider* wall = world.Create({.shape = Shape::Box({4, 3, 0.2f}), .at = Pose{position, rotation}});
//   if (auto hit = world.Raycast({eye, forward}, 10)) Use(hit->collider->owner, hit->point);
//
// Changes take effect at once, also for queries. Characters move with `CapsuleMover`, cars with `BoxBody`.
class PhysicsWorld {
 public:
  Collider* Create(const ColliderSettings& settings);
  void Place(Collider* collider, const Pose& pose);
  void Resize(Collider* collider, Shape shape);
  void SetIsTrigger(Collider* collider, bool isTrigger);
  void SetLayer(Collider* collider, int layer);
  // Disabling and enabling a collider between two physics steps causes no enter or exit events. If it stays disabled,
  // both sides of each overlap get an exit event.
  void SetEnabled(Collider* collider, bool enabled);
  // Disables the collider of a deactivated scene object, and forgets its overlaps: only the other side gets an exit
  // event. When the collider is enabled again, both sides get a new enter event.
  void Deactivate(Collider* collider);
  // Sends exit events only to the other side, like `Deactivate`. Until these are delivered, the collider can still be
  // read, but has no owner.
  void Destroy(Collider* collider);

  // Must be called after each physics step. The events are valid until the next call.
  const std::vector<TriggerEvent>& UpdateTriggers();

  // Directions may have any length. Rays don't hit colliders that contain their origin, and moving spheres don't hit
  // those that they overlap at the start. Hits are sorted by distance, overlapping colliders by the order of their
  // creation.
  std::optional<PhysicsHit> Raycast(const Ray& ray, float length = Unlimited, QueryFilter filter = {}) const;
  std::vector<PhysicsHit> RaycastAll(const Ray& ray, float length = Unlimited, QueryFilter filter = {}) const;
  std::optional<PhysicsHit> SphereCast(const Ray& ray, float radius, float length = Unlimited,
                                       QueryFilter filter = {}) const;
  // Colliders that overlap the box at its start are hit at distance 0.
  std::vector<PhysicsHit> BoxCastAll(const Pose& box, const Vector3& halfSize, const Vector3& direction,
                                     float length = Unlimited, QueryFilter filter = {}) const;
  // Colliders that only touch the box or sphere don't count.
  std::vector<Collider*> OverlapBox(const Pose& box, const Vector3& halfSize, QueryFilter filter = {}) const;
  std::vector<Collider*> OverlapSphere(const Vector3& center, float radius, QueryFilter filter = {},
                                       size_t limit = SIZE_MAX) const;

  // Whether `other` stops `body`: it is solid, their layers collide, and it isn't a part of the same character.
  bool Blocks(const Collider& other, const Collider& body) const;
  void FindBlocking(const Collider& body, const Bounds& area, std::vector<Collider*>& found) const;
  std::optional<PhysicsHit> RaycastBlocking(const Collider& body, const Ray& ray, float length) const;

  LayerMatrix layers;
  Vector3 gravity{0, -9.81f, 0};  // only `BoxBody` applies it; users of `CapsuleMover` add their own

 private:
  void Enter(Collider& collider);
  void Leave(Collider& collider);
  void UpdateBounds(Collider& collider);
  std::vector<Collider*> FindOverlapping(const Shape& shape, const Placement& at, QueryFilter filter) const;

  std::unordered_map<uint32_t, std::unique_ptr<Collider>> colliders;
  // Destroyed since the last call of `UpdateTriggers`, and before it. Trigger events may still refer to them.
  std::vector<std::unique_ptr<Collider>> destroyed, destroyedBefore;
  ColliderGrid grid;
  Triggers triggers;
  LayerMatrix comparedLayers;  // the value of `layers` at the last physics step
  uint32_t lastId = 0;
};

}  // namespace Engine
