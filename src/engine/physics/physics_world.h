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
  uint32_t layers = AllLayers;  // one bit a layer
  bool triggers = true;
};

struct PhysicsHit {
  Collider* collider = nullptr;
  float distance = 0;
  Vector3 point{}, normal{};
  Vector2 textureCoordinate{};  // on a mesh hit by a ray
};

// All colliders of the game, the questions one can ask about them, and the triggers among them. It knows nothing of
// scene objects: a component creates a collider, names itself as its owner, and places it when its object moves.
//
//   Collider* wall = world.Create({.shape = Shape::Box({4, 3, 0.2f}), .at = Pose{position, rotation}});
//   if (auto hit = world.Raycast({eye, forward}, 10)) Use(hit->collider->owner, hit->point);
//
// Every change counts at once, for the next query too. Characters move with `CapsuleMover`, cars with `BoxBody`.
class PhysicsWorld {
 public:
  Collider* Create(const ColliderSettings& settings);
  void Place(Collider* collider, const Pose& pose);
  void Resize(Collider* collider, Shape shape);
  void SetIsTrigger(Collider* collider, bool isTrigger);
  void SetLayer(Collider* collider, int layer);
  // Off and on again between two physics steps raises no trigger event; if it stays off, both sides hear an exit.
  void SetEnabled(Collider* collider, bool enabled);
  // For a deactivated scene object: switched off, and forgets whom it touched. Only the others hear an exit; once
  // enabled again it enters afresh.
  void Deactivate(Collider* collider);
  // Likewise, for good. The record can still be read, without an owner, until the others have heard the exit.
  void Destroy(Collider* collider);

  // After each physics step. The events are valid until the next call.
  const std::vector<TriggerEvent>& UpdateTriggers();

  // Directions need no unit length. A collider that contains the start of a ray or of a moving sphere is not hit.
  // Lists come nearest first, or in order of creation where there is no distance.
  std::optional<PhysicsHit> Raycast(const Ray& ray, float length = Unlimited, QueryFilter filter = {}) const;
  std::vector<PhysicsHit> RaycastAll(const Ray& ray, float length = Unlimited, QueryFilter filter = {}) const;
  std::optional<PhysicsHit> SphereCast(const Ray& ray, float radius, float length = Unlimited,
                                       QueryFilter filter = {}) const;
  // What the box overlaps at its start counts too, at distance 0.
  std::vector<PhysicsHit> BoxCastAll(const Pose& box, const Vector3& halfSize, const Vector3& direction,
                                     float length = Unlimited, QueryFilter filter = {}) const;
  // Touching is no overlap.
  std::vector<Collider*> OverlapBox(const Pose& box, const Vector3& halfSize, QueryFilter filter = {}) const;
  std::vector<Collider*> OverlapSphere(const Vector3& center, float radius, QueryFilter filter = {},
                                       size_t limit = SIZE_MAX) const;

  // Whether `other` stands in the way of `body`: solid, on a layer that collides, and not a part of the same character.
  bool Blocks(const Collider& other, const Collider& body) const;
  void FindBlocking(const Collider& body, const Bounds& area, std::vector<Collider*>& found) const;
  std::optional<PhysicsHit> RaycastBlocking(const Collider& body, const Ray& ray, float length) const;

  LayerMatrix layers;
  Vector3 gravity{0, -9.81f, 0};  // for bodies; movers get theirs from whoever moves them

 private:
  void Enter(Collider& collider);
  void Leave(Collider& collider);
  void UpdateBounds(Collider& collider);
  std::vector<Collider*> FindOverlapping(const Shape& shape, const Placement& at, QueryFilter filter) const;

  std::unordered_map<uint32_t, std::unique_ptr<Collider>> colliders;
  // Two steps' worth: events of the next step may still speak of them.
  std::vector<std::unique_ptr<Collider>> destroyed, destroyedBefore;
  ColliderGrid grid;
  Triggers triggers;
  LayerMatrix comparedLayers;  // at the last step, by which triggers have met
  uint32_t lastId = 0;
};

}  // namespace Engine
