#pragma once
#include "engine/component.h"
#include "engine/subject.h"

namespace Game {

// Something in the world that a player can use when near.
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
  // Where its icon floats; none when it has none.
  virtual Engine::SceneObject* GetIconPivot() = 0;
  // Which icon.
  virtual Type GetInteractionType() const = 0;
  virtual void DoInteraction() = 0;
  virtual Engine::SceneObject& GetSceneObject() = 0;
};

// Who shows an icon: objects say it here, the screen listens.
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
