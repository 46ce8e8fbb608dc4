/*
 * Owns the models of the player's data and answers questions that involve several of them. `Init`
 * builds them from one server packet, and until then `Data` throws. `GetInventoryItems` joins
 * items and vehicles into one list, on which the lookups by serial and design and the count are
 * built. The crafting checks combine the stock, the stations in use and the limits of the
 * citizen's level.
 */
#include "data/model/model_manager.h"

#include <stdexcept>

#include "flow/startup/account_manager.h"
#include "net/schema/connection.h"

namespace Game {

ModelManager::PlayerData& ModelManager::Data() const {
  if (!data) throw std::logic_error("the player's data hasn't come yet");
  return *data;
}

void ModelManager::Init(const Packet::UserInfoServer& packet) {
  // Replacing `data` would destroy models to which others may hold references.
  if (IsInitialized()) throw std::logic_error("ModelManager.Init: already initialized");
  data = std::make_unique<PlayerData>();
  auto& all = *data;
  // Appearances and costumes come first because the user model is constructed with both.
  all.appearances = std::make_unique<CharacterAppearanceStorageModel>(packet);
  all.costumes = std::make_unique<CharacterCostumeStorageModel>(packet);
  all.user = std::make_shared<UserModel>(packet, AccountManager::Instance().UserIdx, *all.appearances, *all.costumes);
  all.citizen = std::make_unique<CitizenModel>(packet.CitizenExp());
  all.slots = std::make_unique<SlotModelStorage>(packet);
  all.furniture = std::make_unique<FurnitureStorageModel>(packet);
  all.items = std::make_unique<ItemStorageModel>(packet);
  all.vehicles = std::make_unique<VehicleStorageModel>(packet);
  all.tutorials = std::make_unique<TutorialStorageModel>(packet);
  all.beginningQuests = BeginningQuestStorageModel::Create(packet);
  all.pictures = std::make_unique<PictureStorageModel>(packet);
  all.crafts = std::make_unique<CraftingStorageModel>(packet);

  // `to` is captured by reference, so it has to live as long as the subscription, which is tied to
  // this manager.
  auto forward = [this](const Tavi::ChangedSubject& from, const Tavi::ChangedSubject& to) {
    from.Observe().Subscribe([&to] { to.OnNext(); }).AddTo(this);
  };
  forward(all.items->changed, inventoryChanged);
  forward(all.vehicles->changed, inventoryChanged);
  for (auto type : {ItemMainType::Vehicle, ItemMainType::Tools, ItemMainType::RawMaterials})
    forward(all.slots->Get(type)->levelChanged, levelChanged);
  FavoritesSaveData::Load();
  // Set last, when all models exist and the favourites are loaded.
  all.isComplete = true;
}

int ModelManager::GetStorageUsage(ItemMainType mainType) const {
  switch (mainType) {
    case ItemMainType::Vehicle:
      return Vehicles().Count();
    case ItemMainType::Tools:
      return Items().toolsCount();
    case ItemMainType::RawMaterials:
      return Items().rawMaterialsCount();
    default:
      // Tells a type without a usage count from an empty storage, which gives 0.
      return -1;
  }
}

// ---------- the inventory ----------

ModelManager::Inventory ModelManager::GetInventoryItems() const {
  // Before the data has come, the inventory is empty instead of an error, so the lookups below
  // find nothing.
  if (!data) return {};
  Inventory inventory = Items().models();
  inventory.insert(inventory.end(), Vehicles().models().begin(), Vehicles().models().end());
  return inventory;
}

std::shared_ptr<ItemModel> ModelManager::GetInventoryItemBySerial(int serial) const {
  for (auto& item : GetInventoryItems())
    if (item->Serial == serial) return item;
  return nullptr;
}

ModelManager::Inventory ModelManager::GetInventoryItemByDesignID(int designId) const {
  auto items = GetInventoryItems();
  // Works on a copy of the list, so the inventory itself keeps its entries. Items without a design
  // never match.
  std::erase_if(items, [=](auto& item) { return !item->Design || item->Design->Id != designId; });
  return items;
}

int ModelManager::GetInventoryItemEquippedCount(const DesignPtr<ItemDesign>& design) const {
  int sum = 0;
  // Adds up stacks: two entries with counts of 3 and 2 give 5.
  for (auto& item : GetInventoryItemByDesignID(design->Id)) sum += item->Count;
  return sum;
}

// ---------- crafting ----------

bool ModelManager::EnoughCraftSpace(int stationId) const {
  // Valid stations start at 1, and one that already has a craft can't take another.
  if (stationId < 1 || Crafts().Exist(stationId)) return false;
  // With a limit of 3, two running crafts leave room for one more.
  return Crafts().count() < Citizen().design()->simulCraftCount;
}

// All conditions must hold together. A recipe of exactly the unlocked grade is allowed, and a
// `stationId` below 1 gives false through `EnoughCraftSpace`.
bool ModelManager::IsCraftable(int stationId, const Design::Craft::RecipeDesign& design) const {
  return Items().HasEnough(design.consumeDatas) && Items().HasEnough(design.commissions) &&
         EnoughCraftSpace(stationId) && Citizen().design()->unlockCraftGrade >= design.recipeGrade &&
         DesignManager::Craft::GetCraftCondition(design, Citizen().level()).possible;
}

}  // namespace Game
