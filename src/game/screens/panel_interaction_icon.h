#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "game/data/model/interaction_icon_model.h"
#include "ui/list/scene_object_pool.h"

namespace Game {

// A button that floats over an object in the world.
class PanelInteractionIconElement : public Tavi::SceneObjectPool<PanelInteractionIconElement> {
 public:
  FIELDS(SceneObjectPool<PanelInteractionIconElement>, button, imageIcon, icons)

  // Calls `onLoaded` after each picture, since icons may already be shown by then.
  void LoadPictures(const std::function<void()>& onLoaded);
  std::shared_ptr<const Engine::Sprite> GetButtonIcon(const IInteractableObject& thing) const;

  void Set(IInteractableObject& newTarget) { target = newTarget; }
  // `pool` is the template, which holds the pictures for all its copies.
  void ShowPicture(const PanelInteractionIconElement& pool);
  // Moves the button to its object. False once that is gone.
  bool Follow();

  void OnCreate() override;

 private:
  struct Icon : Engine::Record {
    FIELDS(Engine::Record, Type, Sprite)
    IInteractableObject::Type Type{};
    std::string Sprite;  // an asset address
    std::shared_ptr<const Engine::Sprite> picture;
  };

  Engine::Child<Engine::Button> button;
  Engine::Child<Engine::Image> imageIcon;
  std::vector<Icon> icons;
  Engine::Ref<IInteractableObject> target;
};

// Shows a button over each object that the player is near enough to use, unless they are busy.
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
