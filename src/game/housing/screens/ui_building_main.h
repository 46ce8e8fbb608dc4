#pragma once
#include <string>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "ui/ui.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

class WorldObjectBuilding;

// What is on the screen while the player walks on a floor; its owner may change it.
class UIBuildingMain : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_buttonFurnitureEdit, m_buttonExpand, m_floorSettingButton)
  void OnStart() override;

 private:
  Engine::Child<Engine::Button> m_buttonFurnitureEdit, m_buttonExpand, m_floorSettingButton;
};

// Names the floor, and opens or closes it.
class UIFloorSettingPopup : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_toggles, m_openToggle, m_closeToggle, m_inputField, m_saveButton)
  void Set(const WorldObjectBuilding& floor);
  void OnStart() override;

 private:
  // The places of the toggles. Servers know only open or not: a limited floor is closed to visitors.
  enum class OpenState { Open, Limited, Close };

  bool CanSave() const;
  void Save();

  Engine::Child<Tavi::ToggleGroupCustom> m_toggles;
  Engine::Child<Tavi::ToggleCustom> m_openToggle, m_closeToggle;
  Engine::Child<Engine::InputField> m_inputField;
  Engine::Child<Engine::Button> m_saveButton;
  std::string prevAlias;
  OpenState m_currentState = OpenState::Open, m_prevState = OpenState::Open;
};

}  // namespace Game
