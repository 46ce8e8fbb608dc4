#pragma once
#include <map>
#include <optional>
#include <vector>

#include "engine/observable.h"
#include "engine/ref.h"
#include "game/housing/furniture/located_furniture_model.h"

namespace Game {

class FurnitureObject;

// All furniture of a room: what the server knows of, and what the player is about to change about it.
class FurnitureObjectStorage {
 public:
  using Furniture = std::shared_ptr<FurnitureModel>;
  using Furnitures = std::vector<Furniture>;
  using Pieces = std::vector<FurnitureObject*>;
  enum class Edit { None, Preview, Removed, ToBuy };

  // The room as the server has it: pieces come, go and move. One value once all of them stand.
  Engine::Observable<Engine::Unit> Set(const std::vector<Packet::FurniturePosInfo>& list);

  // None for furniture that isn't in the room, as the server has it.
  FurnitureObject* TryGetFurniture(std::int64_t serial) const;
  // Also one that is about to leave.
  FurnitureObject* Find(const FurnitureModel& item) const;
  Pieces GetFurnitureObjects() const;
  // With all changes.
  int GetCount() const;

  void Add(FurnitureObject& piece, Edit edit);
  void SetEdit(const FurnitureObject& piece, Edit edit);
  Edit EditOf(const FurnitureObject& piece) const;
  bool IsPlaced(const FurnitureObject& piece) const;
  // Whether it stands elsewhere than the server has it.
  bool IsMoved(const FurnitureObject& piece) const;
  // Out of the room for good.
  void Remove(FurnitureObject& piece);

  // What a save has to tell. A piece that was moved leaves, and comes anew.
  struct Changes {
    Furnitures removed;
    LocatedFurnitures placed;
    bool IsEmpty() const { return removed.empty() && placed.empty(); }
  };
  Changes GetChanges() const;
  // The server has taken them over.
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
  std::map<std::int64_t, FurnitureLocation> listed;  // by the server, last
};

}  // namespace Game
