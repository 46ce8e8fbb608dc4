/*
 * Keeps the player's stacks of items and pays prices out of them. The lookups, counts and price
 * checks all rest on two linear searches over one list, Where and First. A change alters the stack
 * first, so its own `changed` fires, and then fires the storage's `changed`, from which
 * ObserveCount takes its cue. Checking and paying are separate: HasEnough alters nothing, while
 * paying takes whatever is there, so a price has to be checked before it is paid.
 */
#include "game/data/model/item_storage_model.h"

#include <algorithm>

#include "game/data/model/favorites_repository.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/slot_model_storage.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"

namespace Game {

void ItemModel::IncreaseCount(int count) {
  Count += count;
  changed.OnNext();
}

void ItemModel::DecreaseCount(int count) {
  // Taking 5 from a stack of 3 leaves 0, not -2. The missing 2 aren't reported, so
  // DecreaseCountSafe works out the payable part beforehand.
  Count = std::max(Count - count, 0);
  changed.OnNext();
}

void ItemModel::SetFlag(bool& flag, bool value) {
  // Setting the value that a flag already has fires nothing.
  if (flag == value) return;
  flag = value;
  changed.OnNext();
}

ItemStorageModel::ItemStorageModel(const Packet::UserInfoServer& packet) {
  Tavi::ForEach(packet.ItemList(), [this](const Packet::ItemInfo* entry) {
    // Entries without a design are skipped, since the searches below read item->Design without a
    // null check.
    if (auto design = DesignManager::Item::GetItemDesign(entry->ItemIndex()))
      items.push_back(std::make_shared<ItemModel>(0, design, entry->Count()));
  });
}

// ---------- finding and counting ----------

template <class F>
static auto Where(const std::vector<ItemStorageModel::Item>& items, F fits) {
  std::vector<ItemStorageModel::Item> found;
  std::ranges::copy_if(items, std::back_inserter(found), fits);
  return found;
}

// The result shares ownership, so it stays usable even if the item is erased from the list
// afterwards.
template <class F>
static ItemStorageModel::Item First(const std::vector<ItemStorageModel::Item>& items, F fits) {
  auto found = std::ranges::find_if(items, fits);
  return found == items.end() ? nullptr : *found;
}

ItemStorageModel::Item ItemStorageModel::Get(const DesignPtr<ItemDesign>& design) const {
  return First(items, [&](auto& item) { return item->Design == design; });
}
ItemStorageModel::Item ItemStorageModel::GetById(int id) const {
  return First(items, [=](auto& item) { return item->Design->Id == id; });
}
std::vector<ItemStorageModel::Item> ItemStorageModel::GetByMainType(ItemMainType mainType) const {
  return Where(items, [=](auto& item) { return item->Design->Type.MainType == mainType; });
}
std::vector<ItemStorageModel::Item> ItemStorageModel::GetByMainAndSubType(ItemMainType mainType, int subType) const {
  return Where(GetByMainType(mainType), [=](auto& item) { return item->Design->Type.SubType == subType; });
}

// The server also lists items that are used up, since they may be favourites.
int ItemStorageModel::KindCount(ItemMainType mainType) const {
  return int(std::ranges::count_if(GetByMainType(mainType), [](auto& item) { return item->Count > 0; }));
}

int ItemStorageModel::GetCount(int id) const {
  auto item = GetById(id);
  return item ? item->Count : 0;
}
int ItemStorageModel::GetCount(ItemMainType mainType) const {
  int sum = 0;
  for (auto& item : GetByMainType(mainType)) sum += item->Count;
  return sum;
}
int ItemStorageModel::GetCountMainTypeAndId(ItemMainType mainType, int id) const {
  // For None the id picks the item. For other types the id is ignored and all items of the type
  // are summed, so gold of different sub types counts together.
  return mainType == ItemMainType::None ? GetCount(id) : GetCount(mainType);
}
Engine::Observable<int> ItemStorageModel::ObserveCount(int id) const {
  // Looks the item up anew at each change of the storage, so it still works after the item was
  // erased and added again. The lambda holds a bare `this`, so the storage must outlive the
  // subscription.
  return changed.Observe().Map([this, id] { return GetCount(id); });
}

bool ItemStorageModel::HasEnough(const ItemWithCountDesign& value) const {
  return GetCountMainTypeAndId(value.ItemType, value.ItemId) >= value.Count;
}
bool ItemStorageModel::HasEnough(const Prices& values) const {
  return std::ranges::all_of(values, [this](auto& value) { return HasEnough(value); });
}

bool ItemStorageModel::HasEnoughSpace(ItemMainType itemType, int desireCount) const {
  if (itemType != ItemMainType::Tools && itemType != ItemMainType::RawMaterials) return true;
  int taken = itemType == ItemMainType::Tools ? toolsCount() : rawMaterialsCount();
  // With a capacity of 20 and 18 kinds taken, 2 more fit but 3 don't.
  return ModelManager::Instance().GeStorageCapacity(itemType) >= desireCount + taken;
}

// ---------- getting and paying ----------

void ItemStorageModel::IncreaseCount(int id, int count) {
  if (auto design = DesignManager::Item::GetItemDesign(id)) IncreaseCount(design, count);
}

// If the item was used up but is still a favourite, this returns its old model, so that it stays a favourite.
static ItemStorageModel::Item FirstOfItsKind(const DesignPtr<ItemDesign>& design) {
  auto usedUp = First(ModelManager::Instance().Favorites.itemModels(),
                      [&](auto& item) { return item->Design == design && item->Count == 0; });
  // The new model starts at 0 because IncreaseCount adds the whole amount right after.
  return usedUp ? usedUp : std::make_shared<ItemModel>(0, design, 0);
}

void ItemStorageModel::IncreaseCount(const DesignPtr<ItemDesign>& design, int count) {
  auto item = Get(design);
  // The item joins the list before its count rises, so whoever hears the item's own `changed` can
  // already find it with Get.
  if (!item) item = items.emplace_back(FirstOfItsKind(design));
  item->IncreaseCount(count);
  changed.OnNext();
}

void ItemStorageModel::DecreaseCount(const ItemWithCountDesign& value, int perCount) {
  auto item = GetById(value.ItemId);
  if (!item) return;
  item->DecreaseCount(value.Count * perCount);
  // `item` is a copy of the list's pointer, so it stays valid while the element is erased.
  if (item->Count == 0) std::erase(items, item);
  changed.OnNext();
}

// Money stays in the list even if none is left, since the money counters watch it.
int ItemStorageModel::DecreaseCountSafe(ItemModel& model, int count) {
  // With 30 in the purse and 50 to pay, the purse drops to 0 and 20 is returned.
  int paid = std::min(model.Count, count);
  model.DecreaseCount(paid);
  changed.OnNext();
  return count - paid;
}

// Empties the purses in the order of `subTypes`. To pay 100 with 30 in the first purse and 200 in
// the second, it takes 30, then 70, and returns 0. Sub types without a purse are passed over.
int ItemStorageModel::ConsumeMoney(const ItemWithCountDesign& value, std::span<const int> subTypes) {
  int remaining = value.Count;
  for (int subType : subTypes) {
    auto purses = GetByMainAndSubType(value.ItemType, subType);
    if (!purses.empty()) remaining = DecreaseCountSafe(*purses.front(), remaining);
    if (remaining == 0) break;
  }
  return remaining;
}

int ItemStorageModel::ConsumeCount(const ItemWithCountDesign& value, int perCount) {
  switch (value.ItemType) {
    case ItemMainType::Gem:
      return ConsumeMoney(value, TypeDesign::ItemSubType::GemTypeConsumeOrder);
    case ItemMainType::Gold:
      return ConsumeMoney(value, TypeDesign::ItemSubType::GoldTypeConsumeOrder);
    case ItemMainType::None:
      DecreaseCount(value, perCount);
      return 0;
    default:
      // Other types can't be paid with: nothing is taken and the whole amount counts as unpaid.
      return value.Count;
  }
}

void ItemStorageModel::ConsumeCount(const Prices& values, int perCount) {
  // Prices are paid one after another and nothing is rolled back, so check the whole list with
  // HasEnough first.
  for (auto& value : values) ConsumeCount(value, perCount);
}

}  // namespace Game
