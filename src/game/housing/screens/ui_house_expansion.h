/*
 * Declares the screen that enlarges a room or hides parts of it, with one panel for each of the
 * two modes. The static Show opens the screen and passes the room's model to Set, which hands it
 * on to the map and to the panel in use. The screen and both panels keep the model as a plain
 * pointer that they don't own: it is null until Set, and the model must outlive their use of it.
 */
#pragma once
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/housing/screens/panel_house_expansion_map.h"
#include "game/screens/item_panels.h"
#include "ui/ui.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

// A declaration is enough here, as the header only takes the room by reference.
class RoomWorld;

// Shows what the picked cells cost, and sells them for gold or gems.
class PanelHouseExpansionInfo : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_textCurrent, m_textBasket, m_textLevel, m_gemCost, m_gemHeld, m_goldCost, m_goldHeld,
         m_buttonBuyGold, m_buttonBuyGem)
  void Set(HouseModel& newHouse);
  void OnStart() override;

 private:
  using MainType = TypeDesign::ItemMainType;
  // Takes the number of cells bought before, to which the picked ones are added for the level.
  void Show(int owned);
  void BuyCell(MainType type);

  Engine::Child<Engine::Text> m_textCurrent, m_textBasket, m_textLevel;
  Engine::Child<PanelCount> m_gemCost, m_gemHeld, m_goldCost, m_goldHeld;
  Engine::Child<Engine::Button> m_buttonBuyGold, m_buttonBuyGem;
  HouseModel* house = nullptr;
  // Holds the gold, gem and house subscriptions, which Set ends together before it makes new ones.
  Engine::SubscriptionSet following;
};

// Shows how many of the bought cells will be visible and hidden after saving.
class PanelHouseTileManagementInfo : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_textCurrent, m_textActive, m_textInactive, m_buttonReset, m_buttonSave)
  void Set(HouseModel& newHouse);
  void OnStart() override;

 private:
  void Show();
  void Save();

  Engine::Child<Engine::Text> m_textCurrent;
  Engine::Child<PanelCount> m_textActive, m_textInactive;
  Engine::Child<Engine::Button> m_buttonReset, m_buttonSave;
  HouseModel* house = nullptr;
  Engine::SerialSubscription following;
};

// Makes the room larger, cell by cell, or hides parts of it.
class UIHouseExpansion : public Tavi::UIUser, public Tavi::IUIShowHandler, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, m_buttonBack, m_toggles, m_panelMap, m_panelInfo, m_panelManagement)

  static void Show(const RoomWorld& room);
  void Set(CellManageType mode, HouseModel& newHouse);
  void OnStart() override;
  void OnUIShow() override;
  void OnUIHide() override;

 private:
  void OnChangeToggle(CellManageType mode);
  void ClickButtonBack();
  void Discard();

  Engine::Child<Engine::Button> m_buttonBack;
  std::vector<Engine::Ref<Tavi::ToggleCustom>> m_toggles;  // by mode
  Engine::Child<PanelHouseExpansionMap> m_panelMap;
  Engine::Child<PanelHouseExpansionInfo> m_panelInfo;
  Engine::Child<PanelHouseTileManagementInfo> m_panelManagement;
  // The toggle handler tests this for null, because a toggle can report a value before Set.
  HouseModel* house = nullptr;
  Engine::SerialSubscription asking;
};

}  // namespace Game
