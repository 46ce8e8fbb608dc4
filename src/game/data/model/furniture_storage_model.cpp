/*
 * Holds the player's unplaced furniture, one model per piece. The login packet and purchases add
 * pieces by way of the design table, and decorating a room moves existing models in and out
 * through `UpdateModels`.
 */
#include "game/data/model/furniture_storage_model.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/text_format.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"
#include "net/schema/housing.h"

namespace Game {

void FurnitureStorageModel::Add(const Packet::UserInfoServer& packet) {
  Tavi::ForEach(packet.FurnitureInventoryList(), [this](auto* info) {
    // Checking the serial lets the same packet be applied again without doubling pieces.
    if (!Get(info->FurnitureSerialIndex())) Add(info);
  });
}

void FurnitureStorageModel::Add(const Packet::FurnitureInventoryInfo* info) {
  auto design = DesignManager::FindFurnitureDesign(info->FurnitureIndex());
  // The constructor of `FurnitureModel` reads the design, so an unknown piece has to be dropped
  // before that.
  if (!design)
    return Tavi::Debugger::Error(Tavi::LogCategory::Default,
                                 Engine::Format("furniture_data lacks {0}", info->FurnitureIndex()));
  models.push_back(std::make_shared<FurnitureModel>(design, info->FurnitureSerialIndex(), 1));
}

FurnitureStorageModel::Furniture FurnitureStorageModel::Get(std::int64_t serial) const {
  auto found = std::ranges::find(models, serial, [](auto& model) { return model->Serial; });
  return found == models.end() ? nullptr : *found;
}

void FurnitureStorageModel::Add(const Packet::HouseFurnitureBuyServer& packet) {
  Tavi::ForEach(packet.FurnitureList(), [this](auto* info) { Add(info); });
}
void FurnitureStorageModel::Add(const Packet::BuildingFurnitureBuyServer& packet) {
  Tavi::ForEach(packet.FurnitureList(), [this](auto* info) { Add(info); });
}

void FurnitureStorageModel::UpdateModels(const std::vector<Furniture>& setList,
                                         const std::vector<Furniture>& returnList) {
  // Returned pieces go in before placed ones are taken out, so a piece in both lists ends up
  // outside the storage. Models are compared by pointer: a new model with the same serial would
  // remove nothing.
  models.insert(models.end(), returnList.begin(), returnList.end());
  for (auto& placed : setList) std::erase(models, placed);
}

}  // namespace Game
