/*
 * Joins the loaders of the design tables into one observable, which starts the first of them only
 * when somebody subscribes.
 */
#include "rules/design/tables.h"

#include "engine/class_wide.h"
#include "rules/design/appearance_design.h"
#include "rules/design/banned_words.h"
#include "rules/design/basketball_design.h"
#include "rules/design/client_config.h"
#include "rules/design/craft_design.h"
#include "rules/design/housing_design.h"
#include "rules/design/shop_design.h"
#include "rules/design/tutorial_design.h"

namespace Game::DesignManager {

using Engine::Observable;
using Engine::Unit;

Observable<Unit> LoadTables() {
  auto chain = Observable<Unit>::Defer(LoadClientConfig);
  // The order matters: vehicles come before the shops that refer to them, and items before
  // LoadTutorial, whose quests look up their rewards.
  for (auto* step : {LoadBasketBall, LoadCharacterAppearancePresets, Item::Load, Building::Load, LoadBuildingDesign,
                     LoadVehicle, LoadZundTowerShop, LoadCharacterStat, LoadTutorial, LoadSocial, LoadNavigation,
                     LoadBannedWords, Inventory::Load, Craft::Load, Citizen::Load, LoadCBTEvent})
    chain = chain.Then(step);
  return chain;
}

}  // namespace Game::DesignManager
