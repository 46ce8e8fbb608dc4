/*
 * Holds the table of items and works with prices that refer to it. A price is either an amount of
 * a main type or, when ItemType is None, an amount of the single item ItemId. Resolving, adding up
 * and checking prices all branch on this. The lookups share one table, which Load has to fill
 * first.
 */
#include "rules/design/item_design.h"

#include <algorithm>

#include "core/config.h"
#include "core/debugger.h"
#include "engine/class_wide.h"
#include "engine/text_format.h"

namespace Game {

using Engine::Format;
using ItemMainType = TypeDesign::ItemMainType;

// Name and Desc are translated while the table loads and keep that text afterwards. They are built
// from nameKey and descKey, which must therefore stay declared before them.
ItemDesign::ItemDesign(const TableRow& row)
    : Id(row.Int("id")),
      nameKey(row.Text("item_name_string")),
      Name(GetString(nameKey)),
      descKey(row.Text("item_desc_string")),
      Desc(GetString(descKey)),
      Type{row.Enum<ItemMainType>("item_main_type"), row.Int("item_sub_type")},
      Grade(row.Enum<TypeDesign::ItemGrade>("item_grade")),
      SellType(row.Enum<TypeDesign::ItemSellType>("item_sell_type")),
      SellPriceItemType(row.Enum<TypeDesign::SellPriceItemType>("sell_price_item_type")),
      SellPrice(row.Int("sell_price")),
      TradeType(row.Enum<TypeDesign::ItemTradeType>("item_trade_type")),
      StackType(row.Enum<TypeDesign::ItemStackType>("item_stack_type")),
      MaximumStack(row.Int("item_stack_value")),
      IconPaths{row.Text("item_icon"), row.Text("item_icon_1"), row.Text("item_icon_2")},
      ResourcePath(row.Text("item_resource")) {}

// An index outside 0 to 2 throws. A negative one does too, since the cast turns it into a huge
// number. An empty icon cell still gives a path, just without a file name before ".png".
std::string ItemDesign::GetIconPath(int index) const {
  return Tavi::Config::Catalog::RemotePath + "/" + IconPaths.at(std::size_t(index)) + ".png";
}
std::string ItemDesign::GetResourcePath() const {
  return Tavi::Config::Catalog::RemotePath + "/" + ResourcePath + TemplateExtension;
}

ItemWithCountDesign ItemWithCountDesign::PriceOf(const TableRow& row) {
  return {row.Enum<ItemMainType>("cost_item_type"), row.Int("cost_item_id"), row.Int("cost_price")};
}

// A main type is represented by its first item in the table, so the order of rows decides which
// one that is.
DesignPtr<ItemDesign> ItemWithCountDesign::itemDesign() const {
  if (ItemType != ItemMainType::None) return DesignManager::Item::GetItemFirstDesignByMainType(ItemType);
  // Asks first whether the item exists, because GetItemDesign logs an error for an unknown id, and
  // here null is an ordinary answer.
  return DesignManager::Item::ItemDesignContains(ItemId) ? DesignManager::Item::GetItemDesign(ItemId) : nullptr;
}

// For example, 100 gold, 2 of item 7 and 50 gold become 150 gold and 2 of item 7. Within each
// half, kinds keep the order in which they first appear.
std::vector<ItemWithCountDesign> ItemWithCountDesign::CombineItemCounts(
    const std::vector<ItemWithCountDesign>& prices) {
  std::vector<ItemWithCountDesign> byType, byItem;
  auto add = [](std::vector<ItemWithCountDesign>& sums, ItemWithCountDesign price) {
    auto same = [&](auto& sum) { return sum.ItemType == price.ItemType && sum.ItemId == price.ItemId; };
    auto found = std::ranges::find_if(sums, same);
    if (found == sums.end())
      sums.push_back(price);
    else
      found->Count += price.Count;
  };
  for (auto& price : prices) {
    if (price.ItemType != ItemMainType::None)
      add(byType, {price.ItemType, 0, price.Count});
    else
      add(byItem, price);
  }
  byType.insert(byType.end(), byItem.begin(), byItem.end());
  return byType;
}

std::string ItemTypeHelpers::GetMainTypeString(ItemMainType mainType) {
  // None passes, while Max is only the bound and throws.
  if (mainType < ItemMainType::None || mainType >= ItemMainType::Max)
    throw std::out_of_range("there is no such main type");
  return GetString(Format("ui_inventory_type_Icon_{0}", int(mainType)));
}

namespace DesignManager::Item {

struct Items {
  DesignTable<ItemDesign> table;
};
static DesignTable<ItemDesign>& Table() { return Engine::ClassWide<Items>().table; }

Engine::Observable<Engine::Unit> Load() { return LoadTable("item_data", Table()); }
bool ItemDesignContains(int id) { return Table().Find(id) != nullptr; }
const std::vector<DesignPtr<ItemDesign>>& GetItemDesigns() { return Table().All(); }

DesignPtr<ItemDesign> GetItemDesign(int id) {
  auto design = Table().Find(id);
  if (!design)
    Tavi::Debugger::Error(Tavi::LogCategory::Default, Format("GetItemDesign error! key is can't found! : {0}", id));
  return design;
}

DesignPtr<ItemDesign> GetItemFirstDesignByMainType(ItemMainType mainType) {
  return Table().First([=](const ItemDesign& design) { return design.Type.MainType == mainType; });
}

// Null also when the id exists but belongs to another main type.
DesignPtr<ItemDesign> GetItemFirstDesignByMainType(ItemMainType mainType, int id) {
  return Table().First([=](const ItemDesign& design) { return design.Type.MainType == mainType && design.Id == id; });
}

bool IsPriceKnown(const ItemWithCountDesign& price, const char* table) {
  // Any main type other than None counts as known without a look at the table. Only the ids of
  // single items are checked.
  if (price.ItemType != ItemMainType::None || ItemDesignContains(price.ItemId)) return true;
  Tavi::Debugger::Error(Tavi::LogCategory::Default,
                        Format("item design is not contain cost_item_id = {0} from {1}", price.ItemId, table));
  return false;
}

}  // namespace DesignManager::Item

}  // namespace Game
