#pragma once
#include "engine/canvas/button.h"
#include "ui/ui.h"

namespace Game {

// Makes the button open the furniture editor. It is disabled while the player uses a piece of furniture.
void OpensFurnitureEdit(Engine::Button& button, Engine::Component& screen);

// The screen while the player walks in a house.
class UIHouseMain : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_buttonFurnitureEdit, m_buttonHousingExpand)
  void OnStart() override;

 private:
  Engine::Child<Engine::Button> m_buttonFurnitureEdit, m_buttonHousingExpand;
};

// Lets the player leave the house from anywhere in it.
class HouseExitButton : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
};

}  // namespace Game
