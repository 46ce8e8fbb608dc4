#include "game/housing/furniture/furniture_drag_object.h"

#include <set>

#include "core/constant.h"
#include "engine/bodies/collider_base.h"
#include "game/housing/furniture/furniture_object.h"

namespace Game {

using Engine::Physics;
using Engine::Vector3;
using Layer = Tavi::Constant::Layer;

void FurnitureDragObject::Set(FurnitureObject& piece) {
  Unselect();
  held = piece;
  ChangedSelection.OnNext();
}

void FurnitureDragObject::Unselect() {
  SetCollisionCount(0);
  if (!std::exchange(held, nullptr)) return;
  ChangedSelection.OnNext();
}

void FurnitureDragObject::SetLocation(TilePosition position, const Vector3& normal) {
  if (!held) return;
  auto& model = *held->locatedModel();
  model.Set({position, model.Location().direction, LocatedFurnitureModel::GetNormalToWallDirection(normal)});
}

void FurnitureDragObject::AddDirection(int step) {
  if (held) held->locatedModel()->AddDirection(step);
}

bool FurnitureDragObject::CanBePlacedOnOthersTop(const FurnitureObject& other) const {
  return held && held != &other && held->CanBePlacedOnOthersTop && other.CanPlaceOtherOnThisTop &&
         other.Design().InstallType == TypeDesign::FurnitureInstallType::Floor;
}

// ---------- obstacles ----------

// Counted again in each frame, since obstacles also come and go by themselves.
void FurnitureDragObject::OnLateUpdate() { SetCollisionCount(held ? CountObstacles() : 0); }

int FurnitureDragObject::CountObstacles() const {
  if (held->IsOutside()) return 1;
  auto& model = *held->locatedModel();
  auto box = held->GetFootprint();
  Engine::Pose pose{model.position() + model.rotation() * box.center, model.rotation()};
  Engine::QueryFilter filter{.layers =
                                 1u << Layer::BuildingFloor() | 1u << Layer::BuildingWall() | 1u << Layer::Furniture()};
  int count = 0;
  for (auto* found : Physics::World().OverlapBox(pose, box.size * 0.5f, filter)) {
    auto* collider = Physics::ComponentOf(*found);
    if (collider && !collider->Object().IsDescendantOf(held->Object()) && held->IsColliding(collider->Object()))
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
