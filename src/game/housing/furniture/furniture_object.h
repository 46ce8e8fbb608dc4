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

// A piece of furniture in a room. Sits on the root of its model. While the player furnishes or enlarges the room, its
// only collider is the box that it takes up.
class FurnitureObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, CanBePlacedOnOthersTop, CanPlaceOtherOnThisTop)
  using Located = std::shared_ptr<LocatedFurnitureModel>;
  using Furniture = std::shared_ptr<FurnitureModel>;

  static Engine::Observable<Engine::Ref<FurnitureObject>> Create(const Located& model);
  void Set(const Located& model);
  // Keeps the place, but makes it another item: a piece from the shop has become the player's own.
  void Set(const Furniture& item);

  const Located& locatedModel() const { return located; }
  const Furniture& model() const { return located->furnitureModel; }
  const FurnitureDesign& Design() const { return *model()->furnitureDesign; }

  // The box that a piece takes up, relative to its origin. `middle` is the height of the box's centre, as a share of
  // the piece's height. The box is slightly smaller than the piece, so that pieces may touch.
  struct Footprint {
    Engine::Vector3 center, size;
  };
  Footprint GetFootprint(float middle = 0.5f) const;
  bool IsPlacementBox(const Engine::Component& collider) const;
  // Whether it is behind a wall, where it collides with nothing and nobody can tap it.
  bool IsOutside() const;
  // Whether `other` stands on this piece, or would do so at that position.
  bool IsCarrying(const FurnitureObject& other) const {
    return CanCarry(other, other.located->Location().tilePosition);
  }
  bool CanCarry(const FurnitureObject& other, TilePosition at) const;
  // Whether the piece must not overlap `other`.
  bool IsColliding(const Engine::SceneObject& other) const;
  // Shows the piece in red while it can't stay where it is.
  void SetCollided(bool collided);

  bool CanBePlacedOnOthersTop = false, CanPlaceOtherOnThisTop = false;

 private:
  void ShowForEditing(bool isEditing);

  Located located;
  Engine::Ref<Engine::SceneObject> colliderBox;
  Engine::Ref<Engine::BoxCollider> fArea;
  std::vector<std::pair<Engine::Ref<Engine::MeshRenderer>, Engine::Color>> renderers;  // with their own emission
  Engine::SubscriptionSet binding;
};

}  // namespace Game
