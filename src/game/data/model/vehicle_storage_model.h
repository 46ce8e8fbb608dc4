/*
 * Declares a vehicle as an item with its own design, and the storage that owns such vehicles.
 * Models are shared pointers, so the list and the ridden vehicle refer to the same object.
 */
#pragma once
#include <memory>
#include <vector>

#include "game/data/model/item_model.h"
#include "rules/design/shop_design.h"

namespace Packet {
struct UserInfoServer;
}

namespace Game {

class VehicleModel : public ItemModel {
 public:
  // The design must not be null, since its item design is read for the base class before
  // vehicleDesign is set.
  explicit VehicleModel(const DesignPtr<VehicleDesign>& design)
      : ItemModel(0, design->itemDesign(), 1), vehicleDesign(design) {}

  const DesignPtr<VehicleDesign> vehicleDesign;
};

// The player's vehicles, one of each kind; at most one is ridden.
class VehicleStorageModel {
 public:
  using Vehicle = std::shared_ptr<VehicleModel>;

  explicit VehicleStorageModel(const Packet::UserInfoServer& packet);

  const std::vector<Vehicle>& models() const { return vehicles; }
  int Count() const { return int(vehicles.size()); }
  Vehicle Get(int id) const;
  bool Contains(int id) const { return Get(id) != nullptr; }
  void Add(const Vehicle& model);
  bool HasEnoughSpace(int desireCount) const;

  const Vehicle& CurrentUsedModel() const { return currentUsedModel; }
  void SetUsed(int id);
  void ClearUsed();

  Tavi::ChangedSubject changed;

 private:
  std::vector<Vehicle> vehicles;
  // Null while the player rides nothing.
  Vehicle currentUsedModel;
};

}  // namespace Game
