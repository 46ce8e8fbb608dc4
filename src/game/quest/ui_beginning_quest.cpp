/*
 * Fills the row above the list with the first quest that counts the others, and claims its reward
 * on a click. Set can be called again, since it first drops the subscriptions of the call before.
 */
#include "game/quest/ui_beginning_quest.h"

#include <algorithm>

#include "game/data/model/model_manager.h"
#include "game/data/model/quest_models.h"
#include "game/quest/quest_requests.h"
#include "ui/ui_manager.h"

namespace Game {

void UIBeginningQuest::Set() {
  disposables.Clear();
  auto* quests = ModelManager::Instance().BeginningQuests();
  if (!quests) return;
  auto found = std::ranges::find_if(quests->Get(), [](auto& quest) { return quest->CountsOthers(); });
  bool isFound = found != quests->Get().end();
  summary->SetActive(isFound);
  if (!isFound) return;
  auto quest = *found;
  panelCompleteMission->Set(quest);
  panelReward->Set(quest->Design->Reward);
  quest->MissionModel->Changed.Observe()
      .Subscribe([this, quest] { buttonReward->SetInteractable(quest->IsCompletable() && !quest->IsRewarded()); })
      .AddTo(disposables);
  buttonReward->Clicked()
      .Subscribe([this, id = quest->Id] {
        // The screen closes only after the answer has updated the models. A new Set in the
        // meantime drops this subscription, and the screen stays open.
        PacketHandlerWorld::BeginningQuestRewardClient(id)
            .Subscribe([this] { Tavi::UIManager::Instance().Close(GetId()); })
            .AddTo(disposables);
      })
      .AddTo(disposables);
}

}  // namespace Game
