/*
 * Holds the vehicles that the player owns and tracks which one is ridden. The list is filled from
 * the login packet, and Add extends it later; both check the design's id, so that no vehicle is
 * held twice. SetUsed and ClearUsed keep the flag in each model in step with currentUsedModel.
 */
#include "game/data/model/vehicle_storage_model.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/text_format.h"
#include "game/data/model/model_manager.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"

namespace Game {

static void LogError(const char* text, int id) {
  Tavi::Debugger::Error(Tavi::LogCategory::None, Engine::Format(text, id));
}

VehicleStorageModel::VehicleStorageModel(const Packet::UserInfoServer& packet) {
  Tavi::ForEach(packet.VehicleList(), [this](int id) {
    auto design = DesignManager::GetVehicleDesign(id);
    // The inventory shows each vehicle as an item, so it needs an item design.
    if (!design || !design->itemDesign()) return LogError("VehicleStorageModel constructor error! id = {0}", id);
    if (!Contains(id)) vehicles.push_back(std::make_shared<VehicleModel>(design));
  });
}

VehicleStorageModel::Vehicle VehicleStorageModel::Get(int id) const {
  auto found = std::ranges::find_if(vehicles, [=](auto& vehicle) { return vehicle->vehicleDesign->Id == id; });
  return found == vehicles.end() ? nullptr : *found;
}

void VehicleStorageModel::Add(const Vehicle& model) {
  if (!Contains(model->vehicleDesign->Id)) vehicles.push_back(model);
  changed.OnNext();
}

bool VehicleStorageModel::HasEnoughSpace(int desireCount) const {
  // With space for 10 and 9 vehicles held, one more fits but two don't.
  return ModelManager::Instance().GeStorageCapacity(TypeDesign::ItemMainType::Vehicle) >= Count() + desireCount;
}

void VehicleStorageModel::SetUsed(int id) {
  auto vehicle = Get(id);
  if (!vehicle) return LogError("Can't find VehicleModel : {0}", id);
  // The old vehicle is cleared before the new one is set. In the other order, choosing the ridden
  // vehicle again would leave it marked as unused.
  if (currentUsedModel) currentUsedModel->SetUsed(false);
  currentUsedModel = vehicle;
  vehicle->SetUsed(true);
  changed.OnNext();
}

void VehicleStorageModel::ClearUsed() {
  if (!currentUsedModel) return;
  // The member is emptied first, so whoever reacts to SetUsed finds no current vehicle.
  std::exchange(currentUsedModel, nullptr)->SetUsed(false);
  changed.OnNext();
}

}  // namespace Game
