#pragma once
#include <memory>
#include <vector>

#include "core/singletons.h"
#include "data/design/craft_design.h"
#include "data/model/cbt_event_model.h"
#include "data/model/citizen_model.h"
#include "data/model/crafting_storage_model.h"
#include "data/model/favorites_repository.h"
#include "data/model/furniture_storage_model.h"
#include "data/model/interaction_icon_model.h"
#include "data/model/item_storage_model.h"
#include "data/model/land_storage_model.h"
#include "data/model/picture_storage_model.h"
#include "data/model/quest_models.h"
#include "data/model/slot_model_storage.h"
#include "data/model/user_model.h"
#include "data/model/vehicle_storage_model.h"

namespace Game {

// All that belongs to the player. The server's first answer fills it; from then on the features keep it up to date.
class ModelManager : public Tavi::PersistentSingleton<ModelManager> {
 public:
  using ItemMainType = TypeDesign::ItemMainType;
  using Inventory = std::vector<std::shared_ptr<ItemModel>>;

  // Throws when it has been done before.
  void Init(const Packet::UserInfoServer& packet);
  bool IsInitialized() const { return data && data->isComplete; }

  // These throw before the first answer.
  UserModel& GetUserModel() const { return *Data().user; }
  // For the player's character, which may outlast a restart by a frame.
  const std::shared_ptr<UserModel>& ShareUserModel() const { return Data().user; }
  CharacterAppearanceStorageModel& Appearances() const { return *Data().appearances; }
  CharacterCostumeStorageModel& Costumes() const { return *Data().costumes; }
  CitizenModel& Citizen() const { return *Data().citizen; }
  SlotModelStorage& Slots() const { return *Data().slots; }
  FurnitureStorageModel& Furniture() const { return *Data().furniture; }
  ItemStorageModel& Items() const { return *Data().items; }
  VehicleStorageModel& Vehicles() const { return *Data().vehicles; }
  TutorialStorageModel& Tutorials() const { return *Data().tutorials; }
  PictureStorageModel& Pictures() const { return *Data().pictures; }
  CraftingStorageModel& Crafts() const { return *Data().crafts; }
  // None once they are all done.
  BeginningQuestStorageModel* BeginningQuests() const { return Data().beginningQuests.get(); }

  LandStorageModel Lands;
  InteractionIconModel InteractionIcons;
  FavoritesRepository Favorites;
  CBTEventModel CBTEvent;
  // The player has bought something in a shop; has been rewarded for a quest.
  Engine::Subject<TypeDesign::QuestMissionParam> MissionShopUse;
  Engine::Subject<Engine::Unit> MissionBeginningQuestDone;
  Tavi::ChangedSubject inventoryChanged, levelChanged;

  // Of the storages that can grow: vehicles, tools and raw materials.
  int GetStorageLevel(ItemMainType mainType) const { return Slots().Get(mainType)->Level(); }
  void SetStorageLevel(ItemMainType mainType, int newLevel) { Slots().Get(mainType)->SetLevel(newLevel); }
  int GetNextStorageLevel(ItemMainType mainType) const { return GetStorageLevel(mainType) + 1; }
  int GeStorageCapacity(ItemMainType mainType) const { return Slots().Get(mainType)->capacity(); }
  int GetStorageUsage(ItemMainType mainType) const;

  // Things, then vehicles. Empty before the first answer.
  Inventory GetInventoryItems() const;
  std::shared_ptr<ItemModel> GetInventoryItemBySerial(int serial) const;
  Inventory GetInventoryItemByDesignID(int designId) const;
  int GetInventoryItemEquippedCount(const DesignPtr<ItemDesign>& design) const;

  bool EnoughCraftSpace(int stationId) const;
  bool IsCraftable(int stationId, const Design::Craft::RecipeDesign& design) const;

 private:
  // Made in this order: later ones are built from earlier ones.
  struct PlayerData {
    std::unique_ptr<CharacterAppearanceStorageModel> appearances;
    std::unique_ptr<CharacterCostumeStorageModel> costumes;
    std::shared_ptr<UserModel> user;
    std::unique_ptr<CitizenModel> citizen;
    std::unique_ptr<SlotModelStorage> slots;
    std::unique_ptr<FurnitureStorageModel> furniture;
    std::unique_ptr<ItemStorageModel> items;
    std::unique_ptr<VehicleStorageModel> vehicles;
    std::unique_ptr<TutorialStorageModel> tutorials;
    std::unique_ptr<BeginningQuestStorageModel> beginningQuests;
    std::unique_ptr<PictureStorageModel> pictures;
    std::unique_ptr<CraftingStorageModel> crafts;
    bool isComplete = false;
  };
  PlayerData& Data() const;

  std::unique_ptr<PlayerData> data;
};

}  // namespace Game
