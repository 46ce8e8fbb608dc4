#pragma once
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/reactive_property.h"
#include "ui/widgets/touch_panels.h"

namespace Game {

// Lies over the selected piece: a finger on it drags the piece along, buttons around it turn and remove it.
class PanelFurnitureEditingMenu : public Engine::Component {
 public:
  FIELDS(Engine::Component, buttonRotateR, buttonRotateL, buttonRemove, panelDrag, m_textFurnitureName)

  // Whether a finger is down on any part of the menu.
  const Engine::ReactiveProperty<bool>& IsInputting() const { return isInputting; }

  void OnStart() override;
  void OnLateUpdate() override;

 private:
  void Show();
  void OnInput();
  void Drag(Engine::Vector2 delta);

  Engine::Child<Engine::Button> buttonRotateR, buttonRotateL, buttonRemove;
  Engine::Child<Tavi::OnPanelSwipe> panelDrag;
  Engine::Child<Engine::Text> m_textFurnitureName;
  Engine::ReactiveProperty<bool> isInputting;
};

}  // namespace Game
