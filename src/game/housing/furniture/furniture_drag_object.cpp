#include "game/housing/furniture/furniture_drag_object.h"

#include <set>

#include "core/constant.h"
#include "engine/bodies/collider_base.h"
#include "game/housing/furniture/furniture_object.h"

namespace Game {

using Engine::Physics;
using Engine::Vector3;
using Layer = Tavi::Constant::Layer;

void FurnitureDragObject::Set(FurnitureObject& piece, const std::vector<FurnitureObject*>& onTop) {
  Unselect();
  held = piece;
  auto& model = *piece.locatedModel();
  for (auto* other : onTop)
    carried.push_back({*other, model.rotation().Inverse() * (other->locatedModel()->position() - model.position())});
  ChangedSelection.OnNext();
}

void FurnitureDragObject::Unselect() {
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
  held->locatedModel()->AddDirection(step);
  for (auto& other : carried)
    if (other.piece) other.piece->locatedModel()->AddDirection(step);
  MoveCarried();
}

void FurnitureDragObject::MoveCarried() {
  auto& model = *held->locatedModel();
  for (auto& [piece, place] : carried)
    if (piece) piece->locatedModel()->SetPosition(TilePosition::Nearest(model.position() + model.rotation() * place));
}

bool FurnitureDragObject::CanBePlacedOnOthersTop(const FurnitureObject& other) const {
  return held && held != &other && held->CanBePlacedOnOthersTop && other.CanPlaceOtherOnThisTop &&
         other.Design().InstallType == TypeDesign::FurnitureInstallType::Floor;
}

// ---------- obstacles ----------

// Counted again in each frame, since obstacles also come and go by themselves.
void FurnitureDragObject::OnLateUpdate() {
  int count = held ? CountObstacles(*held) : 0;
  for (auto& other : carried)
    if (other.piece) count += CountObstacles(*other.piece);
  SetCollisionCount(count);
}

int FurnitureDragObject::CountObstacles(const FurnitureObject& piece) const {
  if (piece.IsOutside()) return 1;
  auto& model = *piece.locatedModel();
  auto box = piece.GetFootprint();
  Engine::Pose pose{model.position() + model.rotation() * box.center, model.rotation()};
  Engine::QueryFilter filter{.layers =
                                 1u << Layer::BuildingFloor() | 1u << Layer::BuildingWall() | 1u << Layer::Furniture()};
  int count = 0;
  for (auto* found : Physics::World().OverlapBox(pose, box.size * 0.5f, filter)) {
    auto* collider = Physics::ComponentOf(*found);
    if (collider && !collider->Object().IsDescendantOf(piece.Object()) && piece.IsColliding(collider->Object()))
      ++count;
  }
  return count;
}

void FurnitureDragObject::SetCollisionCount(int count) {
  if (count == collisionCount) return;
  bool wasColliding = IsColliding();
  collisionCount = count;
  if (held && wasColliding != IsColliding()) held->SetCollided(IsColliding());
  ChangedColliding.OnNext();
}

}  // namespace Game
