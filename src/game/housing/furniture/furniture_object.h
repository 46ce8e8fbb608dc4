#pragma once
#include <memory>
#include <vector>

#include "engine/component.h"
#include "engine/observable.h"
#include "game/housing/furniture/located_furniture_model.h"

namespace Engine {
class BoxCollider;
class MeshRenderer;
}  // namespace Engine

namespace Game {

// A piece of furniture in a room, on the root of its model. While somebody furnishes the room, it is a plain box.
class FurnitureObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, CanBePlacedOnOthersTop, CanPlaceOtherOnThisTop)
  using Located = std::shared_ptr<LocatedFurnitureModel>;
  using Furniture = std::shared_ptr<FurnitureModel>;

  static Engine::Observable<Engine::Ref<FurnitureObject>> Create(const Located& model);
  void Set(const Located& model);
  // At the same place: what was bought has become the player's own.
  void Set(const Furniture& item);

  const Located& locatedModel() const { return located; }
  const Furniture& model() const { return located->furnitureModel; }
  const FurnitureDesign& Design() const { return *model()->furnitureDesign; }

  // What a piece takes up, from its own origin; how much of its height lies below the middle is up to the asker. Pieces
  // that only touch have a gap between them.
  struct Footprint {
    Engine::Vector3 center, size;
  };
  Footprint GetFootprint(float middle = 0.5f) const;
  bool IsPlacementBox(const Engine::Component& collider) const;
  // Behind a wall, where it touches nothing and no tap reaches it.
  bool IsOutside() const;
  // Whether it may not reach into that.
  bool IsColliding(const Engine::SceneObject& other) const;
  // Red where it can't stay.
  void SetCollided(bool collided);

  bool CanBePlacedOnOthersTop = false, CanPlaceOtherOnThisTop = false;

 private:
  void ShowForEditing(bool isEditing);

  Located located;
  Engine::Ref<Engine::SceneObject> colliderBox;
  Engine::Ref<Engine::BoxCollider> fArea;
  std::vector<std::pair<Engine::Ref<Engine::MeshRenderer>, Engine::Color>> renderers;  // and how they glow
  Engine::SubscriptionSet binding;
};

}  // namespace Game
