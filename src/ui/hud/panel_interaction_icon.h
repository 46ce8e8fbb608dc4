#pragma once
#include <map>
#include <string>
#include <vector>

#include "data/model/interaction_icon_model.h"
#include "engine/canvas/button.h"
#include "ui/list/scene_object_pool.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

// A button that floats over one thing.
class PanelInteractionIconElement : public Tavi::SceneObjectPool<PanelInteractionIconElement> {
 public:
  FIELDS(SceneObjectPool<PanelInteractionIconElement>, button, imageIcon, icons)

  void Set(IInteractableObject& newTarget);
  // False once the thing is gone.
  bool Follow();

  void OnCreate() override;

 private:
  struct Icon : Engine::Record {
    FIELDS(Engine::Record, Type, Sprite)
    IInteractableObject::Type Type{};
    std::string Sprite;  // an asset address
  };

  Engine::Child<Engine::Button> button;
  Engine::Child<Tavi::ImageDynamic> imageIcon;
  std::vector<Icon> icons;
  Engine::Ref<IInteractableObject> target;
};

// Buttons over the things near the player, while the player's hands are free.
class PanelInteractionIcon : public Engine::Component {
 public:
  FIELDS(Engine::Component, pool)

  void Add(IInteractableObject* object);
  void Remove(IInteractableObject* object);
  void Clear();

  void OnStart() override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<PanelInteractionIconElement> pool;
  std::map<IInteractableObject*, Engine::Ref<PanelInteractionIconElement>> elements;
};

}  // namespace Game
