/*
 * Keeps a level for each kind of storage and looks up in the design tables how much space that
 * level gives. The storages are built once from the login packet, and later changes go through
 * SetLevel, which notifies listeners only if the level differs.
 */
#include "game/data/model/slot_model_storage.h"

#include <algorithm>

#include "engine/log.h"
#include "engine/text_format.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"
#include "rules/design/craft_design.h"

namespace Game {

using ItemMainType = TypeDesign::ItemMainType;

void SlotModel::SetLevel(int value) {
  if (level == value) return;
  level = value;
  levelChanged.OnNext();
}

int SlotModel::capacity() const {
  constexpr int highest = 100;  // a server may send any number
  // Walks down to the first level that the table knows: with level 5 and rows up to 3, it tries 5,
  // 4 and then 3.
  for (int each = std::clamp(level, 1, highest); each > 0; --each)
    if (auto design = DesignManager::Inventory::GetSlotUpgradeDesignByMainTypeLevel(mainType, each))
      return design->capacity;
  return 0;
}

SlotModelStorage::SlotModelStorage(const Packet::UserInfoServer& packet) {
  for (auto type : {ItemMainType::Vehicle, ItemMainType::Tools, ItemMainType::RawMaterials})
    slots[type] = std::make_shared<SlotModel>(type, 1);
  Tavi::ForEach(packet.InventorySlotList(), [this](const Packet::InventorySlot* slot) {
    auto type = ItemMainType(slot->ItemType());
    // try_emplace leaves an existing entry alone, so the three defaults get their level from
    // SetLevel below.
    auto [entry, isNew] = slots.try_emplace(type, std::make_shared<SlotModel>(type, slot->Level()));
    if (isNew) Engine::Log::Info(Engine::Format("Unknown Type Added : {0}", slot->ItemType()));
    entry->second->SetLevel(slot->Level());
  });
}

std::shared_ptr<SlotModel> SlotModelStorage::Get(ItemMainType mainType) const {
  auto found = slots.find(mainType);
  return found == slots.end() ? nullptr : found->second;
}

}  // namespace Game
