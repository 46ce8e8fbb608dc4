/*
 * Shows beginners' quests, with their progress and the buttons that belong to their state, and
 * follows changes by observing the quest models. A row of the list is bound to a quest in Set and
 * released in OnDeallocated, because the same row object serves other quests later.
 */
#include "game/quest/quest_panels.h"

#include "engine/scene_object.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/quest_models.h"
#include "game/quest/navigation_manager.h"
#include "game/quest/quest_requests.h"
#include "game/quest/ui_beginning_quest.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;

void PanelQuestMission::Set(const BeginningQuestPtr& quest) {
  auto& mission = *quest->MissionModel;
  textDescription->SetText(mission.Design.GetDescription());
  // The handler holds the quest as well, so that the reference to its mission stays valid as long
  // as the subscription lasts.
  following = mission.Changed.Observe().Subscribe([this, quest, &mission] {
    textProgress->SetText(mission.CreateProgressText());
    if (panelProgress) panelProgress->SetRate(mission.GetProgressRate());
  });
}

void BeginningQuestElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto quest = static_cast<BeginningQuestElement&>(*newElement).Model;
  // This must come before the new subscriptions. Otherwise a reused row would still react to its
  // former quest, and one click could claim two rewards.
  disposables.Clear();
  panelQuestMission->Set(quest);
  panelReward->Set(quest->Design->Reward);
  quest->MissionModel->Changed.Observe().Subscribe([this, quest] { ShowButtons(*quest); }).AddTo(disposables);
  buttonReward->Clicked()
      .Subscribe([this, id = quest->Id] { PacketHandlerWorld::BeginningQuestRewardClient(id).Subscribe().AddTo(this); })
      .AddTo(disposables);
  buttonNavigation->Clicked()
      .Subscribe([waypoint = quest->Design->NavigationWaypointId] {
        UIManager::Instance().Back();
        NavigationManager::Instance().Show(waypoint);
      })
      .AddTo(disposables);
}

// At most one button is visible: navigation while the quest is not done, the reward once it is,
// and none after it was claimed. With a waypoint id of 0, an unfinished quest has no button.
void BeginningQuestElementUI::ShowButtons(const BeginningQuestModel& quest) {
  bool isOpen = !quest.IsRewarded(), isDone = quest.IsCompletable();
  buttonNavigation->Object().SetActive(isOpen && !isDone && quest.Design->NavigationWaypointId != 0);
  buttonReward->Object().SetActive(isOpen && isDone);
}

void BeginningQuestElementUI::OnDeallocated() {
  disposables.Clear();
  panelQuestMission->Dispose();
}

void ScrollViewBeginningQuest::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<BeginningQuestElement>> elements;
  // A refresh delivers all rows at once, so any other request gets an empty list. onDone is called
  // in each case, even without quest models.
  auto* quests = refresh ? ModelManager::Instance().BeginningQuests() : nullptr;
  if (quests)
    for (auto& quest : quests->Get())
      if (quest->Design && !quest->CountsOthers()) elements.push_back(std::make_shared<BeginningQuestElement>(quest));
  onDone(std::move(elements), true);
}

void ButtonBeginningQuest::OnStart() {
  auto* quests = ModelManager::Instance().BeginningQuests();
  if (!quests) return Object().SetActive(false);
  quests->Changed.Observe().Subscribe([this, quests] { Object().SetActive(!quests->IsCompletedAll()); }).AddTo(this);
  if (!button) return;
  button->Clicked()
      .Subscribe(
          [] { UIManager::Instance().Push(Tavi::UIUserType::BeginningQuest, true).Get<UIBeginningQuest>()->Set(); })
      .AddTo(this);
}

}  // namespace Game
