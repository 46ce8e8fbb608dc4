// A building on a plot of the city, with its doors and billboards.
#pragma once
#include <memory>
#include <string>

#include "game/world/gates.h"

namespace Game {

class LandModel;

// Sits on the root of every building, and tells its parts which land they stand on.
class BuildingObject : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void Init(const std::shared_ptr<LandModel>& land);
};

// A door that leads to the ground floor.
class GateBuildingObject : public GateEnterBaseObject {
 public:
  FIELDS(GateEnterBaseObject)
  void Set(const std::shared_ptr<LandModel>& land) { model = land; }

 private:
  void Enter() override;
  std::shared_ptr<LandModel> model;
};

// Shows one of three pictures, depending on the land.
class BuildingBillboardObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, defaultTexture, testSizeId)
  void Init(int landId);

 private:
  std::string defaultTexture;  // an asset key
  int testSizeId = 0;
  Engine::SerialSubscription loading;
};

}  // namespace Game
