/*
 * Turns table rows into vehicles and the goods of the shops, and answers lookups on them. The
 * shops' load functions first empty their part of the shared Shops state and then fill it row by
 * row. They resolve ids to costume, appearance and vehicle designs as they go, so those tables
 * must be loaded earlier. The getters read the same state. They hand out shared pointers, which
 * outlive a reload, or references to the stored lists, which don't.
 */
#include "rules/design/shop_design.h"

#include <algorithm>
#include <utility>

#include "engine/class_wide.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using AppearanceType = TypeDesign::AppearanceType;

VehicleDesign::VehicleDesign(const TableRow& row)
    : Id(row.Int("id")), Speed(row.Float("speed")), Type(row.Enum<VehicleType>("vehicle_type")) {}

// The item is looked up by the vehicle's own Id at each call, so vehicles can be loaded before or
// after items. Without such an item the path is empty.
std::string VehicleDesign::GetPath() const {
  auto item = itemDesign();
  return item ? item->GetResourcePath() : "";
}
std::string VehicleDesign::GetIconPath() const {
  auto item = itemDesign();
  return item ? item->GetIconPath(0) : "";
}

namespace DesignManager {

namespace {

// One set of tables per ClassWide state. Kiosk goods are grouped by area and colours by the part
// of the looks that they change, since the getters ask for one group at a time.
struct Shops {
  DesignTable<VehicleDesign> vehicles;
  std::map<TypeDesign::KioskShopAreaType, std::vector<DesignPtr<CostumeKioskGoodsDesign>>> kiosks;
  DesignTable<BeautyShopGoodsAppearanceDesign> appearances;
  std::map<AppearanceType, std::vector<DesignPtr<BeautyShopGoodsColorDesign>>> colors;
  DesignTable<VehicleShopGoodsDesign> vehicleGoods;

