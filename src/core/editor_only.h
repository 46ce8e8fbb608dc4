#pragma once
#include "engine/scene_object.h"

namespace Tavi {

// Marks an object that only helps to edit a scene. The game deactivates it.
class EditorOnly : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnCreate() override { Object().SetActive(false); }
};

}  // namespace Tavi
