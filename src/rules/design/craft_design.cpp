/*
 * Loads the tables for crafting, citizen levels and inventory upgrades, and works out from them
 * what a craft costs, how long it takes and what it yields. Crafting combines three sources: the
 * recipe gives the base numbers, the condition for the citizen's level scales time and experience,
 * and the station adds a surcharge to the commission. Each of the three areas has its own
 * class-wide tables and its own Load, which must finish before its lookups are used.
 */
#include "rules/design/craft_design.h"

#include <cmath>

#include "core/debugger.h"
#include "engine/class_wide.h"
#include "engine/text_format.h"
#include "rules/design/housing_design.h"
#include "rules/design/shop_design.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using ItemMainType = TypeDesign::ItemMainType;

namespace Design::Craft {

StationDesign::StationDesign(const TableRow& row)
    : Id(row.Int("id")),
      stationType(row.Enum<TypeDesign::CraftStationType>("station_type")),
      stationGrade(row.Enum<TypeDesign::ItemGrade>("station_grade")),
      chargeType(row.Enum<TypeDesign::CraftChargeType>("tax_target")),
      chargeRate(row.Float("tax_rate")) {}

RecipeDesign::RecipeDesign(const TableRow& row)
    : Id(row.Int("id")),
      recipeGrade(row.Enum<TypeDesign::ItemGrade>("recipe_grade")),
      level(row.Int("recipe_level")),
      productItemId(row.Int("product_item")),
      productTime(row.Int("product_time")),
      productCount(row.Int("product_count")),
      rewardExp(row.Int("reward_exp")),
      shortenPriceMainType(row.Enum<ItemMainType>("shorten_price_type")),
      shortenPriceValue(row.Int("shorten_price_value")),
      mailPriceMainType(row.Enum<ItemMainType>("mail_price_type")),
      mailPriceValue(row.Int("mail_price_value")),
      buyPriceType(row.Enum<ItemMainType>("buy_price_type")),
      buyPriceValue(row.Int("buy_price_value")) {
  for (int i = 1; i <= MaterialMax; ++i) {
    auto number = std::to_string(i);
    ItemWithCountDesign material{ItemMainType::None, row.Int("material_id_" + number),
                                 row.Int("material_count_" + number)};
    // Only entries that pass Validate are kept, so the list can be shorter than MaterialMax, and a
    // position in it doesn't tell which column the entry came from.
    if (material.Validate()) consumeDatas.push_back(material);
  }
  for (int i = 1; i <= CostPriceMax; ++i) {
    auto number = std::to_string(i);
    // A price is given by its type and has the item id 0, while a material above has an id and the
    // type None.
    ItemWithCountDesign price{row.Enum<ItemMainType>("cost_price_type_" + number), 0,
                              row.Int("cost_price_value_" + number)};
    if (price.Validate()) commissions.push_back(price);
  }
}

}  // namespace Design::Craft

Design::Inventory::SlotUpgradeDesign::SlotUpgradeDesign(const TableRow& row)
    : Id(row.Int("id")),
      mainType(row.Enum<ItemMainType>("inventory_item_type")),
      upgradeLevel(row.Int("inventory_upgrade_level")),
      capacity(row.Int("inventory_slot_value")),
      price(ItemWithCountDesign::PriceOf(row)) {}

// ---------- crafting ----------

