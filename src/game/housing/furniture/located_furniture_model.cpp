/*
 * Converts a piece's location between packets, the half-metre grid and the world. Read and Write
 * are each other's counterpart and must agree on how direction and wall share one number. Changes
 * go through Set, which tells subscribers, and rotation derives the pose from the direction and
 * the wall.
 */
#include "game/housing/furniture/located_furniture_model.h"

#include <array>

#include "core/constant.h"
#include "core/debugger.h"
#include "engine/text_format.h"
#include "net/schema/types.h"

namespace Game {

using Engine::Quaternion;
using Engine::Vector3;

// World units are doubled and rounded: 1.3 m becomes 2.6 and then 3, which stands for 1.5 m.
TilePosition TilePosition::Nearest(const Vector3& world) {
  return {Engine::RoundToInt(2 * world.x), Engine::RoundToInt(2 * world.y), Engine::RoundToInt(2 * world.z)};
}

// ---------- positions in packets ----------

static constexpr int directionsPerNormal = 10;

// The tens hold the wall and the units the direction: 32 is wall 3, direction 2.
FurnitureLocation::FurnitureLocation(const Packet::FurniturePosInfo& info)
    : tilePosition{info.PosX(), info.PosY(), info.PosZ()},
      direction(info.Direction() % directionsPerNormal),
      wallNormal(info.Direction() / directionsPerNormal) {}

std::shared_ptr<LocatedFurnitureModel> LocatedFurnitureModel::Read(const Packet::FurniturePosInfo& info) {
  auto design = DesignManager::FindFurnitureDesign(info.FurnitureIndex());
  if (!design) {
    Tavi::Debugger::Error(Tavi::LogCategory::Default,
                          Engine::Format("furniture_data lacks {0}, which stands in this room", info.FurnitureIndex()));
    return nullptr;
  }
  return std::make_shared<LocatedFurnitureModel>(
      std::make_shared<FurnitureModel>(design, info.FurnitureSerialIndex(), 1), FurnitureLocation(info));
}

Packet::FurniturePosInfo LocatedFurnitureModel::Write() const {
  auto [x, y, z] = location.tilePosition;
  // Each coordinate has to fit into eight bits, which allows -128 to 127, or -64 m to 63.5 m.
  return {furnitureModel->furnitureDesign->Id,
          furnitureModel->Serial,
          std::int8_t(x),
          std::int8_t(y),
          std::int8_t(z),
          std::int8_t(location.wallNormal * directionsPerNormal + location.direction)};
}

// ---------- where it stands ----------

void LocatedFurnitureModel::Set(const FurnitureLocation& value) {
  location = value;
  changed.OnNext();
}

void LocatedFurnitureModel::AddDirection(int add) {
  constexpr int directions = 8;
  // The remainder of a negative number is negative in C++, so 8 is added before the second
  // remainder: direction 1 turned by -3 gives -2, then 6.
  int turned = (location.direction + add) % directions;
  Set({location.tilePosition, (turned + directions) % directions, location.wallNormal});
}

// The model of a piece that hangs on a wall lies on its back: its top points out of the wall, and its front upwards.
Quaternion LocatedFurnitureModel::rotation() const {
  auto turned = Quaternion::FromEuler(Tavi::Constant::BuildingRotationAngle * float(location.direction));
  if (furnitureModel->furnitureDesign->InstallType != TypeDesign::FurnitureInstallType::Wall) return turned;
  return Quaternion::LookRotation(Vector3::Up(), WallDriectionToNormal(location.wallNormal)) * turned;
}

// The index is the wall number that packets carry, so the order must not change. Entry 0 points up
// and stands for no wall.
static constexpr std::array<Vector3, 5> wallNormals{{{0, 1, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0, 0}}};

int LocatedFurnitureModel::GetNormalToWallDirection(const Vector3& normal) {
  // A normal that matches no entry, such as that of a slanting wall, gives 0.
  auto found = std::ranges::find(wallNormals, normal);
  return found == wallNormals.end() ? 0 : int(found - wallNormals.begin());
}

Vector3 LocatedFurnitureModel::WallDriectionToNormal(int wallNormal) {
  // Numbers outside 1 to 4 give the upward normal instead of reading past the array.
  return wallNormal > 0 && wallNormal < int(wallNormals.size()) ? wallNormals[std::size_t(wallNormal)] : wallNormals[0];
}

}  // namespace Game
