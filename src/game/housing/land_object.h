#pragma once
#include <memory>

#include "engine/component.h"
#include "engine/observable.h"
#include "engine/one_at_a_time.h"
#include "rules/design/design_table.h"

namespace Engine {
class Template;
}

namespace Game {

class LandModel;
class WorldObjectCity;
struct BuildingDesign;

// A plot of the city, with the building that its owner has chosen.
class LandObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, id)

  // Emits once the building stands. If it can't be loaded, the plot stays empty.
  Engine::Observable<Engine::Unit> Init(std::shared_ptr<LandModel> land, WorldObjectCity& city);

  void ShowLandInfo();
  // Puts the player in front of the door if the building stands where they are. Otherwise they would be stuck in a
  // wall.
  void LetPlayerOut() const;

  int Id() const { return id; }
  // Null if the tables have no such land.
  const std::shared_ptr<LandModel>& Model() const { return model; }

 private:
  Engine::Observable<Engine::Unit> CreateBuilding(const DesignPtr<BuildingDesign>& design);
  void Place(const Engine::Template* loaded);
  void ShowFocus();

  int id = 0;
  std::shared_ptr<LandModel> model;
  Engine::Ref<Engine::SceneObject> building;
  int originalLayer = 0;
  bool isFocused = false;
  Engine::SerialSubscription loading;
  Engine::OneAtATime asking;
};

}  // namespace Game
