#pragma once
#include <cstdint>

#include "core/changed_subject.h"
#include "rules/design/item_design.h"

namespace Game {

// An item that the player has, and how many of it.
class ItemModel {
 public:
  // `serial` tells unique items apart. It is 0 for items that stack.
  ItemModel(std::int64_t serial, DesignPtr<ItemDesign> design, int count)
      : Serial(serial), Design(std::move(design)), Count(count) {
    changed.OnNext();
  }
  virtual ~ItemModel() = default;

  void IncreaseCount(int count);
  // The count stops at 0.
  void DecreaseCount(int count);
  void ClearCount() { DecreaseCount(Count); }

  bool IsUsed() const { return used; }
  void SetUsed(bool value) { SetFlag(used, value); }
  bool IsLocked() const { return locked; }
  void SetLocked(bool value) { SetFlag(locked, value); }
  bool IsFavorite() const { return favorites; }
  void SetFavorite(bool value) { SetFlag(favorites, value); }

  const std::int64_t Serial;
  const DesignPtr<ItemDesign> Design;
  int Count;
  Tavi::ChangedSubject changed;

 private:
  void SetFlag(bool& flag, bool value);

  bool used = false, locked = false, favorites = false;
};

}  // namespace Game
