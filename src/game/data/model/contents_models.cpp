/*
 * Keeps one model of costumes and stats for each pair of contents and position, and tracks which
 * pair is current. Models are made on demand with default stats, and start with the city's
 * costumes if the city's model exists by then. For the phone's player, a flag per pair records
 * whether its costumes are its own or follow the city. Other players get their costumes first, and
 * their stats later through `InitDelayed`.
 */
#include "game/data/model/contents_models.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/text_format.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"

namespace Game {

using ContentsPosition = TypeDesign::ContentsPosition;

// ---------- stats ----------

CharacterStatModel::CharacterStatModel(ContentsPair pair) { TestChange(pair); }

CharacterStatModel::CharacterStatModel(ContentsPair pair, const Packet::UserStatInitInfo& info)
    : design(DesignManager::GetCharacterStatDesign(pair.first, pair.second)) {
  Tavi::ForEach(info.StatList(),
                [this](const Packet::PairPacket* stat) { stats.emplace_back(StatType(stat->Key()), stat->Value()); });
  RefreshStatDetail();
}

void CharacterStatModel::TestChange(ContentsPair pair) {
  design = DesignManager::GetCharacterStatDesign(pair.first, pair.second);
  // Without a design both the stats and the details end up empty, so the getters return 0.
  stats = design ? design->Default : std::vector<std::pair<StatType, int>>();
  RefreshStatDetail();
}

void CharacterStatModel::RefreshStatDetail() {
  details.clear();
  if (!design) return;
  // Several stats can add to the same detail: 1.5 from one and 2 from another make 3.5. That is
  // why `details` is emptied first, or a second refresh would count everything twice.
  for (auto& [stat, value] : stats)
    if (auto* worth = design->GetDetail(stat, value))
      for (auto& [detail, amount] : *worth) details[detail] += amount;
}

int CharacterStatModel::GetStat(StatType type) const {
  auto found = std::ranges::find(stats, type, [](auto& stat) { return stat.first; });
  return found == stats.end() ? 0 : found->second;
}

float CharacterStatModel::GetStatDetail(DetailType type) const {
  auto found = details.find(type);
  return found == details.end() ? 0 : found->second;
}

// ---------- contents ----------

void CharacterContentsStorageModelBase::Change(ContentsPair pair) {
  saved.clear();
  current = pair;
}

void CharacterContentsStorageModelBase::Push(ContentsPair pair) { saved.push_back(std::exchange(current, pair)); }

void CharacterContentsStorageModelBase::Back() {
  if (saved.empty()) return;
  current = saved.front();
  saved.pop_front();
}

CharacterContents CharacterContentsStorageModelBase::Get(ContentsPair pair) {
  auto& model = models[pair];
  if (model) return model;
  model = std::make_shared<CharacterContentsModel>();
  model->StatModel = std::make_unique<CharacterStatModel>(pair);
  // The subclass hook runs before any costumes are copied. The city's own model is not copied onto
  // itself.
  OnMade(pair);
  auto inCity = models.find(MainPair);
  if (pair != MainPair && inCity != models.end())
    model->CostumeEquipModel.Equip(inCity->second->CostumeEquipModel.Get());
  return model;
}

CharacterContentsStorageModelMine::CharacterContentsStorageModelMine(const Packet::UserInfoServer& packet,
                                                                     const CharacterCostumeStorageModel& costumes) {
  Tavi::ForEach(packet.StyleList(), [&](const Packet::StylePacketInfo* style) {
    CostumeList worn;
    Tavi::ForEach(style->CostumeSerialList(), [&](std::int64_t serial) {
      // A serial that isn't owned leaves a null in the list. `Equip` skips it, so the rest of the
      // style is still worn.
      worn.push_back(costumes.Get(serial));
      if (!worn.back())
        Tavi::Debugger::Error(Tavi::LogCategory::Default,
                              Engine::Format("CharacterCostumeEquipModel constructor error! key = {0}", serial));
    });
    ContentsPair pair{style->ContentsType(), ContentsPosition(style->Position())};
    Get(pair)->CostumeEquipModel.Equip(worn);
    // This must follow `Get`, because making the model calls `OnMade`, which sets the flag to
    // false.
    isSetEquipped[pair] = true;
  });
  Change({packet.ContentsType(), ContentsPosition(packet.ContentsPosition())});
}

void CharacterContentsStorageModelMine::UpdateUnsettedCostumes() {
  auto inCity = models.find(MainPair);
  if (inCity == models.end()) return;
  // This is a copy, which matters because the loop can reach the city's own model too, and `Equip`
  // clears a model before filling it.
  auto worn = inCity->second->CostumeEquipModel.Get();
  for (auto& [pair, model] : models)
    if (!isSetEquipped[pair]) model->CostumeEquipModel.Equip(worn);
}

CharacterContentsStorageModelOther::CharacterContentsStorageModelOther(ContentsPair pair, const CostumeList& costumes) {
  SetCurrent(pair);
  // Filling the map directly, not through `Get`, is what leaves `StatModel` null here.
  auto model = models[pair] = std::make_shared<CharacterContentsModel>();
  model->CostumeEquipModel.Equip(costumes);
}

void CharacterContentsStorageModelOther::InitDelayed(TypeDesign::ContentsType contentsType,
                                                     const Packet::UserStatInitInfo& info) {
  SetCurrent({contentsType, ContentsPosition(info.ContentsPosition())});
  // If `Get` has to make the model for this pair, its default stats are replaced at once. Costumes
  // already in the model stay.
  Get()->StatModel = std::make_unique<CharacterStatModel>(Current(), info);
}

}  // namespace Game
