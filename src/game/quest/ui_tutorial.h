#pragma once
#include "game/quest/tutorial_panels.h"
#include "ui/ui.h"

namespace Game {

// Shows a tutorial. When the player first reaches its end, the server is told.
class UITutorial : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelDialogue, panelImageTutorial)

  void Set(const DesignPtr<TutorialDesign>& design);
  void OnStart() override;

 private:
  void CompleteTutorial(int id);

  Engine::Child<PanelDialogue> panelDialogue;
  Engine::Child<PanelImageTutorial> panelImageTutorial;
  Engine::SerialSubscription completed;
};

}  // namespace Game
