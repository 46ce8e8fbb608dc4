// Screens on the way into a match.
#pragma once
#include "core/singleton_manager.h"
#include "ui/loading.h"
#include "ui/ui.h"
#include "ui/widgets/panel_progress.h"

namespace Game {

// Shows a single line of text. The match closes it; the back key doesn't.
class UIMatchingWaitingReenter : public Tavi::UIUser {
 public:
  FIELDS(UIUser)
  void OnStart() override;
};

// The loading screen of a match. It stays until everybody is on the court, or until a player who has come back to a
// running match is asked to wait for the next play.
class UILoadingBasketBall : public Tavi::UIUser,
                            public Tavi::IInitableUI,
                            public Tavi::IUILoading,
                            public Tavi::ISingleton {
 public:
  FIELDS(UIUser, m_panelProgress)
  void Init() override;
  void AddRate(float value) override { SetRate(currentValue + value); }
  void SetRate(float value) override;
  void OnDestroySingleton() override {}

 private:
  Engine::Child<Tavi::PanelProgress> m_panelProgress;
  float currentValue = 0;
};

}  // namespace Game
