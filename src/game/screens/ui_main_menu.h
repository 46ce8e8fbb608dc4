#pragma once
#include "engine/canvas/button.h"
#include "ui/ui.h"

namespace Game {

// The menu that opens the game's main screens, and leads to the player's house. Buttons whose screen or world doesn't
// exist are hidden.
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