namespace DesignManager::Craft {

struct Tables {
  DesignTable<StationDesign> stations;
  DesignTable<RecipeDesign> recipes;
  // Kept in table order, because the first condition that fits is the one that counts.
  std::vector<ConditionDesign> conditions;
};
static Tables& Held() { return Engine::ClassWide<Tables>(); }

static Observable<Unit> LoadCondition() {
  // Load passes this function to Then without calling it, so the old conditions are dropped only
  // after stations and recipes have been loaded.
  Held().conditions.clear();
  return LoadRows("craft_condition_data", [](const TableRow& row) {
    Held().conditions.push_back({row.Enum<TypeDesign::CraftCondition>("condition_type"), row.Flag("product_allow"),
                                 row.Int("level_gap_min"), row.Int("level_gap_max"), row.Float("time_ratio"),
                                 row.Float("exp_ratio")});
  });
}

Observable<Unit> Load() {
  return LoadTable("craft_station_data", Held().stations)
      .Then([] { return LoadTable("craft_recipe_data", Held().recipes); })
      .Then(LoadCondition);
}

DesignPtr<StationDesign> GetStationDesign(int id) { return Held().stations.Get(id); }
DesignPtr<RecipeDesign> GetRecipeDesign(int id) { return Held().recipes.Get(id); }
const std::vector<DesignPtr<RecipeDesign>>& GetRecipeDesigns() { return Held().recipes.All(); }

// A product counts only if the item table knows it and, for costumes, vehicles and furniture, the
// table for that kind does too. Those tables therefore have to be loaded before the answer means
// anything.
bool CanBeCollected(int recipeId) {
  auto recipe = Held().recipes.Find(recipeId);
  // Has to come first, since the item's design is dereferenced below.
  if (!recipe || !Item::ItemDesignContains(recipe->productItemId)) return false;
  int product = recipe->productItemId;
  switch (recipe->productDesign()->Type.MainType) {
    case ItemMainType::Costume:
      return GetCostumeDesign(product) != nullptr;
    case ItemMainType::Vehicle:
      return GetVehicleDesign(product) != nullptr;
    case ItemMainType::Furniture:
    case ItemMainType::WallAndFloor:
      return FindFurnitureDesign(product) != nullptr;
    default:
      return true;
  }
}

// The result may point into the list of conditions, so it must not be kept across a reload.
const ConditionDesign& GetCraftCondition(const RecipeDesign& recipe, int citizenLevel) {
  // Static, so that the reference to it stays valid after the return.
  static const ConditionDesign uncovered;
  // Positive when the citizen is above the recipe's level. Level 7 with a recipe of level 5 gives
  // 2, which fits a condition from 0 to 3. Both bounds are included, and where conditions overlap,
  // the earlier row wins.
  int gap = citizenLevel - recipe.level;
  for (auto& condition : Held().conditions)
    if (condition.levelBoundaryMin <= gap && gap <= condition.levelBoundaryMax) return condition;
  return uncovered;
}

// Rounds up before it multiplies, so that ten crafts take exactly ten times as long as one.
int GetFinalProductionTime(const RecipeDesign& recipe, int citizenLevel, int count) {
  float ratio = GetCraftCondition(recipe, citizenLevel).productTimeMultiflier;
  // A ratio of 0.75 and a time of 10 give 7.5, rounded up to 8, so ten crafts take 80 and not 75.
  return int(std::ceil(ratio * float(recipe.productTime))) * count;
}

int GetFinalRewardExp(const RecipeDesign& recipe, int citizenLevel, int count) {
  float ratio = GetCraftCondition(recipe, citizenLevel).rewardExpMultiflier;
  // Rounded for each craft, like the time: a ratio of 0.5 on 5 points gives 3, and four crafts
  // give 12.
  return int(std::ceil(ratio * float(recipe.rewardExp))) * count;
}

Commission GetCommission(const RecipeDesign& recipe, const StationDesign* station, int count) {
  using enum TypeDesign::CraftChargeType;
  // Reports a type that can't be handled and lets the calculation go on without it. A missing
  // station is logged as 0.
  auto skip = [&](const char* message, int type) {
    Tavi::Debugger::Error(Tavi::LogCategory::Default,
                          Engine::Format(message, type, recipe.Id, station ? station->Id : 0));
  };
  Commission sum;
  for (auto& price : recipe.commissions) {
    if (price.ItemType == ItemMainType::Gold)
      sum.gold += price.Count * count;
    else if (price.ItemType == ItemMainType::Gem)
      sum.gem += price.Count * count;
    else
      skip("Undefined Price Type : priceType = {0}, Recipe id = {1}, stationid = {2}", int(price.ItemType));
  }
  // Without a station there is no surcharge, just the recipe's own commission.
  if (!station) return sum;
  // Rounds up once for the whole order, unlike time and experience. At a rate of 0.05, ten crafts
  // for 3 gold each come to 30 and a surcharge of 2, while ten single orders would pay 1 each.
  auto surcharge = [&](int total) { return int(std::ceil(station->chargeRate * float(total))); };
  auto type = station->chargeType;
  // The first charge type stands for gold and the second for gems, whatever the order of the
  // prices in the recipe.
  if (type == All || type == CostPirceId_01) sum.gold += surcharge(sum.gold);
  if (type == All || type == CostPirceId_02) sum.gem += surcharge(sum.gem);
  // Depends on the order of the enum: values from NotUse to CostPirceId_02 are accepted without a
  // message.
  if (type < NotUse || type > CostPirceId_02)
    skip("Undefined charge target : chargeType = {0}, Recipe id = {1}, stationid = {2}", int(type));
  return sum;
}

std::vector<ItemWithCountDesign> GetTotalPrice(const RecipeDesign& recipe, const StationDesign* station, int count) {
  auto commission = GetCommission(recipe, station, count);
  // Gold and gems always take the first two places, even with a count of 0, and the materials
  // follow. The surcharge is already included here and doesn't touch the materials.
  std::vector<ItemWithCountDesign> prices{{ItemMainType::Gold, 0, commission.gold},
                                          {ItemMainType::Gem, 0, commission.gem}};
  for (auto& material : recipe.consumeDatas) prices.push_back({{}, material.ItemId, material.Count * count});
  return prices;
}

}  // namespace DesignManager::Craft

