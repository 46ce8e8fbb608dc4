/*
 * Tracks the player's beginning quests and finished tutorials. Each mission subscribes to one of
 * ModelManager's signals and counts by itself, until completing its quest ends the subscription.
 * The quest storage exists only if something is left to do at the start, and it empties its list
 * once the last quest is rewarded.
 */
#include "game/data/model/quest_models.h"

#include <algorithm>
#include <stdexcept>

#include "core/debugger.h"
#include "engine/text_format.h"
#include "game/data/model/model_manager.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"

namespace Game {

using Engine::Format;
using MissionType = TypeDesign::QuestMissionType;

QuestMissionModel::QuestMissionModel(const QuestMissionDesign& design, int count) : Design(design), Count(count) {
  // Runs while ModelManager::Init is still building the storages, so it uses only the signals,
  // which exist since the manager's construction.
  auto& events = ModelManager::Instance();
  switch (design.Type) {
    case MissionType::ShopUse:
      // The lambda keeps `this`, so the mission must stay at its address while it is subscribed.
      counting = events.MissionShopUse.Subscribe([this](TypeDesign::QuestMissionParam shop) {
        if (int(shop) == Design.Param) AddCount(1);
      });
      break;
    case MissionType::BeginningQuestDone:
      counting = events.MissionBeginningQuestDone.Subscribe([this] { AddCount(1); });
      break;
    default:
      // BeginningQuestModel catches this and keeps the quest without a mission.
      throw std::invalid_argument(Format("unknown quest type: {0}", int(design.Type)));
  }
}

void QuestMissionModel::AddCount(int value) {
  // With a target of 3, the count stops at 3. The inner max keeps the upper bound from falling
  // below 0, which std::clamp requires.
  Count = std::clamp(Count + value, 0, std::max(Design.TargetCount, 0));
  Changed.OnNext();
}

void QuestMissionModel::Complete() {
  Changed.OnNext();
  counting.Dispose();
}

std::string QuestMissionModel::CreateProgressText() const { return Format("{0}/{1}", Count, Design.TargetCount); }

// A quest that can't be counted stays, but does nothing: it must not keep the player from signing in.
BeginningQuestModel::BeginningQuestModel(const Packet::BeginningQuestInfo& info)
    : Id(info.QuestIndex()), Design(DesignManager::GetBeginningQuestDesign(Id)), isRewarded(info.Rewarded()) {
  if (!Design) {
    Tavi::Debugger::Error(Tavi::LogCategory::Default,
                          Format("BeginningQuestModel constructor error! QuestIndex = {0}", Id));
    return;
  }
  try {
    MissionModel = std::make_unique<QuestMissionModel>(Design->MissionDesign, info.Count());
  } catch (const std::exception& error) {
    Tavi::Debugger::LogException(error);
    // Leaves the quest in the same state as one whose design wasn't found: no design and no
    // mission.
    Design = nullptr;
  }
}

void BeginningQuestModel::Complete() {
  // A quest that can't be counted has no mission, but can still be marked as rewarded.
  if (MissionModel) MissionModel->Complete();
  isRewarded = true;
}

std::unique_ptr<BeginningQuestStorageModel> BeginningQuestStorageModel::Create(const Packet::UserInfoServer& packet) {
  auto storage = std::make_unique<BeginningQuestStorageModel>();
  Tavi::ForEach(packet.BeginningQuestInfo(), [&](const Packet::BeginningQuestInfo* info) {
    storage->models.push_back(std::make_shared<BeginningQuestModel>(*info));
  });
  // An empty list counts as completed too, so a player without quests gets null.
  return storage->IsCompletedAll() ? nullptr : std::move(storage);
}

void BeginningQuestStorageModel::Complete(int id) {
  auto found = std::ranges::find(models, id, [](auto& quest) { return quest->Id; });
  if (found == models.end()) throw std::out_of_range("the player has no such quest");
  (*found)->Complete();
  // Fires before the list is cleared, so listeners can still read the quest that was just
  // finished.
  Changed.OnNext();
  if (IsCompletedAll()) models.clear();
}

bool BeginningQuestStorageModel::IsCompletedAll() const {
  return std::ranges::all_of(models, [](auto& quest) { return quest->IsRewarded(); });
}

TutorialStorageModel::TutorialStorageModel(const Packet::UserInfoServer& packet) {
  Tavi::ForEach(packet.TutorialDoneList(), [this](int id) { donelist.push_back(id); });
}

void TutorialStorageModel::Complete(int id) {
  // An id completed twice is stored twice, which makes no difference to IsCompleted.
  donelist.push_back(id);
  Changed.OnNext();
}

bool TutorialStorageModel::IsCompleted(int id) const { return std::ranges::count(donelist, id) > 0; }

}  // namespace Game
