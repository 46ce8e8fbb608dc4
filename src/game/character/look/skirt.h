#pragma once
#include "engine/component.h"

namespace Game {

// The joint that all skirts hang from. Raised thighs, as on a bench, lift the cloth so that it lies flat on them.
class Skirt : public Engine::Component {
 public:
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::SceneObject> leftThigh, rightThigh;
};

}  // namespace Game
