/*
 * Owns the colliders and passes each change on to the grid and the triggers. Only enabled
 * colliders are in the grid, but the bounds of disabled ones are kept up to date as well, so that
 * enabling needs no new calculation. Destroyed colliders are kept for a while, so that trigger
 * events can still point to them.
 */
#include "engine/physics/physics_world.h"

#include <stdexcept>

namespace Engine {

Collider* PhysicsWorld::Create(const ColliderSettings& settings) {
  if (settings.shape.kind == Shape::Kind::Mesh && !settings.shape.mesh)
    throw std::invalid_argument("A mesh collider needs a mesh");
  auto made = std::make_unique<Collider>();
  Collider* collider = made.get();
  static_cast<ColliderSettings&>(*collider) = settings;
  collider->id = ++lastId;
  collider->bounds = BoundsOf(collider->shape, collider->at);
  if (collider->enabled) Enter(*collider);
  colliders.emplace(collider->id, std::move(made));
  return collider;
}

void PhysicsWorld::Enter(Collider& collider) {
  grid.Add(collider);
  triggers.Moved(collider);
}

void PhysicsWorld::Leave(Collider& collider) {
  grid.Remove(collider);
  triggers.Moved(collider);
}

void PhysicsWorld::UpdateBounds(Collider& collider) {
  collider.bounds = BoundsOf(collider.shape, collider.at);
  if (!collider.enabled) return;
  // The bounds must be new by now, since the grid derives the new cells from them.
  grid.Move(collider);
  triggers.Moved(collider);
}

void PhysicsWorld::Place(Collider* collider, const Pose& pose) {
  if (collider->at.position == pose.position && collider->at.rotation == pose.rotation) return;
  collider->at = pose;
  UpdateBounds(*collider);
}

void PhysicsWorld::Resize(Collider* collider, Shape shape) {
  collider->shape = std::move(shape);
  UpdateBounds(*collider);
}

void PhysicsWorld::SetIsTrigger(Collider* collider, bool isTrigger) {
  if (collider->isTrigger == isTrigger) return;
  collider->isTrigger = isTrigger;
  if (collider->enabled) triggers.Moved(*collider);
}

void PhysicsWorld::SetLayer(Collider* collider, int layer) {
  if (collider->layer == layer) return;
  collider->layer = layer;
  triggers.Moved(*collider);
}

void PhysicsWorld::SetEnabled(Collider* collider, bool enabled) {
  // Protects the grid, too: adding a collider twice would list it twice, and removing one requires
  // that it is there.
  if (collider->enabled == enabled) return;
  collider->enabled = enabled;
  if (enabled)
    Enter(*collider);
  else
    Leave(*collider);
}

void PhysicsWorld::Deactivate(Collider* collider) {
  SetEnabled(collider, false);
  // Comes last, because disabling reports the collider to the triggers once more.
  triggers.Forget(*collider);
}

void PhysicsWorld::Destroy(Collider* collider) {
  auto found = colliders.find(collider->id);
  // A second call finds no entry and does nothing, as long as the collider's memory is still kept.
  if (found == colliders.end()) return;
  Deactivate(collider);
  collider->owner = nullptr;
  destroyed.push_back(std::move(found->second));
  colliders.erase(found);
}

const std::vector<TriggerEvent>& PhysicsWorld::UpdateTriggers() {
  // Frees what was destroyed before the previous update. A collider destroyed between updates 1
  // and 2 thus survives update 2 and is freed in update 3.
  destroyedBefore = std::move(destroyed);
  destroyed.clear();
  // A changed matrix can start or end contacts without any movement, so all triggers are marked
  // for another look.
  if (layers != comparedLayers)
    for (auto& [id, collider] : colliders)
      if (collider->isTrigger) triggers.Moved(*collider);
  comparedLayers = layers;
  return triggers.Update(grid, layers);
}

}  // namespace Engine
