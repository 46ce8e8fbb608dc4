#pragma once
#include "engine/component.h"
#include "engine/subject.h"

namespace Game {

// Something in the world that players can use when they are near.
class IInteractableObject {
 public:
  enum class Type {
    None,
    Chair,
    Mannequin,
    CostumeKiosk,
    VehicleShopKiosk,
    Furniture,
    ContentsRanking,
    PictureDrawing,
    CraftStation,
    Land
  };

  virtual ~IInteractableObject() = default;
  // Where its icon floats, or null if it has no icon.
  virtual Engine::SceneObject* GetIconPivot() = 0;
  // Decides which icon it has.
  virtual Type GetInteractionType() const = 0;
  virtual void DoInteraction() = 0;
  virtual Engine::SceneObject& GetSceneObject() = 0;
};

// Tells the screen which objects have an icon now.
class InteractionIconModel {
 public:
  void Show(IInteractableObject* object) const { subjectShow.OnNext(object); }
  void Hide(IInteractableObject* object) const { subjectHide.OnNext(object); }
  void Clear() const { subjectClear.OnNext({}); }
  Engine::Observable<IInteractableObject*> ObserveShow() const { return subjectShow.AsObservable(); }
  Engine::Observable<IInteractableObject*> ObserveHide() const { return subjectHide.AsObservable(); }
  Engine::Observable<Engine::Unit> ObserveClear() const { return subjectClear.AsObservable(); }

 private:
  Engine::Subject<IInteractableObject*> subjectShow, subjectHide;
  Engine::Subject<Engine::Unit> subjectClear;
};

}  // namespace Game
