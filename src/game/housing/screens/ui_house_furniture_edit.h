/*
 * Declares the screen for furnishing a room. It keeps its widgets and a running purchase, while
 * the pieces, the basket and the selection stay in the editor, so its methods ask there each time
 * instead of keeping copies.
 */
#pragma once
#include "core/tween_handler.h"
#include "game/housing/screens/furniture_lists.h"
#include "game/housing/screens/panel_furniture_editing_menu.h"
#include "game/shop/button_buy.h"
#include "ui/widgets/selectors.h"

namespace Game {

// Furnishes the room: a tap selects a piece, a finger drags it, and the lists offer more.
class UIHouseFurnitureEdit : public Tavi::UIUser, public Tavi::IUIShowHandler, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, buttonBack, panelClick, panelMessageCanNotPlace, panelEditing, m_panelInventory, m_panelShop,
         m_toggleSlide, m_tweenSlide, m_titleIconSelector, m_textTitle, m_titleKeys, m_tabs, m_textFurnitureLimit,
         m_buttonBuy)

  void OnStart() override;
  void OnUIShow() override;
  void OnUIHide() override;

 private:
  void ClickBack();
  void OnTap(Engine::Vector2 point);
  // Also runs when finger input starts or stops, not only when the collision changes.
  void OnSelectionMoved();
  void SetTitle(int tab);
  // Shows a message when it returns false, so it should be called only when the player tries to
  // add a piece.
  bool HasRoomForMore();
  // The one condition behind the back button, ClickBack and Buy.
  bool MayLetGo() const;
  void Buy();
  void ShowCount();

  Engine::Child<Engine::Button> buttonBack;
  Engine::Child<Tavi::OnPanelClick> panelClick;
  Engine::Child<Engine::SceneObject> panelMessageCanNotPlace;
  Engine::Child<PanelFurnitureEditingMenu> panelEditing;
  // Both lists have the same type but hand out different elements, so each needs its own cast in
  // OnStart.
  Engine::Ref<PanelFurnitureCategory> m_panelInventory, m_panelShop;
  Engine::Child<Tavi::ToggleCustom> m_toggleSlide;
  Engine::Ref<Tavi::TweenGroup> m_tweenSlide;
  // May be missing; SetTitle tests it before use.
  Engine::Ref<Tavi::SceneObjectSelector> m_titleIconSelector;
  Engine::Child<Engine::Text> m_textTitle, m_textFurnitureLimit;
  Engine::Child<ButtonBuy> m_buttonBuy;
  Engine::SerialSubscription buying;
  std::vector<std::string> m_titleKeys;  // by tab
  // The position is the tab number that SetTitle expects: the inventory first, then the shop.
  std::vector<Engine::Ref<Tavi::ToggleCustom>> m_tabs;
};

}  // namespace Game
