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

// Everything that belongs to the player. The server's first answer fills it, then the features keep it up to date.
class ModelManager : public Tavi::PersistentSingleton<ModelManager> {
 public:
  using ItemMainType = TypeDesign::ItemMainType;
  using Inventory = std::vector<std::shared_ptr<ItemModel>>;

  ModelManager();
  ~ModelManager() override;

  // Throws if it has succeeded before.
  void Init(const Packet::UserInfoServer& packet, int userIndex);
  bool IsInitialized() const;

  // These throw before the first answer.
  UserModel& GetUserModel() const;
  // For the player's character, which may exist for a frame longer than this manager when the game restarts.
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
  // Null if all of them were done before the player signed in. If the last one is done later, the list is empty.
  BeginningQuestStorageModel* BeginningQuests() const;

 private:
  struct PlayerData;
  struct Companions;
  std::unique_ptr<PlayerData> data;
  std::unique_ptr<Companions> companions;  // these exist from the start
  PlayerData& Data() const;

 public:
  LandStorageModel& Lands;
  InteractionIconModel& InteractionIcons;
  FavoritesRepository& Favorites;
  CBTEventModel& CBTEvent;
  // Fire when the player has bought something in a shop, or has been rewarded for a quest.
  Engine::Subject<TypeDesign::QuestMissionParam> MissionShopUse;
  Engine::Subject<Engine::Unit> MissionBeginningQuestDone;
  Tavi::ChangedSubject inventoryChanged, levelChanged;

  // For the storages that can grow: vehicles, tools and raw materials.
  int GetStorageLevel(ItemMainType mainType) const;
  void SetStorageLevel(ItemMainType mainType, int newLevel);
  int GetNextStorageLevel(ItemMainType mainType) const { return GetStorageLevel(mainType) + 1; }
  int GeStorageCapacity(ItemMainType mainType) const;
  int GetStorageUsage(ItemMainType mainType) const;

  // Items, then vehicles. Empty before the first answer.
  Inventory GetInventoryItems() const;
  std::shared_ptr<ItemModel> GetInventoryItemBySerial(int serial) const;
  Inventory GetInventoryItemByDesignID(int designId) const;
  int GetInventoryItemEquippedCount(const std::shared_ptr<const ItemDesign>& design) const;

  bool EnoughCraftSpace(int stationId) const;
  bool IsCraftable(int stationId, const Design::Craft::RecipeDesign& design) const;
};

}  // namespace Game
