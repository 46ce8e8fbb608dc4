/*
 * Keeps the city's lands and building floors in step with the server. The full list clears both
 * and fills them again, while an update touches just the lands and floors that it names; both use
 * the same SetLand and SetFloor. Lands are created from their designs on first use, in Get. Each
 * land fires its own `changed`, and the storage fires its own once at the end of an update.
 */
#include "game/data/model/land_storage_model.h"

#include <algorithm>

#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "net/packet_lists.h"
#include "net/schema/housing.h"

namespace Game {

// ---------- one land ----------

LandModel::LandModel(const DesignPtr<LandDesign>& design)
    : design(design), buildingDesign(DesignManager::Building::GetBuildingDesign(design->DefaultBuildingId)) {}

void LandModel::Set(const Packet::LandInfo& info) {
  // The owner is stored before the building, so whoever watches buildingDesign already reads the
  // new owner.
  userIndex = info.UserIndex();
  buildingDesign.Set(DesignManager::Building::GetBuildingDesign(info.BuildingIndex()));
  changed.OnNext();
}

void LandModel::Set(const Packet::LandSpecInfoServer& packet) {
  userIndex = packet.UserIndex();
  // The packet's list replaces the old one instead of adding to it.
  ownedBuildings.clear();
  Tavi::ForEach(packet.OwnedBuildingList(), [this](int id) {
    if (auto building = DesignManager::Building::GetBuildingDesign(id)) ownedBuildings.push_back(building);
  });
  changed.OnNext();
}

void LandModel::SetUserIndex(int value) {
  userIndex = value;
  changed.OnNext();
}

bool LandModel::IsBuildingOwned(const DesignPtr<BuildingDesign>& building) const {
  return std::ranges::count(ownedBuildings, building) > 0;
}

void LandModel::AddBuilding(const DesignPtr<BuildingDesign>& building) {
  ownedBuildings.push_back(building);
  changed.OnNext();
}

// ---------- the city's lands ----------

void LandStorageModel::Set(const Packet::LandListInfoServer& packet) {
  floors.clear();
  models.Clear();
  Tavi::ForEach(packet.BuildingFloorList(), [this](auto* floor) { SetFloor(*floor); });
  // Lands that aren't for sale exist even if the server doesn't list them. This must come before
  // the server's lands, or blank models would replace filled ones.
  for (auto& design : DesignManager::Building::GetLandDesigns())
    if (!design->IsTradable) models.Set(design->Id, std::make_shared<LandModel>(design));
  Tavi::ForEach(packet.LandList(), [this](auto* land) { SetLand(*land); });
}

void LandStorageModel::Set(const Packet::LandUpdateListServerNotify& packet) {
  // Floors come first, so whoever hears a land's `changed` already finds its new floors.
  Tavi::ForEach(packet.UpdateBuildingFloorList(), [this](auto* floor) { SetFloor(*floor); });
  Tavi::ForEach(packet.UpdateLandList(), [this](auto* land) { SetLand(*land); });
  changed.OnNext();
}

void LandStorageModel::SetLand(const Packet::LandInfo& info) {
  if (auto land = Get(info.LandIndex())) land->Set(info);
}

LandStorageModel::Land LandStorageModel::Get(int id) {
  if (auto known = models.Find(id)) return known;
  if (auto design = DesignManager::Building::FindLandDesign(id)) models.Set(id, std::make_shared<LandModel>(design));
  return models.Find(id);
}

std::vector<LandStorageModel::Land> LandStorageModel::GetOwned() const {
  // Throws if the player's data hasn't come yet.
  int own = ModelManager::Instance().GetUserModel().UserIdx;
  std::vector<Land> owned;
  for (auto& land : models.All())
    if (land->UserIndex() == own) owned.push_back(land);
  return owned;
}

int LandStorageModel::Count(int userIndex) const {
  // For 0 this counts the lands of nobody, but just those that have been created so far.
  return int(std::ranges::count_if(models.All(), [=](auto& land) { return land->UserIndex() == userIndex; }));
}

// ---------- floors ----------

void LandStorageModel::SetFloor(const Packet::BuildingFloorInfo& info) {
  SetFloor(info.LandIndex(), info.Floor(), Tavi::ToText(info.Alias()), info.Active());
}

void LandStorageModel::SetFloor(int landId, int floor, const std::string& alias, bool active) {
  auto design = DesignManager::Building::FindLandDesign(landId);
  // Floors are numbered from 1. With a MaxFloor of 5, floors 1 to 5 are accepted, while 0 and 6
  // are dropped.
  if (!design || floor < 1 || floor > design->MaxFloor) return;
  // The first floor of a land creates MaxFloor null elements; later calls find the same vector.
  // Floor 1 is element 0.
  auto& all = floors.try_emplace(landId, std::size_t(design->MaxFloor)).first->second;
  auto& model = all[std::size_t(floor - 1)];
  // A known floor is changed in place, so those who share its model see the new values.
  if (!model) model = std::make_shared<BuildingFloorModel>(BuildingFloorModel{landId, floor, "", false});
  model->alias = alias;
  model->active = active;
}

int LandStorageModel::CurrentExpandedFloorCount(int landId) const {
  auto* all = GetBuildingFloors(landId);
  // A land whose floors aren't known counts as having one.
  return all ? int(std::ranges::count_if(*all, [](auto& floor) { return floor != nullptr; })) : 1;
}

// The pointer leads into the map, so it is valid until the next full list clears the floors.
const LandStorageModel::Floors* LandStorageModel::GetBuildingFloors(int landId) const {
  auto found = floors.find(landId);
  return found == floors.end() ? nullptr : &found->second;
}

}  // namespace Game
