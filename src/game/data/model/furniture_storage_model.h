#pragma once
#include <memory>
#include <vector>

#include "game/data/model/item_model.h"
#include "rules/design/housing_design.h"

namespace Packet {
struct BuildingFurnitureBuyServer;
struct FurnitureInventoryInfo;
struct HouseFurnitureBuyServer;
struct UserInfoServer;
}  // namespace Packet

namespace Game {

// A piece of furniture that isn't placed in a room.
class FurnitureModel : public ItemModel {
 public:
  FurnitureModel(const DesignPtr<FurnitureDesign>& design, std::int64_t serial, int count)
      : ItemModel(serial, design->itemDesign(), count), furnitureDesign(design) {}
  // For a piece that is shown before it is bought.
  static std::shared_ptr<FurnitureModel> CreateModelForShop(const DesignPtr<FurnitureDesign>& design) {
    return std::make_shared<FurnitureModel>(design, 0, 0);
  }

  const DesignPtr<FurnitureDesign> furnitureDesign;
};

class FurnitureStorageModel {
 public:
  using Furniture = std::shared_ptr<FurnitureModel>;

  explicit FurnitureStorageModel(const Packet::UserInfoServer& packet) { Add(packet); }

  const std::vector<Furniture>& Get() const { return models; }
  Furniture Get(std::int64_t serial) const;
  void Add(const Furniture& model) { models.push_back(model); }
  // Adds the pieces that aren't here yet.
  void Add(const Packet::UserInfoServer& packet);
  void Add(const Packet::HouseFurnitureBuyServer& packet);
  void Add(const Packet::BuildingFurnitureBuyServer& packet);
  // `setList` was placed in a room, and `returnList` was taken out of one.
  void UpdateModels(const std::vector<Furniture>& setList, const std::vector<Furniture>& returnList);

 private:
  void Add(const Packet::FurnitureInventoryInfo* info);

  std::vector<Furniture> models;
};

}  // namespace Game
