/*
 * Moves an upright capsule through the physics world and lets its scene object follow. The physics
 * record may lie elsewhere than the object's origin, so `Move` and `FindWay` convert between the
 * two with an offset. Contacts reach the handlers in the middle of a move.
 */
#include "engine/bodies/character_mover.h"

#include <utility>

#include "engine/physics/way_finder.h"

namespace Engine {

Shape CharacterMover::MakeShape(const Vector3& scale) const {
  // The larger horizontal scale counts: a radius of 0.5 at scale (2, 1, 3) becomes 1.5.
  return Shape::Capsule(radius * std::max(std::fabs(scale.x), std::fabs(scale.z)), height * std::fabs(scale.y));
}

void CharacterMover::SetRadius(float value) {
  radius = value;
  ShapeChanged();
}

void CharacterMover::SetHeight(float value) {
  height = value;
  ShapeChanged();
}

TouchedSides CharacterMover::Move(const Vector3& displacement) {
  if (!IsPresent()) return {};
  CapsuleMover mover(Physics::World(), Record());
  mover.skin = skin;
  mover.slopeLimit = slopeLimit;
  // Shows whether a handler has destroyed this component, whose members must not be touched after
  // that.
  Ref<CharacterMover> self = this;
  Vector3 offset = Object().Position() - Record()->at.position;
  bool moved = false;
  // The object must follow before the handlers are called, since they may place it elsewhere, or destroy it.
  auto follow = [&] {
    // Only the first call places the object. A later one would undo what a handler did to it.
    if (!std::exchange(moved, true)) Object().SetPosition(Record()->at.position + offset);
  };
  mover.onContact = [&](const MoverContact& contact) {
    follow();
    if (self) self->Tell(contact);
  };
  TouchedSides sides = mover.Move(displacement);
  if (!self) return sides;
  follow();
  touched = sides;
  return sides;
}

std::vector<Vector3> CharacterMover::FindWay(const Vector3& to) const {
  constexpr float near = 2;
  if (!Record()) return {};
  WayFinder finder(Physics::World(), *Record(), slopeLimit);
  auto middle = Record()->at.position, offset = Object().Position() - middle;
  // `to` is meant for the object's origin, but the finder works with the record's position. The
  // corners are shifted back below.
  auto end = finder.FindPlace(to - offset, near);
  auto corners = end ? finder.FindWay(middle, *end) : std::vector<Vector3>();
  for (auto& corner : corners) corner += offset;
  return corners;
}

void CharacterMover::Tell(const MoverContact& contact) {
  MoverHit hit{Physics::ComponentOf(*contact.collider), contact.normal, contact.point};
  for (auto* handler : Object().GetAll<MoverHitHandler>()) handler->OnMoverHit(hit);
}

}  // namespace Engine
