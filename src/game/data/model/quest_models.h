// The small quests of the first days, and which tutorials have been seen.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/changed_subject.h"
#include "rules/design/tutorial_design.h"

namespace Packet {
struct BeginningQuestInfo;
struct UserInfoServer;
}  // namespace Packet

namespace Game {

// Counts what the player does for a quest, until it is enough.
class QuestMissionModel {
 public:
  // Throws if there is nothing that counts this kind of mission.
  QuestMissionModel(const QuestMissionDesign& design, int count);

  void AddCount(int value);
  bool IsCompletable() const { return Count >= Design.TargetCount; }
  void Complete();
  std::string CreateProgressText() const;
  float GetProgressRate() const { return float(Count) / float(Design.TargetCount); }

  const QuestMissionDesign Design;
  int Count;
  Tavi::ChangedSubject Changed;

 private:
  Engine::SerialSubscription counting;
};

class BeginningQuestModel {
 public:
  explicit BeginningQuestModel(const Packet::BeginningQuestInfo& info);

  bool IsCompletable() const { return MissionModel && MissionModel->IsCompletable(); }
  void Complete();
  bool IsRewarded() const { return isRewarded; }
  // Whether its mission is to finish the other quests.
  bool CountsOthers() const {
    return Design && Design->MissionDesign.Type == TypeDesign::QuestMissionType::BeginningQuestDone;
  }

  const int Id;
  // Both are null if the tables don't know the quest, or if nothing counts its kind of mission.
  DesignPtr<BeginningQuestDesign> Design;
  std::unique_ptr<QuestMissionModel> MissionModel;

 private:
  bool isRewarded;
};

class BeginningQuestStorageModel {
 public:
  // Null if nothing is left to do.
  static std::unique_ptr<BeginningQuestStorageModel> Create(const Packet::UserInfoServer& packet);

  const std::vector<std::shared_ptr<BeginningQuestModel>>& Get() const { return models; }
  // After the last quest, all of them are removed.
  void Complete(int id);
  bool IsCompletedAll() const;

  Tavi::ChangedSubject Changed;

 private:
  std::vector<std::shared_ptr<BeginningQuestModel>> models;
};

class TutorialStorageModel {
 public:
  explicit TutorialStorageModel(const Packet::UserInfoServer& packet);

  void Complete(int id);
  bool IsCompleted(int id) const;

  Tavi::ChangedSubject Changed;

 private:
  std::vector<int> donelist;
};

}  // namespace Game
