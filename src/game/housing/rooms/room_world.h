#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/one_at_a_time.h"
#include "game/housing/furniture/furniture_object_storage.h"
#include "game/world/walked_world.h"
#include "net/packet_lists.h"
#include "rules/house/house_model.h"

namespace Engine {
class Template;
}

namespace Game {

class HousingTile;

// The whole room as the server describes it. All its answers and pushes contain the same lists.
struct RoomLayout {
  template <class T>
  static RoomLayout Read(const T& packet) {
    RoomLayout layout;
    Tavi::ForEach(packet.ExpandCellList(), [&](auto* cell) {
      layout.expanded.push_back({cell->PosX(), cell->PosY()});
    });
    Tavi::ForEach(packet.HideCellList(), [&](auto* cell) { layout.hidden.push_back({cell->PosX(), cell->PosY()}); });
    Tavi::ForEach(packet.FurnitureList(), [&](auto* info) { layout.furniture.push_back(*info); });
    return layout;
  }

  HouseModel::Positions expanded, hidden;
  std::vector<Packet::FurniturePosInfo> furniture;
};

// A room to walk in, to furnish and to enlarge: a house, or the floor of a building.
class RoomWorld : public WalkedWorld {
 public:
  FIELDS(WalkedWorld, tilePrefab, wallPrefab)
  using Furnitures = FurnitureObjectStorage::Furnitures;

  // Null until the server has described the room.
  HouseModel* houseModel() const { return model.get(); }
  FurnitureObjectStorage furnitureObjectStorage;

  // Whether the player may change the room.
  virtual bool IsOwned() const = 0;
  // Whether a character fits here, between furniture and walls. `around` is the radius that must be free.
  static bool IsFree(const Engine::Vector3& place, float around = 0.305f);
  void InitPost() override;

  // Buys the cells that the player has picked. Furniture beside them goes back into the inventory.
  Engine::Observable<Engine::Unit> SendCellBuy(TypeDesign::ItemMainType costType);
  // Hides and shows the cells that the player has picked.
  virtual Engine::Observable<Engine::Unit> SendCellSetting();
  // Emits whether the server has accepted the changes.
  virtual Engine::Observable<bool> SendInteriorSetting(const FurnitureObjectStorage::Changes& changes) = 0;
  virtual Engine::Observable<Furnitures> SendFurnitureBuy(const std::vector<DesignPtr<FurnitureShopDesign>>& goods) = 0;

 protected:
  virtual Engine::Observable<bool> RequestCellBuy(int costType, const HouseModel::Cells& cells,
                                                  const Furnitures& takenBack) = 0;
  virtual Engine::Observable<bool> RequestCellSetting(const HouseModel::Cells& on, const HouseModel::Cells& off,
                                                      const Furnitures& takenBack) = 0;
  // Called when the server has refused a change.
  virtual void OnRefused() {}

  // Emits once the whole room stands.
  Engine::Observable<Engine::Unit> Build(TypeDesign::HouseGroupType group, const RoomLayout& layout);
  void Change(const RoomLayout& layout);
  // Moves the player to the start point, since the floor below them may be gone.
  void BackToStart();
  void GetUp();
  // Moves the player to the nearest free place if furniture stands where they are.
  void StepAside();
  bool KeepsPlace() const final { return false; }  // the player's last place may lie outside this room

 private:
  using Loaded = std::shared_ptr<const Engine::Template>;
  void ShowCells();
  void CreateTiles();
  void SetWall();
  void ShowWall(const WallModel& wall);
  Furnitures FurnitureOn(const HouseModel::Cells& cells) const;
  Furnitures FurnitureBeside(const HouseModel::Cells& cells) const;
  Engine::Observable<Engine::Unit> Once(const Engine::Observable<bool>& request, std::function<void()> then);

  std::string tilePrefab = "Assets/Remote/Scene/House/SM_IHBU.json";
  std::string wallPrefab = "Assets/Remote/Scene/House/SM_IHW_00.json";
  Loaded tileTemplate, wallTemplate;
  std::unique_ptr<HouseModel> model;
  std::map<const CellModel*, Engine::Ref<HousingTile>> tiles;
  std::map<const WallModel*, Engine::Ref<Engine::SceneObject>> walls;
  Engine::OneAtATime asking;
};

}  // namespace Game
