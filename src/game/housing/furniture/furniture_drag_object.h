#pragma once
#include <vector>

#include "core/changed_subject.h"
#include "engine/component.h"
#include "game/housing/furniture/located_furniture_model.h"

namespace Game {

class FurnitureObject;

// Holds the piece that the player moves about, and knows whether it may stay where it is.
class FurnitureDragObject : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  // The pieces in `onTop` stand on this one, and go wherever it goes.
  void Set(FurnitureObject& piece, const std::vector<FurnitureObject*>& onTop = {});
  // Lets go of the piece, which stays where it is.
  void Unselect();
  FurnitureObject* Held() const { return held; }

  void SetLocation(TilePosition position, const Engine::Vector3& normal);
  void AddDirection(int step);
  // Whether the held piece may stand on that one.
  bool CanBePlacedOnOthersTop(const FurnitureObject& other) const;

  bool IsColliding() const { return collisionCount > 0; }
  // Whether that piece is in the way.
  bool IsBlockedBy(const FurnitureObject& other) const;
  Tavi::ChangedSubject ChangedSelection, ChangedColliding;

  void OnLateUpdate() override;

 private:
  struct Carried {
    Engine::Ref<FurnitureObject> piece;
    Engine::Vector3 place;  // relative to the held piece
  };
  void MoveCarried();
  TilePosition FindPlace(const FurnitureObject& piece, const Engine::Vector3& wish,
                         const std::vector<TilePosition>& taken) const;
  int CountObstacles(const FurnitureObject& piece);
  bool IsHiddenBy(const Engine::SceneObject& player) const;
  void SetCollisionCount(int count);

  Engine::Ref<FurnitureObject> held;
  std::vector<Carried> carried;
  std::vector<Engine::Ref<FurnitureObject>> inTheWay;
  int collisionCount = 0;
  bool hidesPlayer = false;
};

}  // namespace Game
