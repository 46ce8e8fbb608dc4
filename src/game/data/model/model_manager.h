#pragma once
#include <memory>
#include <vector>

#include "core/changed_subject.h"
#include "core/singletons.h"
#include "engine/subject.h"
#include "rules/design/type_design.h"

namespace Packet {
struct UserInfoServer;
}

namespace Game {

namespace Design::Craft {
struct RecipeDesign;
}
class BeginningQuestStorageModel;
class CBTEventModel;
class CharacterAppearanceStorageModel;
class CharacterCostumeStorageModel;
class CitizenModel;
class CraftingStorageModel;
class FavoritesRepository;
class FurnitureStorageModel;
class InteractionIconModel;
class ItemModel;
class ItemStorageModel;
class LandStorageModel;
class PictureStorageModel;
class SlotModelStorage;
class TutorialStorageModel;
class UserModel;
class VehicleStorageModel;
struct ItemDesign;

// All that belongs to the player. The server's first answer fills it; from then on the features keep it up to date.
class ModelManager : public Tavi::PersistentSingleton<ModelManager> {
 public:
  using ItemMainType = TypeDesign::ItemMainType;
  using Inventory = std::vector<std::shared_ptr<ItemModel>>;

  ModelManager();
  ~ModelManager() override;

  // Throws when it has been done before.
  void Init(const Packet::UserInfoServer& packet, int userIndex);
  bool IsInitialized() const;

  // These throw before the first answer.
  UserModel& GetUserModel() const;
  // For the player's character, which may outlast a restart by a frame.
  const std::shared_ptr<UserModel>& ShareUserModel() const;
  CharacterAppearanceStorageModel& Appearances() const;
  CharacterCostumeStorageModel& Costumes() const;
  CitizenModel& Citizen() const;
  SlotModelStorage& Slots() const;
  FurnitureStorageModel& Furniture() const;
  ItemStorageModel& Items() const;
  VehicleStorageModel& Vehicles() const;
  TutorialStorageModel& Tutorials() const;
  PictureStorageModel& Pictures() const;
  CraftingStorageModel& Crafts() const;
  // None once they are all done.
  BeginningQuestStorageModel* BeginningQuests() const;

 private:
  struct PlayerData;
  struct Companions;
  std::unique_ptr<PlayerData> data;
  std::unique_ptr<Companions> companions;  // these are there from the start
  PlayerData& Data() const;

 public:
  LandStorageModel& Lands;
  InteractionIconModel& InteractionIcons;
  FavoritesRepository& Favorites;
  CBTEventModel& CBTEvent;
  // The player has bought something in a shop; has been rewarded for a quest.
  Engine::Subject<TypeDesign::QuestMissionParam> MissionShopUse;
  Engine::Subject<Engine::Unit> MissionBeginningQuestDone;
  Tavi::ChangedSubject inventoryChanged, levelChanged;

  // Of the storages that can grow: vehicles, tools and raw materials.
  int GetStorageLevel(ItemMainType mainType) const;
  void SetStorageLevel(ItemMainType mainType, int newLevel);
  int GetNextStorageLevel(ItemMainType mainType) const { return GetStorageLevel(mainType) + 1; }
  int GeStorageCapacity(ItemMainType mainType) const;
  int GetStorageUsage(ItemMainType mainType) const;

  // Things, then vehicles. Empty before the first answer.
  Inventory GetInventoryItems() const;
  std::shared_ptr<ItemModel> GetInventoryItemBySerial(int serial) const;
  Inventory GetInventoryItemByDesignID(int designId) const;
  int GetInventoryItemEquippedCount(const std::shared_ptr<const ItemDesign>& design) const;

  bool EnoughCraftSpace(int stationId) const;
  bool IsCraftable(int stationId, const Design::Craft::RecipeDesign& design) const;
};

}  // namespace Game
