#pragma once
#include <functional>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/character/screens/panel_character_preview.h"
#include "game/character/screens/wardrobe_panels.h"
#include "ui/ui.h"
#include "ui/widgets/tab_bar.h"

namespace Game {

// What to wear for a game. In the city one wears what one wore. Leaving, or turning to other clothes, keeps it.
class UIMatchingCharacterView : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelCharacterPreview, textMatchName, textPosition, buttonBack, panelCharacterCostume,
         tabPanelSelection, buttonResetStyle, rooms)
  void Set();
  void OnStart() override;

 private:
  void ClickButtonBack();
  // What is tried on, if anything is.
  void Keep(std::function<void()> onDone);

  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  Engine::Child<Engine::Text> textMatchName, textPosition;
  Engine::Child<Engine::Button> buttonBack, buttonResetStyle;
  Engine::Child<PanelCharacterCostume> panelCharacterCostume;
  Engine::Ref<Tavi::TabBar> tabPanelSelection;
  Engine::Child<Engine::SceneObject> rooms;  // one for each game, by its number
};

}  // namespace Game
