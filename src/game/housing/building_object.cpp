/*
 * Passes a land down to the doors and billboards below a building's root, after which each part
 * works alone. A door keeps the shared model and decides from it, at the moment of entering,
 * between floor 1 and a notice. A billboard needs just the land's id, from which it picks a
 * texture to load.
 */
#include "game/housing/building_object.h"

#include "core/config.h"
#include "engine/assets/assets.h"
#include "engine/text_format.h"
#include "engine/world/mesh_renderer.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game {

void BuildingObject::Init(const std::shared_ptr<LandModel>& land) {
  for (auto* gate : Object().GetAllInTree<GateBuildingObject>()) gate->Set(land);
  for (auto* billboard : Object().GetAllInTree<BuildingBillboardObject>()) billboard->Init(land->landId());
}

// ---------- doors ----------

static bool IsGroundFloorOpen(const LandModel& land) {
  auto* floors = ModelManager::Instance().Lands.GetBuildingFloors(land.landId());
  // Without data about the ground floor, the design decides. A list that exists must have a first
  // entry, though that may be null.
  if (!floors || !floors->front()) return land.design->IsTradable || land.landId() == LandModel::Quillborne;
  // Owners get in even while their floor is inactive.
  return floors->front()->active || land.UserIndex() == ModelManager::Instance().GetUserModel().UserIdx;
}

void GateBuildingObject::Enter() {
  if (!model) return;
  if (IsGroundFloorOpen(*model)) return WorldManager::Instance().ChangeWorldBuilding(*model, 1);
  Tavi::ComponentEx::ShowPopupNotice(*this, "", GetString("ui_land_no_entry"));
}

// ---------- billboards ----------

void BuildingBillboardObject::Init(int landId) {
  // Land 7 gives picture 1 and land 8 picture 2, while land 9 gives 0 and so the default texture.
  int picture = landId % 3;
  auto key = picture ? Engine::Format("{0}/Scene/City/BuildingBillboard_Dummy_{1}_{2}.png",
                                      Tavi::Config::Catalog::RemotePath, testSizeId, picture)
                     : defaultTexture;
  loading = Engine::Assets::Load<Engine::Texture>(key).Subscribe(
      [this](const std::shared_ptr<const Engine::Texture>& loaded) {
        if (auto* renderer = Object().Get<Engine::MeshRenderer>())
          renderer->WritableMaterial().SetMainTexture(std::const_pointer_cast<Engine::Texture>(loaded));
      });
}

}  // namespace Game
