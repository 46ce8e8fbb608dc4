#include "engine/physics/capsule_mover.h"

#include "engine/physics/distance.h"

namespace Engine {

TouchedSides CapsuleMover::Move(const Vector3& displacement) {
  touched = {};
  // No way is longer than this in one move; what is no number leads nowhere.
  constexpr float longest = 200;
  float length = displacement.Length();
  if (!capsule->enabled || !std::isfinite(length)) return touched;
  if (length > longest) return Move(displacement * (longest / length));
  Vector3 position = capsule->at.position;
  // Pushes can lead off the straight way, but hardly farther than the way is long.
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

// Others may have become solid while one stood in them: one leaves them step by step, since a leap would be seen.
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

// Pieces of half a radius: no wall is thin enough to be jumped over.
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
    // Wedged between steep sides: nothing below, but no way down either.
    bool held = position.y - before.y > 0.1f * piece.y;
    if (part == Part::Down && touched.sides && held) touched.below = true;
  }
}

// False when it is still inside something after a few pushes.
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

// The way out of a surface, and which side of the capsule it touched.
Vector3 CapsuleMover::Push(const Vector3& normal, float depth, Part part) {
  Vector3 level{normal.x, 0, normal.z};
  // A slope of just the limit can still be climbed.
  if (normal.y >= std::cos(slopeLimit * DegToRad) - 1e-4f) {
    touched.below = true;
    return {0, depth / normal.y, 0};  // straight up, or standing still would creep downhill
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
    // The hair keeps the choice between two equal surfaces from flickering.
    if (gap.distance >= nearest.distance - 1e-6f) continue;
    nearest = gap;
    surface = obstacle;
  }
  return nearest;
}

void CapsuleMover::TellContacts() {
  // Taken out first, since a callback may move this capsule again.
  std::vector<MoverContact> telling;
  telling.swap(contacts);
  if (onContact)
    for (const MoverContact& contact : telling) onContact(contact);
  telling.clear();
  contacts.swap(telling);
}

}  // namespace Engine
