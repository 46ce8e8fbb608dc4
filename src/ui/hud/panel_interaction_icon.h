#pragma once
#include <map>
#include <string>

#include "data/model/interaction_icon_model.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"

namespace Game {

// Floating buttons over the things near the player.
class PanelInteractionIcon : public Engine::Component {
 public:
  FIELDS(Engine::Component, pool)

  void Add(IInteractableObject* object);
  void Remove(IInteractableObject* object);
  void Clear();

  void OnStart() override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::SceneObject> pool;  // what each icon is a copy of
  std::map<IInteractableObject*, Engine::Ref<Engine::SceneObject>> elements;
};

}  // namespace Game
