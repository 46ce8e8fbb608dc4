#pragma once
#include <vector>

#include "engine/component.h"
#include "engine/scene_object.h"

namespace Game {

class CellModel;
class FurnitureObject;

// The floor of one cell of a room.
class HousingTile : public Engine::Component {
 public:
  FIELDS(Engine::Component, objects)

  void Init(const CellModel& cell);
  // The furniture on this cell, each piece once. Always empty unless the player is furnishing or enlarging the room.
  std::vector<FurnitureObject*> GetOverlapedFurniture() const;

 private:
  std::vector<Engine::Ref<Engine::SceneObject>> objects;
};

}  // namespace Game
