#pragma once
#include <array>
#include <string>
#include <vector>

#include "rules/design/design_table.h"
#include "rules/design/type_design.h"

namespace Game {

// What files call a template: a tree of objects that is placed as a whole.
inline constexpr const char* TemplateExtension = ".json";

struct ItemTypeDesign {
  TypeDesign::ItemMainType MainType;
  int SubType;  // by the main type: a costume's place on the body, a tool's use, a currency's purse
};

struct ItemDesign {
  explicit ItemDesign(const TableRow& row);

  static constexpr int IconTypeMax = 3;
  std::string GetIconPath(int index) const;
  std::string GetResourcePath() const;

  int Id;
  std::string nameKey, Name, descKey, Desc;
  ItemTypeDesign Type;
  TypeDesign::ItemGrade Grade;
  TypeDesign::ItemSellType SellType;
  TypeDesign::SellPriceItemType SellPriceItemType;
  int SellPrice;
  TypeDesign::ItemTradeType TradeType;
  TypeDesign::ItemStackType StackType;
  int MaximumStack;
  std::array<std::string, IconTypeMax> IconPaths;
  std::string ResourcePath;
};

// An amount: of a main type as a whole ("100 gold"), or of one item.
struct ItemWithCountDesign {
  TypeDesign::ItemMainType ItemType = TypeDesign::ItemMainType::None;
  int ItemId = 0, Count = 0;

  // The columns in which every table states its prices.
  static ItemWithCountDesign PriceOf(const TableRow& row);

  DesignPtr<ItemDesign> itemDesign() const;
  bool Validate() const { return int(ItemType) > 0 || ItemId > 0; }
  // One sum for each main type, then one for each item, in the order in which they come up.
  static std::vector<ItemWithCountDesign> CombineItemCounts(const std::vector<ItemWithCountDesign>& prices);

  bool operator==(const ItemWithCountDesign&) const = default;
};

struct ItemTypeHelpers {
  static std::string GetMainTypeString(TypeDesign::ItemMainType mainType);
};

namespace DesignManager::Item {

Engine::Observable<Engine::Unit> Load();
bool ItemDesignContains(int id);
// Logs an id that the table lacks.
DesignPtr<ItemDesign> GetItemDesign(int id);
DesignPtr<ItemDesign> GetItemFirstDesignByMainType(TypeDesign::ItemMainType mainType);
DesignPtr<ItemDesign> GetItemFirstDesignByMainType(TypeDesign::ItemMainType mainType, int id);
const std::vector<DesignPtr<ItemDesign>>& GetItemDesigns();

// Whether a row's price can be paid; the table's name is for the log.
bool IsPriceKnown(const ItemWithCountDesign& price, const char* table);

}  // namespace DesignManager::Item

}  // namespace Game
