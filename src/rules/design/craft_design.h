// Crafting, the citizen levels that it needs, and the size of the inventory.
#pragma once
#include <string>
#include <vector>

#include "rules/design/item_design.h"

namespace Game {

namespace Design::Craft {

struct StationDesign {
  explicit StationDesign(const TableRow& row);

  int Id;
  TypeDesign::CraftStationType stationType;
  TypeDesign::ItemGrade stationGrade;      // the highest grade it can make
  TypeDesign::CraftChargeType chargeType;  // which commissions it taxes
  float chargeRate;                        // the share of these commissions that is added
};

struct RecipeDesign {
  explicit RecipeDesign(const TableRow& row);

  static constexpr int MaterialMax = 5, CostPriceMax = 2;
  DesignPtr<ItemDesign> productDesign() const { return DesignManager::Item::GetItemDesign(productItemId); }

  int Id;
  TypeDesign::ItemGrade recipeGrade;
  int level, productItemId, productTime, productCount, rewardExp;
  std::vector<ItemWithCountDesign> consumeDatas, commissions;
  TypeDesign::ItemMainType shortenPriceMainType;  // for finishing a craft at once
  int shortenPriceValue;
  TypeDesign::ItemMainType mailPriceMainType;
  int mailPriceValue;
  TypeDesign::ItemMainType buyPriceType;
  int buyPriceValue;
};

// How a recipe works out for citizens whose level minus the recipe's level lies between the two boundaries.
struct ConditionDesign {
  TypeDesign::CraftCondition condition{};
  bool possible = false;
  int levelBoundaryMin = 0, levelBoundaryMax = 0;  // both included
  float productTimeMultiflier = 1, rewardExpMultiflier = 1;
};

}  // namespace Design::Craft

namespace Design::Citizen {

struct LevelDesign {
  int level = 0;
  int exp = 0;  // at this much experience, the next level begins
  TypeDesign::ItemGrade unlockCraftGrade{};
  int simulCraftCount = 0;
};

}  // namespace Design::Citizen

namespace Design::Inventory {

struct SlotUpgradeDesign {
  explicit SlotUpgradeDesign(const TableRow& row);

  int Id;
  TypeDesign::ItemMainType mainType;
  int upgradeLevel, capacity;
  ItemWithCountDesign price;
};

}  // namespace Design::Inventory

namespace DesignManager::Craft {

using namespace Design::Craft;

Engine::Observable<Engine::Unit> Load();
// These two throw when there is no such id.
DesignPtr<StationDesign> GetStationDesign(int id);
DesignPtr<RecipeDesign> GetRecipeDesign(int id);
// Whether the tables have the recipe and its product. They may lack a product that is new or was removed.
bool CanBeCollected(int recipeId);
const std::vector<DesignPtr<RecipeDesign>>& GetRecipeDesigns();
// If no row covers the difference between the levels, the recipe can't be crafted.
const ConditionDesign& GetCraftCondition(const RecipeDesign& recipe, int citizenLevel);
// The time in seconds, or the experience, for crafting the recipe `count` times.
int GetFinalProductionTime(const RecipeDesign& recipe, int citizenLevel, int count);
int GetFinalRewardExp(const RecipeDesign& recipe, int citizenLevel, int count);

// What crafting a recipe `count` times costs: the commission in money, or everything together with the materials. With
// a station, the commission includes its surcharge.
struct Commission {
  int gold = 0, gem = 0;
};
Commission GetCommission(const RecipeDesign& recipe, const StationDesign* station, int count);
std::vector<ItemWithCountDesign> GetTotalPrice(const RecipeDesign& recipe, const StationDesign* station, int count);

}  // namespace DesignManager::Craft

namespace DesignManager::Citizen {

using namespace Design::Citizen;

Engine::Observable<Engine::Unit> Load();
// A citizen beyond the last level's experience stays at that level.
DesignPtr<LevelDesign> GetLevelDesignByExp(int exp);

}  // namespace DesignManager::Citizen

namespace DesignManager::Inventory {

using namespace Design::Inventory;

Engine::Observable<Engine::Unit> Load();
DesignPtr<SlotUpgradeDesign> GetSlotUpgrade(int id);
DesignPtr<SlotUpgradeDesign> GetSlotUpgradeDesignByMainTypeLevel(TypeDesign::ItemMainType mainType, int level);
inline bool ExistSlotUpgradeDesignByMainTypeLevel(TypeDesign::ItemMainType mainType, int level) {
  return GetSlotUpgradeDesignByMainTypeLevel(mainType, level) != nullptr;
}

}  // namespace DesignManager::Inventory

}  // namespace Game
