/*
 * Keeps colliders in step with their scene objects, but only when someone looks. A new pose or
 * shape just queues the component in `Physics::Moved`, and the next call of `Physics::World`
 * empties that queue through `Follow`. Several changes in between thus cost one update. The
 * collider types differ mainly in `MakeShape`, which gets the object's scale.
 */
#include "engine/bodies/collider_base.h"

#include "engine/bodies/character_mover.h"
#include "engine/bodies/rigid_body.h"
#include "engine/physics/triangle_mesh.h"
#include "engine/render/mesh.h"
#include "engine/world/mesh_renderer.h"

namespace Engine {

ColliderBase::~ColliderBase() {
  // The queue holds raw pointers, and the next `Physics::World` would call `Follow` on a destroyed
  // component.
  if (isQueued) std::erase(Physics::Moved(), this);
}

// Colliders below a mover are in its group, so that it doesn't bump into what its own character carries.
static std::uint32_t GroupOf(const SceneObject& object) {
  // Group 0 stands for no mover above, or one that has no record yet.
  auto* mover = object.GetInParents<CharacterMover>();
  return mover && mover->Record() ? mover->Record()->id : 0;
}

Pose ColliderBase::WorldPose() const { return {Object().ToWorld(center), Object().Rotation()}; }

void ColliderBase::OnPresence(bool present) {
  auto& world = Physics::World();
  if (present && !collider) {
    shapedFor = Object().Scale();
    collider = world.Create({.shape = MakeShape(shapedFor),
                             .at = WorldPose(),
                             .layer = Object().Layer(),
                             .isTrigger = isTrigger,
                             .owner = this});
    Object().AddPoseListener(*this);
  } else if (present) {
    // Brings shape, layer and pose up to date before the collider takes part again.
    Follow();
    world.SetEnabled(collider, true);
  }
  if (present) {
    collider->group = GroupOf(Object());
  } else if (collider && (!Object().IsActive() || Object().IsDoomed())) {
    // For an object that is itself inactive or doomed. If only the component is absent, the branch
    // below applies.
    world.Deactivate(collider);
  } else if (collider) {
    world.SetEnabled(collider, false);
  }
}

void ColliderBase::OnDestroy() {
  // Without a record there is no pose listener to remove either, as `OnPresence` sets up both
  // together.
  if (!collider) return;
  Object().RemovePoseListener(*this);
  Physics::World().Destroy(collider);
  collider = nullptr;
}

void ColliderBase::OnPoseChanged() {
  if (isQueued) return;
  // The collider ignores interpolated places of a rigid body. It still has to read the pose, since a listener only gets
  // the next change after this one has been read.
  if (RigidBody::IsShowing()) return void(Object().Position());
  isQueued = true;
  Physics::Moved().push_back(this);
}

void ColliderBase::Follow() {
  // Cleared first, since `OnPoseChanged` ignores changes while it is set.
  isQueued = false;
  // A setter may have queued the component before it was ever present.
  if (!collider) return;
  auto& world = Physics::World();
  if (shapeIsStale || Object().Scale() != shapedFor) {
    shapeIsStale = false;
    shapedFor = Object().Scale();
    world.Resize(collider, MakeShape(shapedFor));
  }
  world.SetLayer(collider, Object().Layer());
  world.Place(collider, WorldPose());
}

void ColliderBase::ShapeChanged() {
  shapeIsStale = true;
  OnPoseChanged();
}

void ColliderBase::SetIsTrigger(bool value) {
  isTrigger = value;
  if (collider) Physics::World().SetIsTrigger(collider, value);
}

void ColliderBase::SetCenter(const Vector3& value) {
  center = value;
  OnPoseChanged();
}

Engine::Bounds ColliderBase::Bounds() {
  // Called for its effect: it runs the queued updates, so that the bounds are current.
  Physics::World();
  return collider ? collider->bounds : Engine::Bounds();
}

void BoxCollider::SetSize(const Vector3& value) {
  size = value;
  ShapeChanged();
}

Shape SphereCollider::MakeShape(const Vector3& scale) const {
  // A sphere can't be stretched, so the largest scale counts: a radius of 0.5 at scale (1, 2, 3)
  // becomes 1.5.
  return Shape::Sphere(radius * std::max({std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)}));
}

void CapsuleCollider::SetSize(float newRadius, float newHeight) {
  radius = newRadius;
  height = newHeight;
  ShapeChanged();
}

Shape CapsuleCollider::MakeShape(const Vector3& scale) const {
  // At scale (2, 3, 1), a radius of 0.5 and a height of 2 become 1 and 6.
  return Shape::Capsule(radius * std::max(std::fabs(scale.x), std::fabs(scale.z)), height * std::fabs(scale.y));
}

void MeshCollider::SetMesh(std::shared_ptr<const Mesh> value) {
  mesh = std::move(value);
  ShapeChanged();
}

Shape MeshCollider::MakeShape(const Vector3& scale) const {
  auto* renderer = Object().Get<MeshRenderer>();
  // With neither a mesh of its own nor a renderer, the collider gets a shape without triangles.
  auto& shown = mesh || !renderer ? mesh : renderer->GetMesh();
  std::vector<Vector3> corners;
  std::vector<Vector2> texture;
  std::vector<int> indices;
  if (shown) {
    for (auto& vertex : shown->Vertices()) {
      // The scale goes into the corners themselves, so each new scale builds a whole new triangle
      // mesh.
      corners.push_back(vertex.position * scale);
      texture.push_back(vertex.uv);
    }
    indices.assign(shown->Indices().begin(), shown->Indices().end());
  }
  return Shape::Mesh(std::make_shared<TriangleMesh>(corners, indices, texture));
}

}  // namespace Engine
