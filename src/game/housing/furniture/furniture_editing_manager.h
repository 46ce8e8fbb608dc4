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
  // Whether one of the two modes is on.
  Engine::Observable<bool> IsEditing() const;

  // The player's pieces that stand in no room, counting all unsaved changes.
  Furnitures TemporaryFurnitureStorage;
  Tavi::ChangedSubject ChangedFurnitureStorage;

  // Null outside of rooms.
  FurnitureObjectStorage* furnitureObjectStorage() const;
  int FurnitureLimit() const;
  FurnitureDragObject& DragObject();

  // Where the player will stand after using a piece of furniture.
  Engine::Vector3 CachedPosition;

  void BeginEditing();
  void EndEditing();

  void CreateFromInventory(Furniture item);  // by value, since it is erased from the list that holds it
  void CreateFromShop(const DesignPtr<FurnitureShopDesign>& goods);
  void Select(FurnitureObject& piece);
  // Lets go of the selected piece, which stays where it is.
  void PlaceFurniture();
  void Remove(const FurnitureModel& item);

  // Leaves the editor. If there are pieces to buy or changes to save, the player is asked first.
  void EndFurnitureEditing();
  // Buys all pieces that were brought in from the shop. Emits once they belong to the player.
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
  Furniture loadingItem;  // will appear in the room once it is loaded
  Engine::SerialSubscription loading, asking;
};

}  // namespace Game
