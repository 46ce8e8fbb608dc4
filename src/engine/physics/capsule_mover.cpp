#include "engine/physics/capsule_mover.h"

#include "engine/physics/distance.h"

namespace Engine {

TouchedSides CapsuleMover::Move(const Vector3& displacement) {
  touched = {};
  // Longer moves are shortened to this. Moves with NaN or infinity are ignored.
  constexpr float longest = 200;
  float length = displacement.Length();
  if (!capsule->enabled || !std::isfinite(length)) return touched;
  if (length > longest) return Move(displacement * (longest / length));
  Vector3 position = capsule->at.position;
  // Obstacles can push the capsule off the straight way, but hardly by more than half the length of the move.
  float margin = skin + 0.05f + length / 2;
  world.FindBlocking(*capsule, Grown(Swept(BodyAt(position).GetBounds(), displacement), margin), obstacles);
  Vector3 sideways = Vector3{displacement.x, std::max(displacement.y, 0.f), displacement.z} + WayOutOfOthers();
  if (sideways.SquaredLength() > 0) MoveInPieces(position, sideways, Part::Sideways);
  if (displacement.y < 0) MoveInPieces(position, {0, displacement.y, 0}, Part::Down);
  world.Place(capsule, {position, capsule->at.rotation});
  TouchedSides result = touched;
  TellContacts();
  return result;
}

// Another character may become solid while this capsule stands inside it. The capsule then moves out in small steps,
// since a jump would be visible.
Vector3 CapsuleMover::WayOutOfOthers() {
  constexpr float tolerance = 0.05f, step = 0.04f;
  Vector3 way;
  std::erase_if(obstacles, [&](Collider* other) {
    if (other->shape.kind != Shape::Kind::Capsule || other->layer != capsule->layer) return false;
    Gap gap = GapToShape(BodyAt(capsule->at.position), other->shape, other->at, skin);
    if (gap.distance > -tolerance) return false;
    way += Vector3{gap.normal.x, 0, gap.normal.z} * step;
    return true;
  });
  return way;
}

// Moves by half a radius at a time, so that the capsule can't jump through thin walls.
void CapsuleMover::MoveInPieces(Vector3& position, const Vector3& way, Part part) {
  int pieces = std::max(1, int(std::ceil(way.Length() / (0.5f * std::max(capsule->shape.radius, 0.01f)))));
  Vector3 piece = way / float(pieces);
  for (int i = 0; i < pieces; ++i) {
    Vector3 before = position;
    position += piece;
    if (!PushOut(position, part)) {
      position = before;
      if (part == Part::Down) touched.below = true;
      return;
    }
    // A capsule that is wedged between steep sides can't fall, so it counts as standing on the ground.
    bool held = position.y - before.y > 0.1f * piece.y;
    if (part == Part::Down && touched.sides && held) touched.below = true;
  }
}

// Pushes the capsule out of obstacles. False if it is still inside one after a few pushes.
bool CapsuleMover::PushOut(Vector3& position, Part part) {
  constexpr int mostPushes = 4;
  for (int pushes = 0;; ++pushes) {
    Collider* surface = nullptr;
    Gap gap = NearestSurface(position, surface);
    float depth = skin - gap.distance;
    if (!surface || depth <= 1e-5f) return true;
    if (pushes == mostPushes) return gap.distance > 0;
    position += Push(gap.normal, depth, part);
    contacts.push_back({surface, gap.normal, gap.point});
  }
}

// Returns the way out of a surface, and notes which side of the capsule it touched.
Vector3 CapsuleMover::Push(const Vector3& normal, float depth, Part part) {
  Vector3 level{normal.x, 0, normal.z};
  // The tolerance lets the capsule climb a slope of exactly the limit.
  if (normal.y >= std::cos(slopeLimit * DegToRad) - 1e-4f) {
    touched.below = true;
    return {0, depth / normal.y, 0};  // straight up: along the normal, a standing capsule would creep downhill
  }
  (normal.y < -0.5f ? touched.above : touched.sides) = true;
  bool tooSteep = part == Part::Sideways && normal.y > 0.01f && level.SquaredLength() > 1e-6f;
  return tooSteep ? level * (depth / level.SquaredLength()) : normal * depth;
}

Capsule CapsuleMover::BodyAt(const Vector3& position) const {
  Vector3 half{0, capsule->shape.halfSegment, 0};
  return {position - half, position + half, capsule->shape.radius};
}

Gap CapsuleMover::NearestSurface(const Vector3& position, Collider*& surface) const {
  Capsule body = BodyAt(position);
  Bounds reach = Grown(body.GetBounds(), skin);
  Gap nearest;
  for (Collider* obstacle : obstacles) {
    if (!Meet(obstacle->bounds, reach)) continue;
    Gap gap = GapToShape(body, obstacle->shape, obstacle->at, skin);
    // The tolerance keeps the choice between two equally near surfaces from flickering.
    if (gap.distance >= nearest.distance - 1e-6f) continue;
    nearest = gap;
    surface = obstacle;
  }
  return nearest;
}

void CapsuleMover::TellContacts() {
  // The list is emptied first, since a callback may move this capsule again.
  std::vector<MoverContact> telling;
  telling.swap(contacts);
  if (onContact)
    for (const MoverContact& contact : telling) onContact(contact);
  telling.clear();
  contacts.swap(telling);
}

}  // namespace Engine
