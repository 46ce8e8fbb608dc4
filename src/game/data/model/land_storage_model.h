#pragma once
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/changed_subject.h"
#include "engine/reactive_property.h"
#include "game/data/model/arrival_map.h"
#include "rules/design/housing_design.h"

namespace Packet {
struct BuildingFloorInfo;
struct LandInfo;
struct LandListInfoServer;
struct LandSpecInfoServer;
struct LandUpdateListServerNotify;
}  // namespace Packet

namespace Game {

// A plot of land in the city.
class LandModel {
 public:
  // The land that is never for sale, always open, and has an interior of its own.
  static constexpr int Quillborne = 19;

  // Creates a land that belongs to nobody, with the building that it has at first.
  explicit LandModel(const DesignPtr<LandDesign>& design);

  int landId() const { return design->Id; }
  int UserIndex() const { return userIndex; }  // 0 if it belongs to nobody
  void Set(const Packet::LandInfo& info);
  void Set(const Packet::LandSpecInfoServer& packet);
  void SetUserIndex(int value);
  bool IsBuildingOwned(const DesignPtr<BuildingDesign>& building) const;
  void AddBuilding(const DesignPtr<BuildingDesign>& building);

  // The index of the world inside a building consists of the land and the floor.
  int GetWorldIndex(int floor) const { return floor | (landId() << 16); }
  static std::pair<int, int> ParseWorldIndex(int index) { return {index >> 16, index & 0xFFFF}; }

  const DesignPtr<LandDesign> design;
  Engine::ReactiveProperty<DesignPtr<BuildingDesign>> buildingDesign;
  Tavi::ChangedSubject changed;

 private:
  int userIndex = 0;
  std::vector<DesignPtr<BuildingDesign>> ownedBuildings;
};

struct BuildingFloorModel {
  int landIndex, floor;
  std::string alias;
  bool active;  // open to visitors
};

class LandStorageModel {
 public:
  using Land = std::shared_ptr<LandModel>;
  using Floors = std::vector<std::shared_ptr<BuildingFloorModel>>;

  void Set(const Packet::LandListInfoServer& packet);
  void Set(const Packet::LandUpdateListServerNotify& packet);
  // Creates the land from its design if the server hasn't named it yet. Null if there is no such land.
  Land Get(int id);
  std::vector<Land> GetOwned() const;
  int Count(int userIndex) const;

  void SetFloor(int landId, int floor, const std::string& alias, bool active);
  int CurrentExpandedFloorCount(int landId) const;
  // One element for each floor, null for floors that aren't built yet. Returns null if the land's floors aren't known.
  const Floors* GetBuildingFloors(int landId) const;

  Tavi::ChangedSubject changed;

 private:
  void SetLand(const Packet::LandInfo& info);
  void SetFloor(const Packet::BuildingFloorInfo& info);

  ArrivalMap<int, Land> models;
  std::map<int, Floors> floors;
};

}  // namespace Game
