#pragma once
#include "engine/scene_object.h"

namespace Tavi {

// On what only helps to make a scene. The running game switches it off.
class EditorOnly : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnCreate() override { Object().SetActive(false); }
};

}  // namespace Tavi
