#pragma once
#include <memory>
#include <vector>

#include "core/changed_subject.h"
#include "rules/design/craft_design.h"

namespace Packet {
struct UserInfoServer;
}

namespace Game {

// Something that is being made at a craft station, or is ready to be taken.
class CraftingModel {
 public:
  CraftingModel(int stationId, int recipeId, int totalTime, int remainTime, int rewardExp, int count);

  DesignPtr<Design::Craft::RecipeDesign> design() const { return DesignManager::Craft::GetRecipeDesign(recipeId); }
  bool completed() const;
  int nowRemain() const;  // whole seconds
  float progressRate() const;
  float remainRate() const { return 1 - progressRate(); }
  void CompleteNow();

  const int stationId, recipeId, totalTime, rewardExp, count;

 private:
  double completeTime;
};

class CraftingStorageModel {
 public:
  explicit CraftingStorageModel(const Packet::UserInfoServer& packet);

  const std::vector<std::shared_ptr<CraftingModel>>& models() const { return crafts; }
  int count() const { return int(crafts.size()); }
  // Null if nothing is being made at this station.
  std::shared_ptr<CraftingModel> Get(int stationId) const;
  bool Exist(int stationId) const { return Get(stationId) != nullptr; }
  // Whether the item is being made at any station.
  bool IsMaking(int item) const;
  void Add(int stationId, int recipeId, int citizenLevel, int count);
  void Remove(int stationId);
  void CompleteNow(int stationId);
  int CompletedCount() const { return completedCount; }

  // Also fires when a product is finished.
  Tavi::ChangedSubject changed;

 private:
  void UpdateComplete();

  std::vector<std::shared_ptr<CraftingModel>> crafts;
  int completedCount = 0;
  Engine::SerialSubscription polling;
};

}  // namespace Game
