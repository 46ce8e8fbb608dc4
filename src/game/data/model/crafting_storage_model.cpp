/*
 * Tracks what the craft stations are making by storing when each product will be finished.
 * Remaining time and progress are worked out from the clock on request, so nothing has to count
 * down. A poll once a second compares the number of finished crafts with the last known one and
 * signals a difference. Adding and removing signal by themselves, without waiting for the poll.
 */
#include "game/data/model/crafting_storage_model.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"

namespace Game {

static double Now() { return Engine::Clock::Current().RealTime(); }

CraftingModel::CraftingModel(int stationId, int recipeId, int totalTime, int remainTime, int rewardExp, int count)
    : stationId(stationId),
      recipeId(recipeId),
      totalTime(totalTime),
      rewardExp(rewardExp),
      count(count),
      completeTime(Now() + remainTime) {}

bool CraftingModel::completed() const { return Now() >= completeTime; }
// Fractions are cut off: with 0.4 seconds left this is 0 and the progress is 1, while `completed`
// is still false.
int CraftingModel::nowRemain() const { return std::max(int(completeTime - Now()), 0); }
float CraftingModel::progressRate() const {
  int remain = nowRemain();
  // With a total of 60 and 45 remaining this is 15 / 60 = 0.25. The check for 0 also keeps a craft
  // added with no production time from dividing by zero.
  return remain == 0 ? 1 : float(totalTime - remain) / float(totalTime);
}
void CraftingModel::CompleteNow() { completeTime = Now(); }

CraftingStorageModel::CraftingStorageModel(const Packet::UserInfoServer& packet) {
  Tavi::ForEach(packet.CraftList(), [this](const Packet::CraftInfo* info) {
    // `IsMaking` reads the product through the design without a check, so recipes that fail here
    // must stay out of the list.
    if (!DesignManager::Craft::CanBeCollected(info->RecipeIndex()))
      return Engine::Log::Error(Engine::Format("craft_recipe_data lacks {0} or its product", info->RecipeIndex()));
    crafts.push_back(std::make_shared<CraftingModel>(info->StationId(), info->RecipeIndex(), info->TotalSec(),
                                                     info->RemainSec(), info->RewardExp(), info->Count()));
  });
  UpdateComplete();
  polling = Engine::Every(1, Engine::TimeKind::Real).Subscribe([this] { UpdateComplete(); });
}

std::shared_ptr<CraftingModel> CraftingStorageModel::Get(int stationId) const {
  auto found = std::ranges::find(crafts, stationId, [](auto& craft) { return craft->stationId; });
  return found == crafts.end() ? nullptr : *found;
}

bool CraftingStorageModel::IsMaking(int item) const {
  return std::ranges::any_of(crafts, [=](auto& craft) { return craft->design()->productItemId == item; });
}

void CraftingStorageModel::Add(int stationId, int recipeId, int citizenLevel, int count) {
  // The recipe is used without a null check, so callers must pass an id that the tables know.
  auto recipe = DesignManager::Craft::GetRecipeDesign(recipeId);
  int time = DesignManager::Craft::GetFinalProductionTime(*recipe, citizenLevel, count);
  int exp = DesignManager::Craft::GetFinalRewardExp(*recipe, citizenLevel, count);
  crafts.push_back(std::make_shared<CraftingModel>(stationId, recipeId, time, time, exp, count));
  changed.OnNext();
}

void CraftingStorageModel::Remove(int stationId) {
  // If the station has no craft, `Get` returns null and nothing is erased, but the signal still
  // fires.
  std::erase(crafts, Get(stationId));
  changed.OnNext();
}

void CraftingStorageModel::CompleteNow(int stationId) {
  if (auto craft = Get(stationId)) craft->CompleteNow();
  UpdateComplete();
}

void CraftingStorageModel::UpdateComplete() {
  // The exchange stores the new count and yields the old one, so a finished craft is signalled
  // once and not at every poll.
  int before =
      std::exchange(completedCount, int(std::ranges::count_if(crafts, [](auto& craft) { return craft->completed(); })));
  if (before != completedCount) changed.OnNext();
}

}  // namespace Game
