// The way into a match.
#pragma once
#include <string>

#include "core/singleton_manager.h"
#include "engine/canvas/text.h"
#include "ui/loading.h"
#include "ui/ui.h"
#include "ui/widgets/panel_progress.h"

namespace Game {

// One line. The match takes it away again: the back key doesn't.
class MatchNotice : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textMessage)
  void OnStart() override;

 protected:
  // The text's key; none for a text that comes with `Set`.
  virtual std::string Key() const { return ""; }
  Engine::Child<Engine::Text> textMessage;
};

class UIMatchingWaitingReenter : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  std::string Key() const override { return "ui_match_reenter"; }
};

// Stays until everybody is on the court.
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
