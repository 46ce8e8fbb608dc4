/*
 * Holds owned costumes by serial, worn ones by type, and a preview that only knows designs. The
 * preview never changes what is worn: it keeps the designs to draw on top and the types to hide
 * beneath them. It reads the worn costumes of the current contents pair at the moment of each
 * `Equip`. Each change updates the maps first and signals afterwards, so that listeners read the
 * new state.
 */
#include "game/data/model/costume_models.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/text_format.h"
#include "game/data/model/contents_models.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"

namespace Game {

CostumeList MakeCostumes(const std::vector<int>& ids) {
  CostumeList list;
  for (int id : ids) {
    if (auto design = DesignManager::GetCostumeDesign(id))
      list.push_back(std::make_shared<CharacterCostumeModel>(CharacterCostumeModel{0, design}));
    else
      Tavi::Debugger::Error(Tavi::LogCategory::Default, Engine::Format("costume_data lacks {0}", id));
  }
  return list;
}

CostumeList MakeCostumes(const flatbuffers::Vector<std::int32_t>* ids) {
  // A null list counts as an empty one.
  return MakeCostumes(ids ? std::vector<int>(ids->begin(), ids->end()) : std::vector<int>());
}

// ---------- owned ----------

CharacterCostumeStorageModel::CharacterCostumeStorageModel(const Packet::UserInfoServer& packet) {
  Tavi::ForEach(packet.CostumeInventoryList(), [this](const Packet::CostumeInventoryPacketInfo* info) {
    // Entries whose design is unknown are left out, so every stored model has a design, on which
    // the search by design and `Equip` rely.
    if (auto design = DesignManager::GetCostumeDesign(info->CostumeIndex()))
      Add(std::make_shared<CharacterCostumeModel>(CharacterCostumeModel{info->CostumeSerialIndex(), design}));
  });
}

CostumePtr CharacterCostumeStorageModel::Get(std::int64_t serial) const {
  auto found = models.find(serial);
  return found == models.end() ? nullptr : found->second;
}

CostumePtr CharacterCostumeStorageModel::Get(const DesignPtr<CharacterCostumeDesign>& design) const {
  // The map is sorted by serial, so of several costumes with this design the one with the lowest
  // serial is found.
  auto found = std::ranges::find_if(models, [&](auto& entry) { return entry.second->Design == design; });
  return found == models.end() ? nullptr : found->second;
}

void CharacterCostumeStorageModel::Add(const CostumeList& list) {
  for (auto& model : list) Add(model);
}

// ---------- worn ----------

void CharacterCostumeEquipModel::Equip(const CostumeList& equipList) {
  models.clear();
  for (auto& model : equipList) {
    // If two costumes have the same type, the later one in the list wins.
    if (model)
      models[model->Design->Type] = model;
    else
      Tavi::Debugger::Error(Tavi::LogCategory::Default, "CharacterCostumeEquipModel model is null");
  }
  // Listeners get the list as it was passed in, which can still hold nulls and costumes that were
  // replaced by a later one. `Get` returns what is really worn.
  equipChanged.OnNext(equipList);
  Changed.OnNext();
}

CostumeList CharacterCostumeEquipModel::Get() const {
  CostumeList list;
  for (auto& [type, model] : models) list.push_back(model);
  return list;
}

CostumePtr CharacterCostumeEquipModel::Get(CostumeType type) const {
  auto found = models.find(type);
  return found == models.end() ? nullptr : found->second;
}

// ---------- tried on ----------

void CharacterCostumeEquipPreviewModel::TryOn(const DesignPtr<CharacterCostumeDesign>& design,
                                              const CharacterCostumeEquipModel& worn) {
  for (auto type : design->GetSameSlotTypes()) {
    designs.erase(type);
    if (worn.Get(type)) hiddens.insert(type);
  }
  auto own = worn.Get(design->Type);
  // Trying on the very costume that is worn needs no preview entry: it is enough to stop hiding
  // it. This has to come after the loop, which may just have hidden that type.
  if (own && own->Design == design)
    hiddens.erase(design->Type);
  else
    designs[design->Type] = design;
}

void CharacterCostumeEquipPreviewModel::Equip(const Designs& equips) {
  auto contents = contentsStorageModel->Get();
  // Designs are applied in order, so a later one pushes out an earlier one that shares a slot with
  // it.
  for (auto& design : equips) TryOn(design, contents->CostumeEquipModel);
  Notify();
}

void CharacterCostumeEquipPreviewModel::Unequip(const Designs& unequips) {
  for (auto& design : unequips)
    if (!designs.erase(design->Type)) hiddens.insert(design->Type);
  Notify();
}

void CharacterCostumeEquipPreviewModel::Notify() {
  equipChanged.OnNext({});
  Changed.OnNext();
}

void CharacterCostumeEquipPreviewModel::Clear() {
  designs.clear();
  hiddens.clear();
  clearChanged.OnNext({});
  Changed.OnNext();
}

CharacterCostumeEquipPreviewModel::Designs CharacterCostumeEquipPreviewModel::Get() const {
  Designs list;
  for (auto& [type, design] : designs) list.push_back(design);
  return list;
}

DesignPtr<CharacterCostumeDesign> CharacterCostumeEquipPreviewModel::Get(CostumeType type) const {
  auto found = designs.find(type);
  return found == designs.end() ? nullptr : found->second;
}

}  // namespace Game
