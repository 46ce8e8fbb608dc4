// The beginners' quests on the screen.
#pragma once
#include <memory>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/data/model/quest_models.h"
#include "game/screens/item_panels.h"
#include "ui/list/recycled_adapter.h"
#include "ui/list/recycled_element.h"
#include "ui/widgets/panel_progress.h"

namespace Game {

using BeginningQuestPtr = std::shared_ptr<BeginningQuestModel>;

// Tells what a quest asks for, and how much of it is done.
class PanelQuestMission : public Engine::Component {
 public:
  FIELDS(Engine::Component, textDescription, textProgress, panelProgress)
  void Set(const BeginningQuestPtr& quest);
  void Dispose() { following.Dispose(); }

 private:
  Engine::Child<Engine::Text> textDescription, textProgress;
  Engine::Ref<Tavi::PanelProgress> panelProgress;
  Engine::SerialSubscription following;
};

struct BeginningQuestElement : Tavi::RecycledScrollViewElement {
  explicit BeginningQuestElement(BeginningQuestPtr model) : Model(std::move(model)) {}
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Model->Id); }
  BeginningQuestPtr Model;
};

// A quest in the list. Its button leads to where it can be done, and then claims the reward.
class BeginningQuestElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, panelQuestMission, panelReward, buttonNavigation, buttonReward)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void OnDeallocated() override;
  void ShowButtons(const BeginningQuestModel& quest);

  Engine::Child<PanelQuestMission> panelQuestMission;
  Engine::Child<PanelIconWithCount> panelReward;
  Engine::Child<Engine::Button> buttonNavigation, buttonReward;
  Engine::SubscriptionSet disposables;
};

// All quests except the one that counts the others, which has a place of its own.
class ScrollViewBeginningQuest : public Tavi::SimpleRecycledScrollViewAdapter<BeginningQuestElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<BeginningQuestElement>)

 private:
  void Request(bool refresh, Done onDone) override;
};

// Opens the list of quests. It is hidden when all are done.
class ButtonBeginningQuest : public Engine::Component {
 public:
  FIELDS(Engine::Component, button)
  void OnStart() override;

 private:
  Engine::Ref<Engine::Button> button;
};

}  // namespace Game
