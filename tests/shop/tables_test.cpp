// By the rules in the tables, players can get everything, and are never stuck.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/log.h"
#include "game/data/design/design_manager.h"
#include "rules/design/appearance_design.h"
#include "rules/design/craft_design.h"
#include "rules/design/shop_design.h"
#include "support/content.h"

using namespace Game;
using MainType = TypeDesign::ItemMainType;

namespace {

struct ShopTables : testing::Test {
  // The tables are loaded before a test body runs, so the tests can read the designs at once.
  ShopTables() { content.Await(DesignManager::Init()); }
  static auto& Recipes() { return DesignManager::Craft::GetRecipeDesigns(); }

  ContentApp content;
};

}  // namespace

TEST_F(ShopTables, EverythingCanBeMadeFromGoldAndFestivalTokens) {
  constexpr int gold = 101, token = 601901;
  std::set<int> had{gold, token};
  // Goes through the recipes until a whole pass adds nothing new, so their order in the table does
  // not matter. A recipe without materials counts at once. Only the kinds of materials matter
  // here, not their amounts.
  for (std::size_t before = 0; before != had.size();) {
    before = had.size();
    for (auto& recipe : Recipes())
      if (std::ranges::all_of(recipe->consumeDatas, [&](auto& material) { return had.contains(material.ItemId); }))
        had.insert(recipe->productItemId);
  }
  for (auto& recipe : Recipes()) EXPECT_TRUE(had.contains(recipe->productItemId)) << recipe->Id;
}

// Even on the first day and without any items, players can gather materials and turn them into gold.
TEST_F(ShopTables, APlayerWithNothingCanEarnGold) {
  constexpr int citizen = 1;
  // Open means that the recipe costs no commission, has the lowest grade and meets its condition
  // at citizen 1.
  auto isOpen = [](const Design::Craft::RecipeDesign& recipe) {
    return recipe.commissions.empty() && recipe.recipeGrade == TypeDesign::ItemGrade(0) &&
           DesignManager::Craft::GetCraftCondition(recipe, citizen).possible;
  };
  std::set<int> gathered;
  for (auto& recipe : Recipes())
    if (isOpen(*recipe) && recipe->consumeDatas.empty()) gathered.insert(recipe->productItemId);
  // Looks one step ahead only: the gold must come straight from gathered materials, or from none.
  EXPECT_TRUE(std::ranges::any_of(Recipes(), [&](auto& recipe) {
    return isOpen(*recipe) && recipe->productDesign()->Type.MainType == MainType::Gold &&
           std::ranges::all_of(recipe->consumeDatas,
                               [&](auto& material) { return gathered.contains(material.ItemId); });
  }));
}

// An order needs as much room as it has units, and each kind of item in the inventory takes one place.
TEST_F(ShopTables, EveryOrderCanBeCollected) {
  std::map<MainType, int> kinds;
  for (auto& item : DesignManager::Item::GetItemDesigns()) ++kinds[item->Type.MainType];
  for (auto& recipe : Recipes()) {
    auto type = recipe->productDesign()->Type.MainType;
    // A type without a design for level 1 has no limit to check.
    auto room = DesignManager::Inventory::GetSlotUpgradeDesignByMainTypeLevel(type, 1);
    // Assumes the worst case, a player who already has one of each kind. With 45 kinds and a
    // capacity of 50, an order could have 5 units at most.
    EXPECT_TRUE(!room || recipe->productCount + kinds[type] <= room->capacity) << recipe->Id;
    std::set<int> materials;
    for (auto& material : recipe->consumeDatas)
      EXPECT_TRUE(materials.insert(material.ItemId).second) << recipe->Id << " names a material twice";
  }
}

TEST_F(ShopTables, APieceOfClothingHasOnePriceOrIsMade) {
  // Counts the shop goods and recipes that lead to each costume. One that is sold in two areas, or
  // sold and also made, gets 2 and fails.
  std::map<int, int> ways;
  for (int area = 1; area <= 4; ++area)
    for (auto& goods : DesignManager::GetCostumeKioskDesigns(TypeDesign::KioskShopAreaType(area)))
      ++ways[goods->CostumeDesign->Id];
  for (auto& recipe : Recipes())
    if (recipe->productDesign()->Type.MainType == MainType::Costume) ++ways[recipe->productItemId];
  // A costume that nobody sells or makes is not in the map yet, so it reads as 0 and fails too.
  for (auto& costume : DesignManager::GetCostumeDesigns()) EXPECT_EQ(ways[costume->Id], 1) << costume->Id;
}

TEST_F(ShopTables, AWorkshopTakesGoldAndGemsOnly) {
  constexpr int cloth = 1, taxed = 2, count = 3;
  // Recipe and station are copies, so the changes below do not reach the tables that other tests
  // read.
  auto recipe = *DesignManager::Craft::GetRecipeDesign(cloth);
  recipe.commissions = {{MainType::Gold, 0, 20}, {MainType::Gem, 0, 7}, {MainType::Tools, 0, 5}};
  auto station = *DesignManager::Craft::GetStationDesign(taxed);
  Engine::Log::SetEnabled(false);
  auto price = DesignManager::Craft::GetCommission(recipe, &station, count);
  // With this charge type the station adds nothing, and the plain commission remains.
  station.chargeType = TypeDesign::CraftChargeType(9);
  auto untaxed = DesignManager::Craft::GetCommission(recipe, &station, count);
  Engine::Log::SetEnabled(true);
  // Three units cost 3 * 20 = 60 gold and 3 * 7 = 21 gems. The station adds 6 and 3, as a tenth
  // rounded up would. The 5 tools appear in neither sum.
  EXPECT_EQ(std::pair(price.gold, price.gem), std::pair(60 + 6, 21 + 3));
  EXPECT_EQ(std::pair(untaxed.gold, untaxed.gem), std::pair(60, 21));
}
