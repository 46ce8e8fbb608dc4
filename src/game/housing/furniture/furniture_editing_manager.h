#pragma once
#include <optional>
#include <vector>

#include "core/singletons.h"
#include "engine/reactive_property.h"
#include "game/housing/furniture/furniture_object_storage.h"

namespace Game {

class FurnitureDragObject;

// Furnishes the room in which the player is: brings pieces in from the inventory and the shop, and saves what has
// changed.
class FurnitureEditingManager : public Tavi::SceneSingleton<FurnitureEditingManager> {
 public:
  FIELDS(SceneSingleton<FurnitureEditingManager>)
  using Furniture = FurnitureObjectStorage::Furniture;
  using Furnitures = FurnitureObjectStorage::Furnitures;

  Engine::ReactiveProperty<bool> IsFurnitureEditingMode, IsCellEditingMode;
  // One of the two.
  Engine::Observable<bool> IsEditing() const;

  // The player's own pieces that aren't in the room, as of now.
  Furnitures TemporaryFurnitureStorage;
  Tavi::ChangedSubject ChangedFurnitureStorage;

  // None outside of rooms.
  FurnitureObjectStorage* furnitureObjectStorage() const;
  int FurnitureLimit() const;
  FurnitureDragObject& DragObject();

  // Where the player gets up from what they use.
  Engine::Vector3 CachedPosition;

  void BeginEditing();
  void EndEditing();

  void CreateFromInventory(Furniture item);  // by value: it leaves the list in which it may lie
  void CreateFromShop(const DesignPtr<FurnitureShopDesign>& goods);
  void Select(FurnitureObject& piece);
  // Lets go of the selected piece.
  void PlaceFurniture();
  void Remove(const FurnitureModel& item);

  // Leaves the editor, once the player has said what becomes of all changes.
  void EndFurnitureEditing();
  // Buys what stands in the room on approval. One value, and the pieces are the player's.
  Engine::Observable<Engine::Unit> SendFurnitureBuy();

  void OnDestroy() override { loading.Dispose(); }

 private:
  bool MakeRoomForNext();
  void Bring(const Furniture& item, FurnitureObjectStorage::Edit edit);
  void GiveBackLoading();
  void TakeBought(const Furnitures& bought);
  void RemoveBasket();
  void AskToBuy();
  void AskToSave(bool leaves);
  void Save(const FurnitureObjectStorage::Changes& changes, bool leaves);

  Engine::Ref<FurnitureDragObject> drag;
  Furniture loadingItem;  // on its way into the room
  Engine::SerialSubscription loading, asking;
};

}  // namespace Game
