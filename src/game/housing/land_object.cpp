/*
 * Keeps the building on a city plot in step with the design in the land's model. Each new design
 * loads a template, and `Place` then swaps the old building for the new one, ties it to the model,
 * puts it on the right layer and frees a player caught inside. The city's focused plot decides
 * that layer. `Init` has to come first, since loading reads the model.
 */
#include "game/housing/land_object.h"

#include <algorithm>

#include "core/constant.h"
#include "core/debugger.h"
#include "engine/assets/assets.h"
#include "engine/bodies/physics.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/merge_meshes.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/city/world_object_city.h"
#include "game/data/model/land_storage_model.h"
#include "game/housing/building_object.h"
#include "game/housing/land_requests.h"
#include "game/housing/screens/ui_land_information.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;

Observable<Unit> LandObject::Init(std::shared_ptr<LandModel> land, WorldObjectCity& city) {
  model = std::move(land);
  auto& design = model->buildingDesign;
  // The current design is skipped because the return value below already loads it. That first load
  // isn't held in `loading`, so a newer choice doesn't stop it. The check in `CreateBuilding`
  // keeps it from replacing the newer building.
  design.AsObservable()
      .Skip(1)
      .Subscribe([this](const DesignPtr<BuildingDesign>& next) { loading = CreateBuilding(next).Subscribe(); })
      .AddTo(this);
  city.focusedLandObject
      .Subscribe([this](const Engine::Ref<LandObject>& focused) {
        isFocused = focused == this;
        ShowFocus();
      })
      .AddTo(this);
  return CreateBuilding(design.Value());
}

Observable<Unit> LandObject::CreateBuilding(const DesignPtr<BuildingDesign>& design) {
  using Loaded = std::shared_ptr<const Engine::Template>;
  auto load = design ? Engine::Assets::Load<Engine::Template>(design->TemplatePath()) : Observable<Loaded>::Return({});
  auto place = [=, this](const Loaded& loaded) {
    bool isLate = design != model->buildingDesign.Value();  // another building has been chosen meanwhile
    if (!isLate) Place(loaded.get());
    return Unit();
  };
  // A failed load also ends in `place`, with a null template, so the old building goes and the
  // caller gets a Unit instead of an error.
  return load.Map(place).Catch([place](std::exception_ptr error) {
    Tavi::Debugger::LogException(error);
    return Observable<Unit>::Return(place({}));
  });
}

void LandObject::Place(const Engine::Template* loaded) {
  if (building) building->Destroy();
  building = loaded ? &loaded->Instantiate(&Object()) : nullptr;
  if (!building) return;
  Engine::MergeStill(*building);
  // Must be read before `ShowFocus`, which may move the tree to the preview layer. Otherwise the
  // building would stay there after losing the focus.
  originalLayer = building->Layer();
  if (auto* root = building->Get<BuildingObject>())
    root->Init(model);
  else
    Tavi::Debugger::Error(Tavi::LogCategory::Default, building->Name() + " has no BuildingObject");
  ShowFocus();
  LetPlayerOut();
}

void LandObject::LetPlayerOut() const {
  constexpr float body = 0.2f, threshold = 0.05f;  // less than a real body, since players may lean against a wall
  auto* player = Player();
  auto* gate = building ? building->GetInTree<GateBuildingObject>() : nullptr;
  if (!player || !gate) return;
  // The sphere spans 0.05 to 0.45 above the player's position (centre 0.25, radius 0.2), so a
  // surface at foot height doesn't count as a wall.
  auto around = player->Object().Position() + Engine::Vector3(0, body + threshold, 0);
  bool isInside = std::ranges::any_of(Engine::Physics::World().OverlapSphere(around, body), [this](auto* found) {
    auto* collider = Engine::Physics::ComponentOf(*found);
    return collider && collider->Object().IsDescendantOf(*building);
  });
  if (isInside) player->GetMovement()->MoveSimpleByPosition(gate->Outside());
}

void LandObject::ShowLandInfo() {
  if (!model) return;
  if (model->UserIndex())
    asking.Start(PacketHandlerWorld::Land::LandSpecInfoClient(id));
  else
    UILandInformationPopup::Show(id, nullptr);
}

void LandObject::ShowFocus() {
  int layer = isFocused ? Tavi::Constant::Layer::Preview() : originalLayer;
  if (building && building->Layer() != layer) building->SetLayerOfTree(layer);
}

}  // namespace Game