  static Shops& Current() { return Engine::ClassWide<Shops>(); }
};

// The old goods go as soon as this is called, not when the first row arrives. That is why
// LoadZundTowerShop passes the function itself to Defer.
Observable<Unit> LoadKiosks() {
  Shops::Current().kiosks.clear();
  return LoadRows("costume_kiosk_data", [](const TableRow& row) {
    auto costume = GetCostumeDesign(row.Int("costume_id"));
    auto price = ItemWithCountDesign::PriceOf(row);
    // A row whose costume or price is unknown is dropped. GetCostumeGoods relies on this, as it
    // reads CostumeDesign->Id without a check for null.
    if (!costume || !Item::IsPriceKnown(price, "costume_kiosk_data")) return;
    Shops::Current().kiosks[row.Enum<TypeDesign::KioskShopAreaType>("area_id")].push_back(
        std::make_shared<const CostumeKioskGoodsDesign>(CostumeKioskGoodsDesign{costume, price}));
  });
}

Observable<Unit> LoadBeautyShop() {
  Shops::Current().appearances.Clear();
  Shops::Current().colors.clear();
  return LoadRows("beauty_shop_data", [](const TableRow& row) {
    int id = row.Int("id"), key = row.Int("key");
    auto price = ItemWithCountDesign::PriceOf(row);
    if (!Item::IsPriceKnown(price, "beauty_shop_data")) return;
    // The type decides what key means: for a colour it is the number of an AppearanceType,
    // otherwise the id of an appearance design. A colour row with key 2 thus lands in the list for
    // Hair.
    if (row.Enum<TypeDesign::BeautyShopGoodsType>("type") != TypeDesign::BeautyShopGoodsType::Color)
      return Shops::Current().appearances.Add(id, {id, GetCharacterAppearanceDesign(key), price});
    BeautyShopGoodsColorDesign goods{id, AppearanceType(key), ColorOfTable(row.Int("color")), price};
    Shops::Current().colors[goods.Type].push_back(std::make_shared<const BeautyShopGoodsColorDesign>(goods));
  });
}

Observable<Unit> LoadVehicleShop() {
  Shops::Current().vehicleGoods.Clear();
  return LoadRows("vehicle_shop_data", [](const TableRow& row) {
    int id = row.Int("id");
    auto price = ItemWithCountDesign::PriceOf(row);
    // The vehicle is resolved here and kept as a pointer, so a later reload of the vehicles
    // doesn't reach these goods until they are loaded again too.
    if (Item::IsPriceKnown(price, "vehicle_shop_data"))
      Shops::Current().vehicleGoods.Add(id, {id, GetVehicleDesign(row.Int("vehicle_id")), price});
  });
}

}  // namespace

Observable<Unit> LoadVehicle() { return LoadTable("vehicle_data", Shops::Current().vehicles); }
Observable<Unit> LoadZundTowerShop() {
  // The steps run one after the other, each clearing its own tables when its turn comes.
  return Observable<Unit>::Defer(LoadKiosks).Then(LoadBeautyShop).Then(LoadVehicleShop);
}

DesignPtr<VehicleDesign> GetVehicleDesign(int id) { return Shops::Current().vehicles.Find(id); }
const std::vector<DesignPtr<VehicleDesign>>& GetVehicleDesigns() { return Shops::Current().vehicles.All(); }

const std::vector<DesignPtr<CostumeKioskGoodsDesign>>& GetCostumeKioskDesigns(TypeDesign::KioskShopAreaType area) {
  // For an area without goods, operator[] adds an empty list, so the reference can be looped over.
  // It also means that a mere lookup can change the shared map.
  return Shops::Current().kiosks[area];
}
DesignPtr<CostumeKioskGoodsDesign> GetCostumeKioskDesign(TypeDesign::KioskShopAreaType area,
                                                         const DesignPtr<CharacterCostumeDesign>& costumeDesign) {
  for (auto& goods : GetCostumeKioskDesigns(area))
    if (goods->CostumeDesign == costumeDesign) return goods;
  return nullptr;
}

std::vector<DesignPtr<CostumeKioskGoodsDesign>> GetCostumeGoods(int costumeId) {
  std::vector<DesignPtr<CostumeKioskGoodsDesign>> offers;
  for (auto& [area, list] : Shops::Current().kiosks)
    for (auto& goods : list)
      if (goods->CostumeDesign->Id == costumeId) offers.push_back(goods);
  // Compares the currency first and the amount only within one currency: Gem 3, Gold 500, Gold 200
  // becomes Gold 200, Gold 500, Gem 3. Offers at an equal price come in no fixed order.
  std::ranges::sort(offers, {}, [](auto& goods) { return std::pair(goods->Price.ItemType, goods->Price.Count); });
  return offers;
}

const std::vector<DesignPtr<BeautyShopGoodsColorDesign>>& GetGoodsColors(AppearanceType type) {
  return Shops::Current().colors[type];
}
DesignPtr<BeautyShopGoodsColorDesign> GetGoodsColor(AppearanceType type, const Engine::Color& color) {
  // The search stays within the list of one type, and the first good that matches wins.
  for (auto& goods : GetGoodsColors(type))
    if (IsSameColor(goods->Color, color)) return goods;
  return nullptr;
}
DesignPtr<BeautyShopGoodsColorDesign> GetGoodsColor(AppearanceType type, int id) {
  for (auto& goods : GetGoodsColors(type))
    if (goods->Id == id) return goods;
  return nullptr;
}

const std::vector<DesignPtr<BeautyShopGoodsAppearanceDesign>>& GetGoodsAppearances() {
  return Shops::Current().appearances.All();
}
DesignPtr<BeautyShopGoodsAppearanceDesign> GetGoodsAppearance(
    const DesignPtr<CharacterAppearanceDesign>& appearanceDesign) {
  return Shops::Current().appearances.First([&](auto& goods) { return goods.AppearanceDesign == appearanceDesign; });
}
DesignPtr<BeautyShopGoodsAppearanceDesign> GetGoodsAppearance(int id) { return Shops::Current().appearances.Get(id); }

const std::vector<DesignPtr<VehicleShopGoodsDesign>>& GetVehicleShopGoods() {
  return Shops::Current().vehicleGoods.All();
}
DesignPtr<VehicleShopGoodsDesign> GetVehicleShopGoods(int id) { return Shops::Current().vehicleGoods.Find(id); }

}  // namespace DesignManager

}  // namespace Game
