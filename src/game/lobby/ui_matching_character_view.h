#pragma once
#include <functional>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/character/screens/panel_character_preview.h"
#include "game/character/screens/wardrobe_panels.h"
#include "ui/ui.h"
#include "ui/widgets/tab_bar.h"

namespace Game {

// The screen on which players choose clothes for a game. Their clothes in the city stay the same. Leaving the screen,
// or changing the tab, saves the clothes.
class UIMatchingCharacterView : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelCharacterPreview, textMatchName, textPosition, buttonBack, panelCharacterCostume,
         tabPanelSelection, buttonResetStyle, rooms)
  void Set();
  void OnStart() override;

 private:
  void ClickButtonBack();
  // Saves the clothes that are being tried on, if there are any, and then calls `onDone`.
  void Keep(std::function<void()> onDone);

  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  Engine::Child<Engine::Text> textMatchName, textPosition;
  Engine::Child<Engine::Button> buttonBack, buttonResetStyle;
  Engine::Child<PanelCharacterCostume> panelCharacterCostume;
  Engine::Ref<Tavi::TabBar> tabPanelSelection;
  Engine::Child<Engine::SceneObject> rooms;  // a background for each game, named by its number
};

}  // namespace Game
