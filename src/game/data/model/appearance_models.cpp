/*
 * Keeps what a character owns, wears and tries on. The storage is filled from the user packet and
 * completed with the free designs; it must exist before the player's worn model, which looks up
 * its ids there and shares the pointers. Models made from a packet list get objects of their own
 * through `ToModel`. Worn and tried on looks hold one entry for each type, and their changes are
 * reported twice: first by a subject with the details, then by `Changed`.
 */
#include "game/data/model/appearance_models.h"

#include "core/debugger.h"
#include "engine/text_format.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"

namespace Game {

static void LogMissing(const char* text, int id) {
  Tavi::Debugger::Error(Tavi::LogCategory::Default, Engine::Format(text, id));
}

// Null if the tables don't know the appearance, which is also logged.
static AppearancePtr ToModel(const Packet::AppearancePacketInfo& info) {
  auto design = DesignManager::GetCharacterAppearanceDesign(info.AppearanceIndex());
  if (design) return std::make_shared<CharacterAppearanceModel>(design, ColorOfTable(info.Color()));
  LogMissing("Can't find appearance : {0}", info.AppearanceIndex());
  return nullptr;
}

// The values come in the order of their keys, so for appearances by type and not by when they were
// put on.
template <class K, class V>
static std::vector<V> ValuesOf(const std::map<K, V>& models) {
  std::vector<V> values;
  for (auto& [key, value] : models) values.push_back(value);
  return values;
}

// ---------- owned ----------

CharacterAppearanceStorageModel::CharacterAppearanceStorageModel(const Packet::UserInfoServer& packet) {
  Tavi::ForEach(packet.AppearanceInventoryList(), [this](const Packet::AppearancePacketInfo* info) {
    if (auto model = ToModel(*info)) models.Set(model->Design->Id, model);
  });
  // Everybody owns the free ones. Those that the server lists have a colour of their own.
  for (auto& design : DesignManager::GetCharacterAppearanceDesigns())
    if (design->IsFreeType() && !Get(design->Id))
      models.Set(design->Id, std::make_shared<CharacterAppearanceModel>(design, design->Color));
}

void CharacterAppearanceStorageModel::Add(const AppearancePtr& model) {
  models.Set(model->Design->Id, model);
  changed.OnNext();
}

void CharacterAppearanceStorageModel::SetColor(const DesignPtr<CharacterAppearanceDesign>& design,
                                               const Engine::Color& color) {
  // An owned model is changed in place, which also reaches an equip model that holds the same
  // pointer. `changed` only fires when the design is added, not for a new colour.
  if (auto owned = Get(design->Id))
    owned->Color = color;
  else
    Add(std::make_shared<CharacterAppearanceModel>(design, color));
}

// ---------- worn ----------

CharacterAppearanceEquipModel::CharacterAppearanceEquipModel(const Packet::UserInfoServer& packet,
                                                             const CharacterAppearanceStorageModel& owned) {
  // An id that isn't owned is logged and left out. If two ids have the same type, the later one is
  // worn.
  Tavi::ForEach(packet.AppearanceList(), [&](int id) {
    if (auto model = owned.Get(id))
      models[model->Design->Type] = model;
    else
      LogMissing("Can't find appearance equip : {0}", id);
  });
}

CharacterAppearanceEquipModel::CharacterAppearanceEquipModel(const AppearancePackets* list) { Equip(list); }
CharacterAppearanceEquipModel::CharacterAppearanceEquipModel(const std::vector<AppearancePtr>& list) { Equip(list); }

std::vector<AppearancePtr> CharacterAppearanceEquipModel::Get() const { return ValuesOf(models); }

AppearancePtr CharacterAppearanceEquipModel::Get(AppearanceType type) const {
  auto found = models.find(type);
  return found == models.end() ? nullptr : found->second;
}

void CharacterAppearanceEquipModel::Equip(const AppearancePtr& model) {
  // For a type that isn't worn yet, this creates an empty entry, which differs from the new model
  // and so counts as a change.
  auto& worn = models[model->Design->Type];
  // Pointers are compared: the same object again fires nothing, but another object with the same
  // design and colour does.
  if (worn == model) return;
  worn = model;
  equipChanged.OnNext(model);
  Changed.OnNext();
}

void CharacterAppearanceEquipModel::Equip(const std::vector<AppearancePtr>& list) {
  // Events fire for each model by itself. Three models of different types, one of them already
  // worn, give two rounds of events.
  for (auto& model : list) Equip(model);
}

// `ToModel` makes new objects, so equipping the same list again fires again for each known
// appearance.
void CharacterAppearanceEquipModel::Equip(const AppearancePackets* list) {
  Tavi::ForEach(list, [this](const Packet::AppearancePacketInfo* info) {
    if (auto model = ToModel(*info)) Equip(model);
  });
}

bool CharacterAppearanceEquipModel::IsEquipped(const DesignPtr<CharacterAppearanceDesign>& design) const {
  auto found = models.find(design->Type);
  // Only the design has to match; the colour may differ.
  return found != models.end() && found->second->Design == design;
}

bool CharacterAppearanceEquipModel::HasSameColor(const BeautyShopGoodsColorDesign& design) const {
  // Which design is worn doesn't matter here, only its colour. If nothing of this type is worn,
  // the answer is false.
  auto worn = Get(design.Type);
  return worn && IsSameColor(worn->Color, design.Color);
}

// ---------- tried on ----------

void CharacterAppearanceEquipPreviewModel::Equip(const DesignPtr<CharacterAppearanceDesign>& design,
                                                 const Engine::Color& color) {
  Preview preview{design, color};
  // Another design of this type is replaced without `unequipChanged`, so listeners must take
  // `equipChanged` as a replacement.
  models[design->Type] = preview;
  equipChanged.OnNext(preview);
  Changed.OnNext();
}

void CharacterAppearanceEquipPreviewModel::Unequip(AppearanceType type) {
  // The events below fire even if nothing of this type was tried on.
  models.erase(type);
  unequipChanged.OnNext(type);
  Changed.OnNext();
}

void CharacterAppearanceEquipPreviewModel::ChangeColor(const DesignPtr<CharacterAppearanceDesign>& design,
                                                       const Engine::Color& color) {
  // `try_emplace` leaves an existing entry as it is. If design A is tried on in red, a call with
  // design B of the same type and blue leaves A, now in blue.
  models.try_emplace(design->Type, Preview{design, color}).first->second.Color = color;
  colorChanged.OnNext({design, color});
  Changed.OnNext();
}

void CharacterAppearanceEquipPreviewModel::Clear() {
  models.clear();
  clearChanged.OnNext({});
  Changed.OnNext();
}

void CharacterAppearanceEquipPreviewModel::Restore() {
  // `Unequip` erases from `models`, which would break a loop over it, so the loop runs over a
  // copy. Two types give two rounds of events, and none give no event, whereas `Clear` always
  // fires once.
  auto tried = models;
  for (auto& [type, preview] : tried) Unequip(type);
}

std::vector<CharacterAppearancePreviewModel> CharacterAppearanceEquipPreviewModel::Get() const {
  return ValuesOf(models);
}
// The pointer leads into the map: it stays valid until this type is unequipped or all is cleared,
// and shows later changes to the entry.
const CharacterAppearancePreviewModel* CharacterAppearanceEquipPreviewModel::Get(AppearanceType type) const {
  auto found = models.find(type);
  return found == models.end() ? nullptr : &found->second;
}

}  // namespace Game
