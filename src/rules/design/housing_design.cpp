/*
 * Builds the designs of land, buildings, furniture and houses from table rows and answers lookups
 * on them. Two shared holders, City and Interiors, keep the rows, and each has its own load, which
 * fills its tables one after the other. Order matters: furniture takes its name from the item
 * table, which must be there first, and shop goods for buildings point to buildings that are
 * already loaded.
 */
#include "rules/design/housing_design.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "core/config.h"
#include "engine/class_wide.h"
#include "engine/text_format.h"

namespace Game {

using Engine::Format;
using Engine::Observable;
using Engine::Unit;
using ItemMainType = TypeDesign::ItemMainType;
using AnimationType = TypeDesign::FurnitureAnimationType;

static const std::string& Root() { return Tavi::Config::Catalog::RemotePath; }

// ---------- land and buildings ----------

LandDesign::LandDesign(const TableRow& row)
    : Id(row.Int("land_id")),
      SizeId(row.Int("size_id")),
      DefaultBuildingId(row.Int("default_building_id")),
      Token_id(row.Int("token_id")),
      IsTradable(row.Int("sell_type") == 1),
      MaxFloor(row.Int("max_floor")),
      m_address(row.Text("land_address_string")) {}

// Translated at each call, unlike the furniture's names, which are fixed when their row is read.
std::string LandDesign::Address() const { return GetString(m_address); }

int LandDesign::GetSize() const {
  static constexpr int sizes[] = {64, 144, 256, 400, 1000};
  if (SizeId < 1 || SizeId > 5) throw std::out_of_range("there is no land of this size");
  // Sizes count from 1 and the array from 0, so SizeId 3 gives sizes[2], which is 256.
  return sizes[SizeId - 1];
}

// The icon path is put together while the table loads, so Root() must have its final value by
// then. TemplatePath reads it at each call.
BuildingDesign::BuildingDesign(const TableRow& row)
    : Id(row.Int("building_id")),
      SizeId(row.Int("size_id")),
      UseBillboard(row.Flag("use_advert")),
      IconPath(Root() + "/" + row.Text("building_icon") + ".png") {}

// The id names both the folder and the file, so building 12 ends in "/Building/12/12.json".
std::string BuildingDesign::TemplatePath() const {
  return Format("{0}/Building/{1}/{1}", Root(), Id) + TemplateExtension;
}

BuildingShopDesign::BuildingShopDesign(const TableRow& row)
    : Id(row.Int("id")),
      buildingDesign(DesignManager::Building::GetBuildingDesign(row.Int("building_id"))),
      price(ItemWithCountDesign::PriceOf(row)) {}

namespace DesignManager::Building {

struct City {
  DesignTable<LandDesign> lands;
  DesignTable<BuildingDesign> buildings;
  DesignTable<BuildingShopDesign> goods;
};
static City& Held() { return Engine::ClassWide<City>(); }

Observable<Unit> Load() {
  return LoadTable("land_position_data", Held().lands)
      .Then([] { return LoadTable("building_data", Held().buildings); })
      .Then([] { return LoadTable("building_shop_data", Held().goods); });
}

DesignPtr<LandDesign> GetLandDesign(int id) { return Held().lands.Get(id); }
DesignPtr<LandDesign> FindLandDesign(int id) { return Held().lands.Find(id); }
const std::vector<DesignPtr<LandDesign>>& GetLandDesigns() { return Held().lands.All(); }
// Find, not Get: BuildingShopDesign calls this while its table loads, and a row with an unknown
// building then holds null instead of making the whole load fail.
DesignPtr<BuildingDesign> GetBuildingDesign(int id) { return Held().buildings.Find(id); }
const std::vector<DesignPtr<BuildingShopDesign>>& GetBuildingShopDesigns() { return Held().goods.All(); }
DesignPtr<BuildingShopDesign> GetBuildingShopDesign(const DesignPtr<BuildingDesign>& buildingDesign) {
  if (!buildingDesign) return nullptr;  // not the goods whose building is unknown
  // Compares pointers, not ids, so a building design that was kept from before a reload matches no
  // goods.
  return Held().goods.First([&](auto& goods) { return goods.buildingDesign == buildingDesign; });
}

}  // namespace DesignManager::Building

// ---------- furniture ----------

static int Tiles(float metres) { return int(std::ceil(2 * metres)); }

// The sub type joins both columns: category 2 with sub type 3 becomes 23. Sizes are rounded up to
// whole tiles, so 1.2 metres give 2.4 and then 3 tiles. Members are initialised in the order of
// their declaration, so RealSize must stay declared before Size, and Id before Description.
FurnitureDesign::FurnitureDesign(const TableRow& row)
    : Id(row.Int("furniture_id")),
      MainType(row.Enum<TypeDesign::FurnitureCategoryMainType>("category_type")),
      SubType(TypeDesign::FurnitureCategorySubType(row.Int("category_type") * 10 + row.Int("category_sub_type"))),
      InstallType(row.Enum<TypeDesign::FurnitureInstallType>("install_type")),
      AnimationType(row.Enum<TypeDesign::FurnitureAnimationType>("animation_type")),
      RealSize{row.Float("size_x"), row.Float("size_y"), row.Float("size_z")},
      Size{Tiles(RealSize.x), Tiles(RealSize.y), Tiles(RealSize.z)},
      Description(GetString(Format("furniture_desc_{0}", Id))) {
  // This looks up the item by Id. If it throws below, LoadDesignCsv puts the table's name in front
  // of the message and the load fails.
  auto item = itemDesign();
  if (!item) throw std::runtime_error(Format("the furniture {0} is not in the table of items", Id));
  FurnitureName = GetString(item->Name);
}

static std::string FurnitureAnimation(const char* name) {
  return Format("{0}/Player/Animation/Default/Furniture/{1}.fbx", Root(), name);
}

std::string FurnitureDesign::GetEnterAnimationPath() const {
  // The member hides the alias of the same name, but before `::` only types and namespaces are
  // looked up, so the labels still name the enum.
  switch (AnimationType) {
    case AnimationType::JumpSit:
      return FurnitureAnimation("Interaction_chair_01_Start");
    case AnimationType::Walk:
      return FurnitureAnimation("Interaction_platform_01_Start");
    default:
      return "";
  }
}
// Walk has a clip for entering but none for leaving, so only JumpSit gives a path here.
std::string FurnitureDesign::GetExitAnimationPath() const {
  return AnimationType == AnimationType::JumpSit ? FurnitureAnimation("Interaction_chair_01_End") : "";
}
float FurnitureDesign::GetStartAnimationDuration() const { return AnimationType == AnimationType::JumpBed ? 0 : 0.5f; }
// The default also covers Walk, which has no exit clip, so a duration above 0 doesn't mean that
// there is a clip to play.
float FurnitureDesign::GetEndAnimationDuration() const {
  switch (AnimationType) {
    case AnimationType::JumpSit:
      return 1;
    case AnimationType::JumpBed:
      return 0;
    default:
      return 5;
  }
}

// The display column counts the other way round: 0 means on display, and so does an empty cell,
// since it reads as 0.
FurnitureShopDesign::FurnitureShopDesign(const TableRow& row)
    : Id(row.Int("id")),
      ItemId(row.Int("item_id")),
      Price(ItemWithCountDesign::PriceOf(row)),
      IsDisplay(row.Int("display_onoff") == 0) {}

DesignPtr<FurnitureDesign> FurnitureShopDesign::furnitureDesign() const {
  return DesignManager::GetFurnitureDesign(ItemId);
}

// ---------- houses ----------

HouseSizeDesign::HouseSizeDesign(const TableRow& row)
    : Id(row.Int("id")),
      XStartPosition(row.Int("x_start_position")),
      XEndPosition(row.Int("x_end_position")),
      YStartPosition(row.Int("y_start_position")),
      YEndPosition(row.Int("y_end_position")),
      DefaultXStart(row.Int("default_x_start_position")),
      DefaultXEnd(row.Int("default_x_end_position")),
      DefaultYStart(row.Int("default_y_start_position")),
      DefaultYEnd(row.Int("default_y_end_position")),
      FurnitureLimit(row.Int("furniture_limit")) {}

// Both ends belong to the area, so a start of 2 and an end of 5 cover four cells along that axis.
bool HouseSizeDesign::IsDefaultPosition(int xPosition, int yPosition) const {
  return DefaultXStart <= xPosition && xPosition <= DefaultXEnd && DefaultYStart <= yPosition &&
         yPosition <= DefaultYEnd;
}

// The prices keep ItemId at 0, as CombineItemCounts does for main types, so they compare equal to
// sums of the same currency and amount.
HouseExpansionDesign::HouseExpansionDesign(const TableRow& row)
    : Id(row.Int("id")),
      GroupType(row.Enum<TypeDesign::HouseGroupType>("group_id")),
      ExpansionCount(row.Int("expansion_count")),
      GoldPrice{ItemMainType::Gold, 0, row.Int("buy_gold_cost")},
      GemPrice{ItemMainType::Gem, 0, row.Int("buy_gem_cost")} {}

// Every type other than Gold gets the gem price, even None, so callers must choose between the two
// themselves.
const ItemWithCountDesign& HouseExpansionDesign::GetPrice(ItemMainType type) const {
  return type == ItemMainType::Gold ? GoldPrice : GemPrice;
}

namespace DesignManager {

namespace {

// The expansions are a plain list because they are looked up by group, not by id. Unlike in a
// DesignTable, a repeated id is not rejected there.
struct Interiors {
  DesignTable<FurnitureDesign> furniture;
  DesignTable<HouseSizeDesign> sizes;
  std::vector<DesignPtr<HouseExpansionDesign>> expansions;
  DesignTable<FurnitureShopDesign> goods;

