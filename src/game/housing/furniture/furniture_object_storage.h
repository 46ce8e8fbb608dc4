#pragma once
#include <map>
#include <optional>
#include <vector>

#include "engine/observable.h"
#include "engine/ref.h"
#include "game/housing/furniture/located_furniture_model.h"

namespace Game {

class FurnitureObject;

// All furniture of a room: as the server has it, and with the changes that the player hasn't saved yet.
class FurnitureObjectStorage {
 public:
  using Furniture = std::shared_ptr<FurnitureModel>;
  using Furnitures = std::vector<Furniture>;
  using Pieces = std::vector<FurnitureObject*>;
  enum class Edit { None, Preview, Removed, ToBuy };

  // Creates, moves and removes pieces until the room is as the server says. Emits once all of them stand.
  Engine::Observable<Engine::Unit> Set(const std::vector<Packet::FurniturePosInfo>& list);

  // Null unless the server has this piece in the room.
  FurnitureObject* TryGetFurniture(std::int64_t serial) const;
  // Also finds pieces that the player has brought in or removed without saving.
  FurnitureObject* Find(const FurnitureModel& item) const;
  Pieces GetFurnitureObjects() const;
  // The pieces that stand on this one, counting all unsaved changes.
  Pieces OnTopOf(const FurnitureObject& piece) const;
  // The number of pieces, counting all unsaved changes.
  int GetCount() const;

  void Add(FurnitureObject& piece, Edit edit);
  void SetEdit(const FurnitureObject& piece, Edit edit);
  Edit EditOf(const FurnitureObject& piece) const;
  bool IsPlaced(const FurnitureObject& piece) const;
  // Whether the player has moved the piece without saving.
  bool IsMoved(const FurnitureObject& piece) const;
  // Destroys the piece.
  void Remove(FurnitureObject& piece);

  // The changes to send when the room is saved. A piece that was moved is both removed and placed.
  struct Changes {
    Furnitures removed;
    LocatedFurnitures placed;
    bool IsEmpty() const { return removed.empty() && placed.empty(); }
  };
  Changes GetChanges() const;
  // Called when the server has accepted the changes.
  void Commit();

  Pieces GetFurnitureBuyList() const { return With(Edit::ToBuy); }
  bool IsFurnitureBuyBasketEmpty() const { return GetFurnitureBuyList().empty(); }
  std::vector<ItemWithCountDesign> CalcTotalFurniturePrice() const;
  Tavi::ChangedSubject changedFurnitureBasket;

 private:
  struct Entry {
    Engine::Ref<FurnitureObject> piece;
    Edit edit = Edit::None;
    std::optional<FurnitureLocation> saved;  // where the server has it

    bool IsMoved() const;
  };
  Entry* EntryOf(std::int64_t serial);
  Entry* EntryOf(const FurnitureObject& piece);
  const Entry* EntryOf(const FurnitureObject& piece) const;
  Pieces With(Edit edit) const;
  Engine::Observable<Engine::Unit> Create(const std::shared_ptr<LocatedFurnitureModel>& model);
  void AddListed(FurnitureObject& piece);

  std::vector<Entry> entries;                        // in the order in which they came
  std::map<std::int64_t, FurnitureLocation> listed;  // by serial number, as the server sent them last
};

}  // namespace Game
