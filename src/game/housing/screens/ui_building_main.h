#pragma once
#include <string>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "ui/ui.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

class WorldObjectBuilding;

// The screen while the player walks on a floor of a building. Its buttons are only for the owner.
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
  // In the order of the toggles. Servers only know open and closed: a limited floor is closed to visitors.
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