  static Interiors& Current() { return Engine::ClassWide<Interiors>(); }
};

}  // namespace

Observable<Unit> LoadBuildingDesign() {
  auto& held = Interiors::Current();
  return LoadTable("furniture_data", held.furniture)
      .Then([&held] { return LoadTable("house_size_data", held.sizes); })
      .Then([&held] {
        // LoadTable empties its table itself, but LoadRows doesn't know the target. Without this,
        // a second load would append all rows again.
        held.expansions.clear();
        return LoadRows("house_expansion_data", [&held](const TableRow& row) {
          held.expansions.push_back(std::make_shared<const HouseExpansionDesign>(row));
        });
      })
      .Then([&held] { return LoadTable("furniture_shop_data", held.goods); });
}

DesignPtr<FurnitureDesign> GetFurnitureDesign(int furnitureId) {
  return Interiors::Current().furniture.Get(furnitureId);
}
DesignPtr<FurnitureDesign> FindFurnitureDesign(int furnitureId) {
  return Interiors::Current().furniture.Find(furnitureId);
}
// The group's number serves as the row's id, so the ids in house_size_data must follow the values
// of the enum.
DesignPtr<HouseSizeDesign> GetHouseSizeDesign(TypeDesign::HouseGroupType type) {
  return Interiors::Current().sizes.Get(int(type));
}

std::vector<DesignPtr<HouseExpansionDesign>> GetHouseExpansionDesign(TypeDesign::HouseGroupType type) {
  // A copy of the list, so filtering and sorting leave the loaded order alone. It copies pointers,
  // not designs. A group without rows gives an empty list, and rows with equal counts stay in
  // table order.
  auto rows = Interiors::Current().expansions;
  std::erase_if(rows, [=](auto& row) { return row->GroupType != type; });
  std::ranges::stable_sort(rows, {}, [](auto& row) { return row->ExpansionCount; });
  return rows;
}

const std::vector<DesignPtr<FurnitureShopDesign>>& GetFurnitureShopDesigns() {
  return Interiors::Current().goods.All();
}
DesignPtr<FurnitureShopDesign> GetFurnitureShopDesign(const DesignPtr<FurnitureDesign>& design) {
  auto& all = Interiors::Current().goods;
  // Furniture has the same id as its item, which is why ItemId can be compared with it. A null
  // design matches no offer, so the result is null too.
  auto isOffer = [&](auto& goods) { return design && goods.ItemId == design->Id; };
  // Two passes, so that an offer on display wins even if a hidden one comes earlier in the table.
  // Within a pass, the first row wins.
  auto shown = all.First([&](auto& goods) { return goods.IsDisplay && isOffer(goods); });
  return shown ? shown : all.First(isOffer);
}

}  // namespace DesignManager

}  // namespace Game
