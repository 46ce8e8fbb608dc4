/*
 * Moves a selected piece of furniture together with the pieces that stand on it. Set stores where
 * each carried piece stands in the held piece's own frame, and after a move or turn the carried
 * ones are placed again from that. Independently of moves, the late update counts obstacles in
 * each frame, remembers the pieces among them for IsBlockedBy, and hides the player's body while
 * it covers the held piece.
 */
#include "game/housing/furniture/furniture_drag_object.h"

#include <algorithm>
#include <set>

#include "core/constant.h"
#include "engine/bodies/collider_base.h"
#include "engine/camera.h"
#include "game/character/character_object_default.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"

namespace Game {

using Engine::Physics;
using Engine::Vector3;
using Layer = Tavi::Constant::Layer;

void FurnitureDragObject::Set(FurnitureObject& piece, const std::vector<FurnitureObject*>& onTop) {
  // Changing from one piece to another thus raises ChangedSelection twice, the first time with
  // nothing held.
  Unselect();
  held = piece;
  auto& model = *piece.locatedModel();
  // Undoing the held piece's rotation makes the offset independent of its present direction, so
  // MoveCarried can apply whatever rotation it has later. Every piece needs a located model here.
  for (auto* other : onTop)
    carried.push_back({*other, model.rotation().Inverse() * (other->locatedModel()->position() - model.position())});
  ChangedSelection.OnNext();
}

void FurnitureDragObject::Unselect() {
  // Must come before `held` is cleared, since the old piece is told through it that it no longer
  // collides.
  SetCollisionCount(0);
  carried.clear();
  if (!std::exchange(held, nullptr)) return;
  ChangedSelection.OnNext();
}

void FurnitureDragObject::SetLocation(TilePosition position, const Vector3& normal) {
  if (!held) return;
  auto& model = *held->locatedModel();
  model.Set({position, model.Location().direction, LocatedFurnitureModel::GetNormalToWallDirection(normal)});
  MoveCarried();
}

void FurnitureDragObject::AddDirection(int step) {
  if (!held) return;
  // The held piece turns first, because MoveCarried reads its new rotation. The carried ones turn
  // by the same step and are then moved around it.
  held->locatedModel()->AddDirection(step);
  for (auto& other : carried)
    if (other.piece) other.piece->locatedModel()->AddDirection(step);
  MoveCarried();
}

void FurnitureDragObject::MoveCarried() {
  // Pieces choose in the order in which they are carried, so an earlier one may take the place
  // that a later one wanted.
  std::vector<TilePosition> taken;
  for (auto& [piece, place] : carried) {
    if (!piece) continue;
    taken.push_back(FindPlace(*piece, held->locatedModel()->rotation() * place, taken));
    piece->locatedModel()->SetPosition(taken.back());
  }
}

// On a top that is turned by 45°, two pieces may come nearest to the same position of the grid, and one may come beside
// the top. Each gets the nearest position that is free. `wish` is relative to the held piece.
TilePosition FurnitureDragObject::FindPlace(const FurnitureObject& piece, const Vector3& wish,
                                            const std::vector<TilePosition>& taken) const {
  auto middle = held->locatedModel()->Location().tilePosition, nearest = TilePosition::Nearest(wish);
  // Stays the answer if none of the nine places around it qualifies, even when it is taken. For a
  // nearest position of (2, 1, 0), x from 1 to 3 and z from -1 to 1 are tried, all at height 1.
  TilePosition found{middle.x + nearest.x, middle.y + nearest.y, middle.z + nearest.z};
  float best = Engine::Unlimited;
  for (int x = nearest.x - 1; x <= nearest.x + 1; ++x)
    for (int z = nearest.z - 1; z <= nearest.z + 1; ++z) {
      TilePosition place{middle.x + x, middle.y + nearest.y, middle.z + z};
      float distance = Engine::Distance(TilePosition{x, nearest.y, z}.ToWorld(), wish);
      if (distance >= best || std::ranges::count(taken, place) || !held->CanCarry(piece, place)) continue;
      best = distance;
      found = place;
    }
  return found;
}

bool FurnitureDragObject::CanBePlacedOnOthersTop(const FurnitureObject& other) const {
  return held && held != &other && held->CanBePlacedOnOthersTop && other.CanPlaceOtherOnThisTop &&
         other.Design().InstallType == TypeDesign::FurnitureInstallType::Floor;
}

// ---------- obstacles ----------

// Counted again in each frame, since obstacles also come and go by themselves.
void FurnitureDragObject::OnLateUpdate() {
  // CountObstacles only appends, so the list must be emptied before the first call.
  inTheWay.clear();
  int count = held ? CountObstacles(*held) : 0;
  for (auto& other : carried)
    if (other.piece) count += CountObstacles(*other.piece);
  SetCollisionCount(count);
  auto* player = Player();
  bool isHidden = held && player && IsHiddenBy(player->Object());
  // The body is switched only when the state changes. Letting go of the piece makes it false,
  // which shows the player again.
  if (isHidden != std::exchange(hidesPlayer, isHidden) && player) player->SetActiveBody(!isHidden);
}

// A new piece appears right in front of the player, who would often cover it.
bool FurnitureDragObject::IsHiddenBy(const Engine::SceneObject& player) const {
  constexpr float width = 0.4f, height = 1.7f;
  auto* camera = Engine::Camera::Main();
  if (!camera || !FurnitureEditingManager::Instance().IsFurnitureEditingMode.Value()) return false;
  auto eye = camera->Object().Position(), sight = held->locatedModel()->position() - eye, way = player.Position() - eye;
  Vector3 ahead(sight.x, 0, sight.z);
  // How far along the ground the player is from the eye (0) to the piece (1). With the eye at (0,
  // 3, 0), the piece at (0, 0, 6) and the player at (0.2, 0, 3), it is 0.5. The line then passes
  // 0.2 beside them at a height of 1.5, so they cover the piece. The lower bound avoids dividing
  // by zero when the camera is right above.
  float share = Engine::Dot(way, ahead) / std::max(Engine::Dot(ahead, ahead), 0.01f);
  auto past = sight * share - way;  // from the player to where the line of sight passes them
  return share > 0 && share < 1 && Vector3(past.x, 0, past.z).Length() < width && past.y < height;
}

int FurnitureDragObject::CountObstacles(const FurnitureObject& piece) {
  // Being outside counts as one obstacle, without a query and without a piece in the way.
  if (piece.IsOutside()) return 1;
  auto& model = *piece.locatedModel();
  auto box = piece.GetFootprint();
  Engine::Pose pose{model.position() + model.rotation() * box.center, model.rotation()};
  Engine::QueryFilter filter{.layers =
                                 1u << Layer::BuildingFloor() | 1u << Layer::BuildingWall() | 1u << Layer::Furniture()};
  int count = 0;
  for (auto* found : Physics::World().OverlapBox(pose, box.size * 0.5f, filter)) {
    auto* collider = Physics::ComponentOf(*found);
    if (!collider || collider->Object().IsDescendantOf(piece.Object()) || !piece.IsColliding(collider->Object()))
      continue;
    // Counts colliders, so a piece with two of them counts twice. Floors and walls count as well,
    // but only furniture is remembered.
    ++count;
    if (auto* other = collider->Object().GetInParents<FurnitureObject>()) inTheWay.emplace_back(*other);
  }
  return count;
}

bool FurnitureDragObject::IsBlockedBy(const FurnitureObject& other) const {
  return std::ranges::count(inTheWay, &other) > 0;
}

void FurnitureDragObject::SetCollisionCount(int count) {
  if (count == collisionCount) return;
  bool wasColliding = IsColliding();
  collisionCount = count;
  // The piece hears only of a change between colliding and not, while ChangedColliding is raised
  // for each new count.
  if (held && wasColliding != IsColliding()) held->SetCollided(IsColliding());
  ChangedColliding.OnNext();
}

}  // namespace Game
