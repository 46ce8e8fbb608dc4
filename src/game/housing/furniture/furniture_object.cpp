/*
 * Turns a loaded model into a piece of furniture that follows its LocatedFurnitureModel: each
 * change of the location sets the object's pose. Set also binds the piece to the editing mode,
 * which swaps the ordinary collider for the placement box. GetFootprint supplies the measure for
 * that box, for the search for floor beneath the piece and for the test whether another piece can
 * stand on top.
 */
#include "game/housing/furniture/furniture_object.h"

#include "core/constant.h"
#include "engine/assets/assets.h"
#include "engine/bodies/collider_base.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/merge_meshes.h"
#include "engine/world/mesh_renderer.h"
#include "game/housing/furniture/character_action_object_furniture.h"
#include "game/housing/furniture/furniture_editing_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Vector3;
using InstallType = TypeDesign::FurnitureInstallType;
using Layer = Tavi::Constant::Layer;

Observable<Engine::Ref<FurnitureObject>> FurnitureObject::Create(const Located& model) {
  return Engine::Assets::Load<Engine::Template>(model->furnitureModel->Design->GetResourcePath())
      .Map([model](const std::shared_ptr<const Engine::Template>& loaded) {
        // The pose is read once loading is done, so a location changed in the meantime is
        // respected.
        Engine::Pose pose{model->position(), model->rotation()};
        auto& object = loaded->Instantiate(nullptr, &pose);
        auto& piece = object.GetOrAdd<FurnitureObject>();
        piece.Set(model);
        return Engine::Ref(piece);
      });
}

void FurnitureObject::Set(const Located& model) {
  // Drops the subscription to the previous model, which would otherwise go on moving this piece.
  binding.Clear();
  located = model;
  // Done once per object. When a piece from the shop becomes an owned one, it may be shown in red,
  // and collecting again would record that glow as its usual emission.
  if (renderers.empty()) {
    Engine::MergeStill(Object());
    for (auto* renderer : Object().GetAllInTree<Engine::MeshRenderer>())
      renderers.emplace_back(renderer, renderer->GetMaterial().Emission());
    colliderBox = Object().Find("Collider");
    auto* area = Object().Find("F_Area");
    fArea = area ? area->Get<Engine::BoxCollider>() : nullptr;
  }
  if (fArea) {
    // Raises the box a little off the ground: for a height of 1 it reaches from 0.025 to 1.015,
    // instead of 0.005 to 0.995 with the default middle.
    auto footprint = GetFootprint(0.52f);
    fArea->SetSize(footprint.size);
    fArea->SetCenter(footprint.center);
  }
  binding.Own(FurnitureEditingManager::Instance().IsEditing().Subscribe([this](bool is) { ShowForEditing(is); }));
  binding.Own(
      located->changed.Observe().Subscribe([this] { Object().SetPose(located->position(), located->rotation()); }));
}

void FurnitureObject::Set(const Furniture& item) {
  Set(std::make_shared<LocatedFurnitureModel>(item, located->Location()));
}

void FurnitureObject::ShowForEditing(bool isEditing) {
  if (colliderBox) colliderBox->SetActive(!isEditing);
  if (fArea) fArea->Object().SetActive(isEditing);
}

// The table has the sizes of placed pieces. Models of hanging ones lie on their back, so their y and z are swapped.
FurnitureObject::Footprint FurnitureObject::GetFootprint(float middle) const {
  constexpr float gap = 0.01f;
  auto size = Design().RealSize;
  if (Design().InstallType != InstallType::Floor) std::swap(size.y, size.z);
  auto center = fArea ? fArea->Center() : Vector3();
  // A flat piece may have a height below the gap, and its box must not get a negative size.
  return {{center.x, size.y * middle, center.z}, {size.x - gap, std::max(size.y - gap, 0.f), size.z - gap}};
}

bool FurnitureObject::IsPlacementBox(const Engine::Component& collider) const { return fArea == &collider; }

bool FurnitureObject::IsOutside() const {
  if (Design().InstallType != InstallType::Floor) return false;
  // Looks straight down from the middle of the box; no floor below means outside. Hanging pieces
  // are exempt.
  auto middle = located->position() + located->rotation() * GetFootprint().center;
  return !Engine::Physics::World().Raycast({middle, -Vector3::Up()}, Engine::Unlimited,
                                           {.layers = 1u << Layer::BuildingFloor()});
}

bool FurnitureObject::CanCarry(const FurnitureObject& other, TilePosition at) const {
  constexpr float rounding = 0.26f;  // positions are whole half metres, so a piece may be a little beside the top
  // Heights must match exactly: a table at y 0 with a size of 2 carries only pieces at y 2.
  int top = located->Location().tilePosition.y + Design().Size.y;
  if (!CanPlaceOtherOnThisTop || !other.CanBePlacedOnOthersTop || at.y != top) return false;
  auto box = GetFootprint();
  // Turns the offset into the piece's own axes, so that the test follows its sides in any
  // direction. For a box 0.99 m wide, the other's origin may be up to 0.495 + 0.26 = 0.755 m from
  // the centre.
  auto away = located->rotation().Inverse() * (at.ToWorld() - located->position()) - box.center;
  return std::fabs(away.x) < box.size.x / 2 + rounding && std::fabs(away.z) < box.size.z / 2 + rounding;
}

bool FurnitureObject::IsColliding(const Engine::SceneObject& other) const {
  int layer = other.Layer();
  if (layer == Layer::Furniture()) return true;
  // A piece on a wall may touch that wall but not a floor, and a standing piece the other way
  // round. Other install types collide only with furniture.
  if (Design().InstallType == InstallType::Wall) return layer == Layer::BuildingFloor();
  return Design().InstallType == InstallType::Floor && layer == Layer::BuildingWall();
}

// A red colour alone would turn blue furniture black, so pieces also glow.
void FurnitureObject::SetCollided(bool collided) {
  constexpr Engine::Color red(1, 0, 0), glow(0.5f, 0, 0);
  for (auto& [renderer, usual] : renderers) {
    if (!renderer) continue;
    renderer->WritableMaterial().SetMainColor(collided ? red : Engine::Color::White());
    renderer->WritableMaterial().SetEmission(collided ? glow : usual);
  }
}

}  // namespace Game
