// Crafting, the levels that allow it, and the room for what comes of it.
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
  float chargeRate;                        // as a part of the commission
};

struct RecipeDesign {
  explicit RecipeDesign(const TableRow& row);

  static constexpr int MaterialMax = 5, CostPriceMax = 2;
  DesignPtr<ItemDesign> productDesign() const { return DesignManager::Item::GetItemDesign(productItemId); }

  int Id;
  TypeDesign::ItemGrade recipeGrade;
  int level, productItemId, productTime, productCount, rewardExp;
  std::vector<ItemWithCountDesign> consumeDatas, commissions;
  TypeDesign::ItemMainType shortenPriceMainType;  // of finishing at once
  int shortenPriceValue;
  TypeDesign::ItemMainType mailPriceMainType;
  int mailPriceValue;
  TypeDesign::ItemMainType buyPriceType;
  int buyPriceValue;
};

// How a recipe goes for citizens whose level is so far from its own.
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
  int exp = 0;  // the next level begins here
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
bool ExistRecipeDesign(int id);
const std::vector<DesignPtr<RecipeDesign>>& GetRecipeDesigns();
// A gap that no row covers can't be crafted.
const ConditionDesign& GetCraftCondition(const RecipeDesign& recipe, int citizenLevel);
// In seconds, and in points, for so many crafts.
int GetFinalProductionTime(const RecipeDesign& recipe, int citizenLevel, int count);
int GetFinalRewardExp(const RecipeDesign& recipe, int citizenLevel, int count);

// What is paid for so many crafts: the commissions with the station's surcharge, and everything together with the
// materials. Without a station there is no surcharge.
struct Commission {
  int gold = 0, gem = 0;
};
Commission GetCommission(const RecipeDesign& recipe, const StationDesign* station, int count);
std::vector<ItemWithCountDesign> GetTotalPrice(const RecipeDesign& recipe, const StationDesign* station, int count);

}  // namespace DesignManager::Craft

namespace DesignManager::Citizen {

using namespace Design::Citizen;

Engine::Observable<Engine::Unit> Load();
// Whoever is past the last threshold keeps the last level.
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
