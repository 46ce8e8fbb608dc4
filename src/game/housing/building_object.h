// What stands on a land, and what the land's owner decides about it.
#pragma once
#include <memory>
#include <string>

#include "game/world/gates.h"

namespace Game {

class LandModel;

// On the root of every building.
class BuildingObject : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void Init(const std::shared_ptr<LandModel>& land);
};

// Leads to the ground floor.
class GateBuildingObject : public GateEnterBaseObject {
 public:
  FIELDS(GateEnterBaseObject)
  void Set(const std::shared_ptr<LandModel>& land) { model = land; }

 private:
  void Enter() override;
  std::shared_ptr<LandModel> model;
};

// Each land has one of three pictures.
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
