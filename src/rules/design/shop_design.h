// Vehicles, and what the shop tower sells.
#pragma once
#include <string>
#include <vector>

#include "rules/design/appearance_design.h"

namespace Game {

enum class VehicleType { Board = 1, JetPack };

struct VehicleDesign {
  explicit VehicleDesign(const TableRow& row);

  DesignPtr<ItemDesign> itemDesign() const { return DesignManager::Item::GetItemDesign(Id); }
  std::string GetPath() const;
  std::string GetIconPath() const;
  // How fast the vehicle's tilt follows the slope of the ground.
  static constexpr float GetSlopeRotationSpeed() { return 10; }

  int Id;
  float Speed;
  VehicleType Type;
};

struct CostumeKioskGoodsDesign {
  DesignPtr<CharacterCostumeDesign> CostumeDesign;
  ItemWithCountDesign Price;
};

struct BeautyShopGoodsAppearanceDesign {
  int Id = 0;
  DesignPtr<CharacterAppearanceDesign> AppearanceDesign;
  ItemWithCountDesign Price;
};

struct BeautyShopGoodsColorDesign {
  int Id = 0;
  TypeDesign::AppearanceType Type{};
  Engine::Color Color;
  ItemWithCountDesign Price;
};

struct VehicleShopGoodsDesign {
  int Id = 0;
  DesignPtr<VehicleDesign> Design;
  ItemWithCountDesign Price;
};

namespace DesignManager {

Engine::Observable<Engine::Unit> LoadVehicle();
Engine::Observable<Engine::Unit> LoadZundTowerShop();

DesignPtr<VehicleDesign> GetVehicleDesign(int id);
const std::vector<DesignPtr<VehicleDesign>>& GetVehicleDesigns();

const std::vector<DesignPtr<CostumeKioskGoodsDesign>>& GetCostumeKioskDesigns(TypeDesign::KioskShopAreaType area);
DesignPtr<CostumeKioskGoodsDesign> GetCostumeKioskDesign(TypeDesign::KioskShopAreaType area,
                                                         const DesignPtr<CharacterCostumeDesign>& costumeDesign);
// All offers of this costume, whatever the kiosk: gold before gems, and lower prices first.
std::vector<DesignPtr<CostumeKioskGoodsDesign>> GetCostumeGoods(int costumeId);
const std::vector<DesignPtr<BeautyShopGoodsColorDesign>>& GetGoodsColors(TypeDesign::AppearanceType type);
DesignPtr<BeautyShopGoodsColorDesign> GetGoodsColor(TypeDesign::AppearanceType type, const Engine::Color& color);
// Each type may number its colours from the start.
DesignPtr<BeautyShopGoodsColorDesign> GetGoodsColor(TypeDesign::AppearanceType type, int id);

const std::vector<DesignPtr<BeautyShopGoodsAppearanceDesign>>& GetGoodsAppearances();
DesignPtr<BeautyShopGoodsAppearanceDesign> GetGoodsAppearance(
    const DesignPtr<CharacterAppearanceDesign>& appearanceDesign);
// Throws when there is no such id.
DesignPtr<BeautyShopGoodsAppearanceDesign> GetGoodsAppearance(int id);

const std::vector<DesignPtr<VehicleShopGoodsDesign>>& GetVehicleShopGoods();
DesignPtr<VehicleShopGoodsDesign> GetVehicleShopGoods(int id);

}  // namespace DesignManager

}  // namespace Game
