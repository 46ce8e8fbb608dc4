#pragma once
#include <memory>
#include <vector>

#include "engine/canvas/button.h"
#include "game/housing/screens/land_panels.h"
#include "ui/ui.h"
#include "ui/widgets/toggle_custom.h"

namespace Packet {
struct LandSpecInfoServer;
}

namespace Game {

struct BuildingFloorModel;

// The server's details about a land that has an owner, such as the owner's name. Null for other lands.
using LandDetails = std::shared_ptr<const Packet::LandSpecInfoServer>;

// Describes a land that the player stands in front of, or shows the way to one of their own.
class UILandInformationPopup : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_textAddress, m_textFloor, m_textOwnerName, m_textState, m_buttonSpecificInform,
         m_buttonFindDirection, m_gradeSelector)

  static void Show(int landIndex, const LandDetails& details);
  void Set(int landIndex, const LandDetails& details);
  void SetFindMyLandDirection(int landIndex);

 private:
  const LandDesign& SetInformation(int landIndex);
  void ShowMode(bool isDetail, bool isState, bool isWay);

  Engine::Child<Engine::Text> m_textAddress, m_textFloor, m_textOwnerName, m_textState;
  Engine::Child<Engine::Button> m_buttonSpecificInform, m_buttonFindDirection;
  Engine::Ref<LandGradeSelector> m_gradeSelector;
  Engine::SerialSubscription m_disposable, following;
};

class DefaultLandInformationPanel : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_textAddress, m_textSize, m_textFloor, m_textOwnerName, m_landIconPanel,
         m_landGradeSelector, m_changeAppearanceButton, m_landBuyButton, m_landCertificationButton)
  void Set(int landIndex, const LandDetails& details);
  void OnStart() override;

 private:
  void Show(const LandDetails& details);

  Engine::Child<Engine::Text> m_textAddress, m_textSize, m_textFloor, m_textOwnerName;
  Engine::Child<LandIconPanel> m_landIconPanel;
  Engine::Ref<LandGradeSelector> m_landGradeSelector;
  Engine::Child<Engine::Button> m_changeAppearanceButton, m_landBuyButton, m_landCertificationButton;
  std::shared_ptr<LandModel> land;
  Engine::SubscriptionSet m_disposables;
};

// Describes one floor, and lets the player go there.
class BuildingFloorInformationPanelElementUI : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_floorText, m_stateText, m_aliasText, m_moveButton)
  // If no floor of the land is known, `floor` is null and this row shows the ground floor.
  void Set(const BuildingFloorModel* floor, const std::shared_ptr<LandModel>& newLand);
  void OnStart() override;

 private:
  Engine::Child<Engine::Text> m_floorText, m_stateText, m_aliasText;
  Engine::Child<Engine::Button> m_moveButton;
  std::shared_ptr<LandModel> land;
  int m_floor = 1;
};

class BuildingFloorInformationPanel : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_element)
  void Set(int landIndex);

 private:
  BuildingFloorInformationPanelElementUI& Row(std::size_t index);

  Engine::Ref<BuildingFloorInformationPanelElementUI> m_element;  // the first row, copied for the others
  std::vector<Engine::Ref<BuildingFloorInformationPanelElementUI>> m_elements;
};

class UILandSpecificInformationPopup : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_defaultLandInformationPanel, m_buildingFloorInformationPanel, m_defaultInfoToggle, m_floorsToggle)

  void Set(int landIndex, const LandDetails& details);
  void OnStart() override;

 private:
  Engine::Ref<DefaultLandInformationPanel> m_defaultLandInformationPanel;
  Engine::Ref<BuildingFloorInformationPanel> m_buildingFloorInformationPanel;
  Engine::Ref<Tavi::ToggleCustom> m_defaultInfoToggle, m_floorsToggle;
  Engine::SerialSubscription following;
};

}  // namespace Game
