#pragma once
#include "engine/canvas/button.h"
#include "ui/ui.h"

namespace Game {

// The way to everything that isn't a place in the world. A button whose screen or world isn't there is not shown.
class UIMainMenu : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonAppearance, buttonNavigation, buttonHouse, buttonCrafting, buttonLifeStyle, buttonOption,
         buttonLandManagement)

  void OnStart() override;

 private:
  void Opens(Engine::Button& button, Tavi::ScreenId screen);
  void AskForHouse();
  static void MoveToHouse();
  void ShowLifeStyle();

  Engine::Child<Engine::Button> buttonAppearance, buttonNavigation, buttonHouse, buttonCrafting, buttonLifeStyle,
      buttonOption, buttonLandManagement;
};

}  // namespace Game
