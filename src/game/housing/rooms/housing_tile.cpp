/*
 * Shows or hides a cell's floor objects as its model changes, and finds the furniture standing on
 * it with a physics query.
 */
#include "game/housing/rooms/housing_tile.h"

#include <algorithm>

#include "core/constant.h"
#include "engine/bodies/collider_base.h"
#include "game/housing/furniture/furniture_object.h"
#include "rules/house/house_model.h"

namespace Game {

using Engine::Physics;

void HousingTile::Init(const CellModel& cell) {
  // The cell is captured by reference, so it must outlive this tile's subscription.
  cell.changed.Observe()
      .Subscribe([this, &cell] {
        for (auto& object : objects) object->SetActive(cell.isShown());
      })
      .AddTo(this);
}

std::vector<FurnitureObject*> HousingTile::GetOverlapedFurniture() const {
  constexpr float height = 4;
  // The box is given by its centre and half sizes: raised by 2, it covers 2 by 2 metres from the
  // floor up to 4.
  Engine::Pose box{Object().Position() + Engine::Vector3(0, height / 2, 0), Object().Rotation()};
  Engine::QueryFilter furniture{.layers = 1u << Tavi::Constant::Layer::Furniture()};
  std::vector<FurnitureObject*> found;
  for (auto* record : Physics::World().OverlapBox(box, {1, height / 2, 1}, furniture)) {
    auto* collider = Physics::ComponentOf(*record);
    auto* piece = collider ? collider->Object().GetInParents<FurnitureObject>() : nullptr;
    // A piece can have several colliders; counting just its placement box keeps it from being
    // listed twice.
    if (piece && piece->IsPlacementBox(*collider)) found.push_back(piece);
  }
  return found;
}

}  // namespace Game
