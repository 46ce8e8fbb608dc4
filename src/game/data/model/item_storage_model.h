#pragma once
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

#include "game/data/model/item_model.h"

namespace Packet {
struct UserInfoServer;
}

namespace Game {

// All items that stack: money, tools, materials. Prices are paid from here.
class ItemStorageModel {
 public:
  using ItemMainType = TypeDesign::ItemMainType;
  using Item = std::shared_ptr<ItemModel>;
  using Prices = std::vector<ItemWithCountDesign>;

  explicit ItemStorageModel(const Packet::UserInfoServer& packet);

  const std::vector<Item>& models() const { return items; }
  // The first item that fits, or null.
  Item Get(const DesignPtr<ItemDesign>& design) const;
  Item GetById(int id) const;
  std::vector<Item> GetByMainType(ItemMainType mainType) const;
  std::vector<Item> GetByMainAndSubType(ItemMainType mainType, int subType) const;
  // How many kinds of tools or raw materials the player has.
  int toolsCount() const { return KindCount(ItemMainType::Tools); }
  int rawMaterialsCount() const { return KindCount(ItemMainType::RawMaterials); }

  int GetCount(int id) const;
  int GetCount(ItemMainType mainType) const;
  int GetCountMainTypeAndId(ItemMainType mainType, int id) const;
  // Emits the present count, then each new one.
  Engine::Observable<int> ObserveCount(int id) const;
  bool HasEnough(const ItemWithCountDesign& value) const;
  bool HasEnough(const Prices& values) const;
  // Space is counted in kinds of items, not in pieces.
  bool HasEnoughSpace(ItemMainType itemType, int desireCount) const;

  void IncreaseCount(const ItemWithCountDesign& value) { IncreaseCount(value.ItemId, value.Count); }
  void IncreaseCount(int id, int count);
  void IncreaseCount(const DesignPtr<ItemDesign>& design, int count);
  void DecreaseCount(const ItemWithCountDesign& value, int perCount);
  // Returns how much is left unpaid. `perCount` multiplies items, but never money.
  int ConsumeCount(const ItemWithCountDesign& value, int perCount = 1);
  void ConsumeCount(const Prices& values, int perCount = 1);

  Tavi::ChangedSubject changed;

 private:
  int KindCount(ItemMainType mainType) const;
  int DecreaseCountSafe(ItemModel& model, int count);
  int ConsumeMoney(const ItemWithCountDesign& value, std::span<const int> subTypes);

  std::vector<Item> items;
};

}  // namespace Game
