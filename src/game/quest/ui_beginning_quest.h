#pragma once
#include "game/quest/quest_panels.h"
#include "ui/ui.h"

namespace Game {

// The list of beginners' quests. Above it stands the quest that counts how many of them are done, if there is one.
class UIBeginningQuest : public Tavi::UIUser {
 public:
  FIELDS(UIUser, summary, panelCompleteMission, panelReward, buttonReward)

  void Set();

 private:
  Engine::Child<Engine::SceneObject> summary;  // the row of the quest above the list
  Engine::Child<PanelQuestMission> panelCompleteMission;
  Engine::Child<PanelIconWithCount> panelReward;
  Engine::Child<Engine::Button> buttonReward;
  Engine::SubscriptionSet disposables;
};

}  // namespace Game
