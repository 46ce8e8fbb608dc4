#pragma once
#include <array>
#include <string>
#include <vector>

#include "rules/design/design_table.h"
#include "rules/design/type_design.h"

namespace Game {

// The file extension of templates, which are trees of objects that are placed as a whole.
inline constexpr const char* TemplateExtension = ".json";

struct ItemTypeDesign {
  TypeDesign::ItemMainType MainType;
  int SubType;  // depends on the main type: a costume's slot, a tool's use, or which purse a currency belongs to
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

// An amount of a main type, as in "100 gold", or of a single item.
struct ItemWithCountDesign {
  TypeDesign::ItemMainType ItemType = TypeDesign::ItemMainType::None;
  int ItemId = 0, Count = 0;

  // Reads the columns in which every table states its prices.
  static ItemWithCountDesign PriceOf(const TableRow& row);

  DesignPtr<ItemDesign> itemDesign() const;
  bool Validate() const { return int(ItemType) > 0 || ItemId > 0; }
  // Adds up the amounts of the same kind. The result begins with main types, and ends with single items.
  static std::vector<ItemWithCountDesign> CombineItemCounts(const std::vector<ItemWithCountDesign>& prices);

  bool operator==(const ItemWithCountDesign&) const = default;
};

struct ItemTypeHelpers {
  static std::string GetMainTypeString(TypeDesign::ItemMainType mainType);
};

namespace DesignManager::Item {

Engine::Observable<Engine::Unit> Load();
bool ItemDesignContains(int id);
// Null for an unknown id, which is logged.
DesignPtr<ItemDesign> GetItemDesign(int id);
DesignPtr<ItemDesign> GetItemFirstDesignByMainType(TypeDesign::ItemMainType mainType);
DesignPtr<ItemDesign> GetItemFirstDesignByMainType(TypeDesign::ItemMainType mainType, int id);
const std::vector<DesignPtr<ItemDesign>>& GetItemDesigns();

// Whether the currency or item of the price exists. If not, logs this with the table's name.
bool IsPriceKnown(const ItemWithCountDesign& price, const char* table);

}  // namespace DesignManager::Item

}  // namespace Game
