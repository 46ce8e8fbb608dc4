// Screens that are shown before the first world, and between two worlds.
#pragma once
#include "core/singleton_manager.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "ui/loading.h"
#include "ui/ui.h"
#include "ui/widgets/panel_progress.h"

namespace Game {

class UIPopupMaintenance : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textTitle, textTime, textContent, buttonConfirm)
  void OnStart() override;

 private:
  Engine::Child<Engine::Text> textTitle, textTime, textContent;
  Engine::Child<Engine::Button> buttonConfirm;
};

class UIDownload : public Tavi::UIUser, public Tavi::IInitableUI {
 public:
  FIELDS(UIUser, panelProgress)
  void Init() override { DisableAndroidBackButton(); }
  void SetProgress(float rate) { panelProgress->SetRate(rate); }

 private:
  Engine::Child<Tavi::PanelProgress> panelProgress;
};

// Stays on the screen while the scenes of one world are replaced by those of the next.
class UILoading : public Tavi::UIUser, public Tavi::IInitableUI, public Tavi::IUILoading, public Tavi::ISingleton {
 public:
  FIELDS(UIUser)
  void Init() override { DisableAndroidBackButton(); }
  void AddRate(float) override {}
  void SetRate(float) override {}
  void OnDestroySingleton() override {}
};

class UIEmpty : public Tavi::UIUser, public Tavi::IInitableUI {
 public:
  FIELDS(UIUser)
  void Init() override { DisableAndroidBackButton(); }
};

}  // namespace Game