// ---------- citizens ----------

namespace DesignManager::Citizen {

struct Tables {
  DesignTable<LevelDesign> levels;
};
static DesignTable<LevelDesign>& Levels() { return Engine::ClassWide<Tables>().levels; }

Observable<Unit> Load() {
  return Observable<Unit>::Defer([] {
    // Inside Defer, so the levels are emptied when the load really starts and not when Load is
    // called.
    Levels().Clear();
    return LoadRows("citizen_level_data", [](const TableRow& row) {
      int level = row.Int("level");
      Levels().Add(level, {level, row.Int("exp"), row.Enum<TypeDesign::ItemGrade>("unlock_craft_grade"),
                           row.Int("simul_craft_count")});
    });
  });
}

DesignPtr<LevelDesign> GetLevelDesignByExp(int exp) {
  // A level's `exp` is the total at which it ends. If level 1 has 100 and level 2 has 300, then 99
  // points are level 1 and 100 are level 2. This needs the levels in rising order.
  if (auto level = Levels().First([=](const LevelDesign& design) { return design.exp > exp; })) return level;
  // Beyond the last threshold a citizen stays at the last level. An empty table gives a default
  // level, so the result is never null.
  return Levels().All().empty() ? std::make_shared<const LevelDesign>() : Levels().All().back();
}

}  // namespace DesignManager::Citizen

// ---------- inventory ----------

namespace DesignManager::Inventory {

struct Tables {
  DesignTable<SlotUpgradeDesign> upgrades;
};
static DesignTable<SlotUpgradeDesign>& Upgrades() { return Engine::ClassWide<Tables>().upgrades; }

Observable<Unit> Load() { return LoadTable("inventory_slot_upgrade_data", Upgrades()); }
DesignPtr<SlotUpgradeDesign> GetSlotUpgrade(int id) { return Upgrades().Get(id); }

// Null when this type has no such level, as after the last upgrade, while GetSlotUpgrade expects
// an id that exists.
DesignPtr<SlotUpgradeDesign> GetSlotUpgradeDesignByMainTypeLevel(ItemMainType mainType, int level) {
  return Upgrades().First(
      [=](const SlotUpgradeDesign& design) { return design.mainType == mainType && design.upgradeLevel == level; });
}

}  // namespace DesignManager::Inventory

}  // namespace Game
