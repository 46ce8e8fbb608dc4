#pragma once
#include "game/character/screens/panel_character_preview.h"
#include "game/character/screens/wardrobe_panels.h"
#include "ui/ui.h"
#include "ui/widgets/tab_bar.h"

namespace Game {

// The wardrobe, where players try on what they own. Leaving it or changing the tab saves what they have on.
class UICharacterAppearance : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonBack, tabPanelSelect, panelCharacterPreview, panelCharacterAppearance, panelCharacterCostume)

  // Called each time the wardrobe opens.
  void Set();
  void OnStart() override;

 private:
  void InitButtons();
  void ClickButtonBack();

  Engine::Child<Engine::Button> buttonBack;
  Engine::Child<Tavi::TabBar> tabPanelSelect;
  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  Engine::Child<PanelCharacterAppearance> panelCharacterAppearance;
  Engine::Child<PanelCharacterCostume> panelCharacterCostume;
  Engine::SerialSubscription disposables;
};

}  // namespace Game
