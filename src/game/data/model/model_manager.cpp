/*
 * Holds the player's data in two groups. The companions exist from construction and are reached
 * through public references; the player's own storages come with Init and are reached through
 * getters that throw before it. Init builds the storages from a single packet, links their signals
 * to inventoryChanged and levelChanged, loads the favourites and only then marks the data
 * complete. The remaining methods answer questions that span several storages, such as how full
 * one is or whether a recipe can be crafted.
 */
#include "game/data/model/model_manager.h"

#include <algorithm>
#include <stdexcept>

#include "game/data/model/cbt_event_model.h"
#include "game/data/model/citizen_model.h"
#include "game/data/model/crafting_storage_model.h"
#include "game/data/model/favorites_repository.h"
#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/interaction_icon_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/picture_storage_model.h"
#include "game/data/model/quest_models.h"
#include "game/data/model/slot_model_storage.h"
#include "game/data/model/user_model.h"
#include "game/data/model/vehicle_storage_model.h"
#include "net/schema/connection.h"
#include "rules/design/craft_design.h"

namespace Game {

// Created in this order, since later ones are built from earlier ones.
struct ModelManager::PlayerData {
  // Members are destroyed in reverse order, so this struct lets go of the user model before the
  // appearances and costumes that were passed to its constructor.
  std::unique_ptr<CharacterAppearanceStorageModel> appearances;
  std::unique_ptr<CharacterCostumeStorageModel> costumes;
  // Shared, unlike the others, because ShareUserModel lets others keep it alive.
  std::shared_ptr<UserModel> user;
  std::unique_ptr<CitizenModel> citizen;
  std::unique_ptr<SlotModelStorage> slots;
  std::unique_ptr<FurnitureStorageModel> furniture;
  std::unique_ptr<ItemStorageModel> items;
  std::unique_ptr<VehicleStorageModel> vehicles;
  std::unique_ptr<TutorialStorageModel> tutorials;
  // Null if Create found no quest left to do.
  std::unique_ptr<BeginningQuestStorageModel> beginningQuests;
  std::unique_ptr<PictureStorageModel> pictures;
  std::unique_ptr<CraftingStorageModel> crafts;
  bool isComplete = false;
};

struct ModelManager::Companions {
  LandStorageModel lands;
  InteractionIconModel interactionIcons;
  FavoritesRepository favorites;
  CBTEventModel event;
};

// The references bind to what `companions` points to, so the class must declare `companions`
// before them: members are initialised in the order of declaration.
ModelManager::ModelManager()
    : companions(std::make_unique<Companions>()),
      Lands(companions->lands),
      InteractionIcons(companions->interactionIcons),
      Favorites(companions->favorites),
      CBTEvent(companions->event) {}
// Defined here because the unique_ptr members need the full PlayerData and Companions to delete
// them.
ModelManager::~ModelManager() = default;

// Tests just that `data` exists, not isComplete, so code called from Init can use the getters of
// storages that are already built. The getter of one that isn't built yet would dereference null.
ModelManager::PlayerData& ModelManager::Data() const {
  if (!data) throw std::logic_error("the player's data hasn't come yet");
  return *data;
}

bool ModelManager::IsInitialized() const { return data && data->isComplete; }
UserModel& ModelManager::GetUserModel() const { return *Data().user; }
const std::shared_ptr<UserModel>& ModelManager::ShareUserModel() const { return Data().user; }
CharacterAppearanceStorageModel& ModelManager::Appearances() const { return *Data().appearances; }
CharacterCostumeStorageModel& ModelManager::Costumes() const { return *Data().costumes; }
CitizenModel& ModelManager::Citizen() const { return *Data().citizen; }
SlotModelStorage& ModelManager::Slots() const { return *Data().slots; }
FurnitureStorageModel& ModelManager::Furniture() const { return *Data().furniture; }
ItemStorageModel& ModelManager::Items() const { return *Data().items; }
VehicleStorageModel& ModelManager::Vehicles() const { return *Data().vehicles; }
TutorialStorageModel& ModelManager::Tutorials() const { return *Data().tutorials; }
PictureStorageModel& ModelManager::Pictures() const { return *Data().pictures; }
CraftingStorageModel& ModelManager::Crafts() const { return *Data().crafts; }
BeginningQuestStorageModel* ModelManager::BeginningQuests() const { return Data().beginningQuests.get(); }

void ModelManager::Init(const Packet::UserInfoServer& packet, int userIndex) {
  // Only a completed Init blocks another one. If a constructor below throws, isComplete stays
  // false, and the next call replaces the half-filled data and starts over.
  if (IsInitialized()) throw std::logic_error("ModelManager.Init: already initialized");
  data = std::make_unique<PlayerData>();
  auto& all = *data;
  all.appearances = std::make_unique<CharacterAppearanceStorageModel>(packet);
  all.costumes = std::make_unique<CharacterCostumeStorageModel>(packet);
  // Needs the appearances and costumes, so both must be built before it.
  all.user = std::make_shared<UserModel>(packet, userIndex, *all.appearances, *all.costumes);
  all.citizen = std::make_unique<CitizenModel>(packet.CitizenExp());
  all.slots = std::make_unique<SlotModelStorage>(packet);
  all.furniture = std::make_unique<FurnitureStorageModel>(packet);
  all.items = std::make_unique<ItemStorageModel>(packet);
  all.vehicles = std::make_unique<VehicleStorageModel>(packet);
  all.tutorials = std::make_unique<TutorialStorageModel>(packet);
  all.beginningQuests = BeginningQuestStorageModel::Create(packet);
  all.pictures = std::make_unique<PictureStorageModel>(packet);
  all.crafts = std::make_unique<CraftingStorageModel>(packet);

  auto forward = [this](const Tavi::ChangedSubject& from, const Tavi::ChangedSubject& to) {
    // The lambda holds a reference to a signal of this manager, so the subscription is tied to the
    // manager.
    from.Observe().Subscribe([&to] { to.OnNext(); }).AddTo(this);
  };
  forward(all.items->changed, inventoryChanged);
  forward(all.vehicles->changed, inventoryChanged);
  // All three storages feed one signal, so a listener isn't told which of them grew.
  for (auto type : {ItemMainType::Vehicle, ItemMainType::Tools, ItemMainType::RawMaterials})
    forward(all.slots->Get(type)->levelChanged, levelChanged);
  // Comes after the storages are built and before isComplete is set, so IsInitialized turns true
  // only once Load has returned.
  FavoritesSaveData::Load();
  all.isComplete = true;
}

int ModelManager::GetStorageLevel(ItemMainType mainType) const { return Slots().Get(mainType)->Level(); }
void ModelManager::SetStorageLevel(ItemMainType mainType, int newLevel) { Slots().Get(mainType)->SetLevel(newLevel); }
int ModelManager::GeStorageCapacity(ItemMainType mainType) const { return Slots().Get(mainType)->capacity(); }

int ModelManager::GetStorageUsage(ItemMainType mainType) const {
  switch (mainType) {
    case ItemMainType::Vehicle:
      return Vehicles().Count();
    case ItemMainType::Tools:
      // Tools and raw materials are measured in kinds with a count above 0, so used-up items take
      // no space.
      return Items().toolsCount();
    case ItemMainType::RawMaterials:
      return Items().rawMaterialsCount();
    default:
      // Tells a type without a usage apart from an empty storage, which gives 0.
      return -1;
  }
}

// ---------- the inventory ----------

ModelManager::Inventory ModelManager::GetInventoryItems() const {
  // Without this check, Items() would throw before the first answer.
  if (!data) return {};
  // The list is a copy, but the models in it are shared: erasing from it leaves the storage alone,
  // while changing an item changes the player's.
  Inventory inventory = Items().models();
  inventory.insert(inventory.end(), Vehicles().models().begin(), Vehicles().models().end());
  return inventory;
}

// Stacking items have the serial 0, so only a unique item's serial finds one particular item.
std::shared_ptr<ItemModel> ModelManager::GetInventoryItemBySerial(int serial) const {
  for (auto& item : GetInventoryItems())
    if (item->Serial == serial) return item;
  return nullptr;
}

ModelManager::Inventory ModelManager::GetInventoryItemByDesignID(int designId) const {
  auto items = GetInventoryItems();
  std::erase_if(items, [=](auto& item) { return !item->Design || item->Design->Id != designId; });
  return items;
}

int ModelManager::GetInventoryItemEquippedCount(const std::shared_ptr<const ItemDesign>& design) const {
  int sum = 0;
  if (!design) return sum;
  for (auto& item : GetInventoryItemByDesignID(design->Id)) sum += item->Count;
  return sum;
}

// ---------- crafting ----------

bool ModelManager::EnoughCraftSpace(int stationId) const {
  // Station numbers start at 1, and a station that already has an entry in Crafts() can't take
  // another.
  if (stationId < 1 || Crafts().Exist(stationId)) return false;
  // With a simulCraftCount of 3, two crafts leave room for one more, but three don't.
  return Crafts().count() < Citizen().design()->simulCraftCount;
}

// Whether this is a vehicle that the player already has or is making. There is only one of each.
static bool IsHad(const ModelManager& models, const Design::Craft::RecipeDesign& design) {
  int product = design.productItemId;
  // Other products can be made repeatedly. A vehicle still being made counts as had, so
  // IsCraftable refuses a second one before the first is finished.
  return design.productDesign()->Type.MainType == TypeDesign::ItemMainType::Vehicle &&
         (models.Vehicles().Contains(product) || models.Crafts().IsMaking(product));
}

bool ModelManager::IsCraftable(int stationId, const Design::Craft::RecipeDesign& design) const {
  // Checks the price of a single piece and takes nothing. The tests stop at the first that fails,
  // and the result doesn't say which one it was.
  return Items().HasEnough(DesignManager::Craft::GetTotalPrice(design, nullptr, 1)) && EnoughCraftSpace(stationId) &&
         !IsHad(*this, design) && Citizen().design()->unlockCraftGrade >= design.recipeGrade &&
         DesignManager::Craft::GetCraftCondition(design, Citizen().level()).possible;
}

}  // namespace Game
