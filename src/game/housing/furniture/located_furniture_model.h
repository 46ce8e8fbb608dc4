#pragma once
#include <memory>
#include <vector>

#include "core/changed_subject.h"
#include "engine/maths.h"
#include "game/data/model/furniture_storage_model.h"

namespace Packet {
struct FurniturePosInfo;
}

namespace Game {

// A position on the grid for furniture, in steps of half a metre.
struct TilePosition {
  int x = 0, y = 0, z = 0;
  bool operator==(const TilePosition&) const = default;

  Engine::Vector3 ToWorld() const { return Engine::Vector3(float(x), float(y), float(z)) * 0.5f; }
  static TilePosition Nearest(const Engine::Vector3& world);
};

struct FurnitureLocation {
  TilePosition tilePosition;
  int direction = 0;   // TypeDesign::FurnitureDirection: eighths of a turn
  int wallNormal = 0;  // TypeDesign::FurnitureWallNormal: the side of the room that it hangs on
  bool operator==(const FurnitureLocation&) const = default;

  FurnitureLocation() = default;
  FurnitureLocation(TilePosition tilePosition, int direction, int wallNormal)
      : tilePosition(tilePosition), direction(direction), wallNormal(wallNormal) {}
  explicit FurnitureLocation(const Packet::FurniturePosInfo& info);
};

// A piece of furniture at its place in a room.
class LocatedFurnitureModel {
 public:
  using Furniture = std::shared_ptr<FurnitureModel>;

  LocatedFurnitureModel(Furniture furnitureModel, const FurnitureLocation& location)
      : furnitureModel(std::move(furnitureModel)), location(location) {}
  // Null if the tables don't have this furniture, which is also logged.
  static std::shared_ptr<LocatedFurnitureModel> Read(const Packet::FurniturePosInfo& info);
  Packet::FurniturePosInfo Write() const;

  const FurnitureLocation& Location() const { return location; }
  void Set(const FurnitureLocation& value);
  void SetPosition(TilePosition value) { Set({value, location.direction, location.wallNormal}); }
  void AddDirection(int add);

  Engine::Vector3 position() const { return location.tilePosition.ToWorld(); }
  Engine::Quaternion rotation() const;

  static int GetNormalToWallDirection(const Engine::Vector3& normal);
  static Engine::Vector3 WallDriectionToNormal(int wallNormal);

  const Furniture furnitureModel;
  Tavi::ChangedSubject changed;

 private:
  FurnitureLocation location;
};

using LocatedFurnitures = std::vector<std::shared_ptr<LocatedFurnitureModel>>;

}  // namespace Game
