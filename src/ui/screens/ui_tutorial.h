#pragma once
#include "data/design/tutorial_design.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "ui/ui.h"

namespace Game {

// Shows a tutorial page by page.
class UITutorial : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textMessage, buttonNext)

  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::Tutorial; }
  void Set(const DesignPtr<TutorialDesign>& newDesign);
  void OnStart() override;

 private:
  // False after the last page.
  bool ShowPage(int number);
  void Next();

  Engine::Child<Engine::Text> textMessage;
  Engine::Child<Engine::Button> buttonNext;
  DesignPtr<TutorialDesign> design;
  int page = 0;
};

}  // namespace Game
