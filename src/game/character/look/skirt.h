#pragma once
#include "engine/component.h"

namespace Game {

// The joint of all skirts. Where legs rise, as on a bench, they take the cloth with them and it lies flat over them.
class Skirt : public Engine::Component {
 public:
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::SceneObject> leftThigh, rightThigh;
};

}  // namespace Game
