// Land, the buildings on it, and what stands inside.
#pragma once
#include <string>
#include <vector>

#include "core/vector2_int.h"
#include "engine/maths.h"
#include "rules/design/item_design.h"

namespace Game {

struct LandDesign {
  explicit LandDesign(const TableRow& row);

  std::string Address() const;
  int Grade() const { return SizeId; }
  // In square metres. Throws if the size is unknown.
  int GetSize() const;

  int Id, SizeId, DefaultBuildingId, Token_id;
  bool IsTradable;
  int MaxFloor;
  std::string m_address;
};

struct BuildingDesign {
  explicit BuildingDesign(const TableRow& row);

  // A building only fits on land of the same grade.
  int Grade() const { return SizeId; }
  std::string TemplatePath() const;

  int Id, SizeId;
  bool UseBillboard;
  std::string IconPath;
};

struct BuildingShopDesign {
  explicit BuildingShopDesign(const TableRow& row);

  int Id;
  DesignPtr<BuildingDesign> buildingDesign;
  ItemWithCountDesign price;
};

// In tiles, which are half a metre wide.
struct FurnitureSize {
  int x = 0, y = 0, z = 0;
  bool operator==(const FurnitureSize&) const = default;
};

struct FurnitureDesign {
  explicit FurnitureDesign(const TableRow& row);

  DesignPtr<ItemDesign> itemDesign() const { return DesignManager::Item::GetItemDesign(Id); }
  // These paths are empty if the character needs no animation.
  std::string GetEnterAnimationPath() const;
  std::string GetExitAnimationPath() const;
  float GetStartAnimationDuration() const;
  float GetEndAnimationDuration() const;

  int Id;
  TypeDesign::FurnitureCategoryMainType MainType;
  TypeDesign::FurnitureCategorySubType SubType;
  TypeDesign::FurnitureInstallType InstallType;
  TypeDesign::FurnitureAnimationType AnimationType;
  Engine::Vector3 RealSize;
  FurnitureSize Size;
  std::string FurnitureName, Description;
};

struct FurnitureShopDesign {
  explicit FurnitureShopDesign(const TableRow& row);

  // Throws if the item isn't a piece of furniture.
  DesignPtr<FurnitureDesign> furnitureDesign() const;

  int Id, ItemId;
  ItemWithCountDesign Price;
  bool IsDisplay;
};

struct HouseSizeDesign {
  explicit HouseSizeDesign(const TableRow& row);

  // Whether every owner has this cell from the start.
  bool IsDefaultPosition(int xPosition, int yPosition) const;

  int Id;
  int XStartPosition, XEndPosition, YStartPosition, YEndPosition;  // all included
  int DefaultXStart, DefaultXEnd, DefaultYStart, DefaultYEnd;
  int FurnitureLimit;
};

// The price of a bought cell. It applies from the `ExpansionCount`-th bought cell on, up to where the next row begins.
struct HouseExpansionDesign {
  explicit HouseExpansionDesign(const TableRow& row);

  const ItemWithCountDesign& GetPrice(TypeDesign::ItemMainType type) const;

  int Id;
  TypeDesign::HouseGroupType GroupType;
  int ExpansionCount;
  ItemWithCountDesign GoldPrice, GemPrice;
};

namespace DesignManager::Building {

Engine::Observable<Engine::Unit> Load();
// Throws when there is no such land.
DesignPtr<LandDesign> GetLandDesign(int id);
DesignPtr<LandDesign> FindLandDesign(int id);
const std::vector<DesignPtr<LandDesign>>& GetLandDesigns();
DesignPtr<BuildingDesign> GetBuildingDesign(int id);
const std::vector<DesignPtr<BuildingShopDesign>>& GetBuildingShopDesigns();
DesignPtr<BuildingShopDesign> GetBuildingShopDesign(const DesignPtr<BuildingDesign>& buildingDesign);

}  // namespace DesignManager::Building

namespace DesignManager {

Engine::Observable<Engine::Unit> LoadBuildingDesign();
// These three throw when there is no such id or group.
DesignPtr<FurnitureDesign> GetFurnitureDesign(int furnitureId);
DesignPtr<HouseSizeDesign> GetHouseSizeDesign(TypeDesign::HouseGroupType type);
// Sorted by `ExpansionCount`.
std::vector<DesignPtr<HouseExpansionDesign>> GetHouseExpansionDesign(TypeDesign::HouseGroupType type);
// Null if there is no such furniture.
DesignPtr<FurnitureDesign> FindFurnitureDesign(int furnitureId);
const std::vector<DesignPtr<FurnitureShopDesign>>& GetFurnitureShopDesigns();
// The offer on display, or else a hidden one. Null if there is none.
DesignPtr<FurnitureShopDesign> GetFurnitureShopDesign(const DesignPtr<FurnitureDesign>& design);

}  // namespace DesignManager

}  // namespace Game
