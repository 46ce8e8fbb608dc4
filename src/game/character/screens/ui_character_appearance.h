#pragma once
#include "game/character/screens/panel_character_preview.h"
#include "game/character/screens/wardrobe_panels.h"
#include "ui/ui.h"
#include "ui/widgets/tab_bar.h"

namespace Game {

// The wardrobe: the player tries on what they own. Leaving, or turning to the other tab, keeps it.
class UICharacterAppearance : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonBack, tabPanelSelect, panelCharacterPreview, panelCharacterAppearance, panelCharacterCostume)

  // Each time it is opened.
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
