// The festival: the points that the player has earned today, and those that can be collected.
#pragma once
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/one_at_a_time.h"
#include "game/screens/item_panels.h"
#include "ui/ui.h"
#include "ui/widgets/panel_progress.h"

namespace Game {

class UICBTEvent : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_DailyLimitStateText, m_dailyLimitProgressPanel, m_dailyProgressRatioText, m_contentsPointText,
         m_playTimePointText, m_leftTime, m_dailyLimitResetText, m_rewardHavePanel, m_remainReceivePointPanel,
         m_naviButton, m_claimButton)

  // Starts to update the remaining times each second.
  void Set();
  void UpdateTimeString();
  void OnStart() override;

 private:
  void Claim();
  void ShowToday(int points);
  void ShowReward();
  void Tick();

  Engine::Child<Engine::Text> m_DailyLimitStateText, m_dailyProgressRatioText, m_leftTime, m_dailyLimitResetText;
  Engine::Child<Tavi::PanelProgress> m_dailyLimitProgressPanel;
  Engine::Child<PanelCount> m_contentsPointText, m_playTimePointText;
  Engine::Child<PanelIconWithCount> m_rewardHavePanel, m_remainReceivePointPanel;
  Engine::Child<Engine::Button> m_naviButton, m_claimButton;
  Engine::SerialSubscription m_disposable, syncing;
  Engine::OneAtATime claiming;
  bool isSyncing = false;
  bool isBehind = false;  // the points shown are only guessed until the server answers
};

// Asks for the current points, and then opens the festival.
class ButtonCBTEvent : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;

 private:
  Engine::OneAtATime opening;
};

}  // namespace Game
