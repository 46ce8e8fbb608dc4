/*
 * Declares a shop for buildings on one land: list elements, the view that draws them, the list
 * that supplies them, a confirmation panel and the screen that holds list and panel. The elements,
 * the list and the screen each keep the land by shared_ptr, so the model lives at least as long as
 * one of them holds it. Subscriptions are kept in members of their own, so what an object follows
 * can end before the object does.
 */
#pragma once
#include "core/ui_events.h"
#include "engine/canvas/button.h"
#include "engine/one_at_a_time.h"
#include "game/housing/screens/land_panels.h"
#include "game/screens/item_panels.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/ui.h"
#include "ui/widgets/touch_panels.h"

namespace Game {

struct BuildingShopListElement : Tavi::RecycledScrollViewElement {
  // Both arguments come by value and are moved on. In the initialiser list the design inside the
  // brackets is the parameter, not the member of the same name.
  BuildingShopListElement(std::shared_ptr<LandModel> land, DesignPtr<BuildingShopDesign> design)
      : landModel(std::move(land)), design(std::move(design)) {}
  // Elements made separately for the same design have the same identifier, whatever land they
  // carry.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(design->Id); }
  std::shared_ptr<LandModel> landModel;
  DesignPtr<BuildingShopDesign> design;
};

class BuildingShopListElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, m_icon, m_owned, m_selected, m_price, m_button)
  void OnCreate() override;
  void OnDeallocated() override { following.Dispose(); }

 private:
  // The element arrives by its base type, so its land and design can be reached only after a cast
  // to BuildingShopListElement.
  void Set(const Tavi::ElementPtr& newElement) override;
  void OnSelected(bool selected) override;
  Engine::Child<LandIconPanel> m_icon;
  Engine::Child<Engine::SceneObject> m_owned, m_selected;
  Engine::Child<PanelIconWithCount> m_price;
  Engine::Child<Engine::Button> m_button;
  // Holds one subscription at a time, which suits a view that is handed one element after another.
  Engine::SerialSubscription following;
};

// Lists the buildings that fit the land.
class ScrollViewBuildingShopList : public Tavi::SimpleRecycledScrollViewAdapter<BuildingShopListElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<BuildingShopListElement>)
  void Set(std::shared_ptr<LandModel> land);

 private:
  void Request(bool refresh, Done onDone) override;
  std::shared_ptr<LandModel> m_landmodel;
};

// Shows the price and what the player has, and asks whether to buy.
class PanelBuildingBuyConfirm : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_buyButton, m_closeButton, m_panelPrice, m_panelHave)
  // Emits when the player agrees to buy. The panel is closed by then.
  Engine::Observable<Engine::Unit> Set(const BuildingShopDesign& goods);
  void OnStart() override;

 private:
  Engine::Child<Engine::Button> m_buyButton, m_closeButton;
  Engine::Child<PanelIconWithCount> m_panelPrice, m_panelHave;
};

// Tries out buildings on the player's land. A building only stays there if the player buys or applies it.
class UIBuildingShop : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, inputAction, m_scrollview, m_applyButton, m_buyButton, m_panelBuildingBuy, m_mainBodyPanel,
         m_panelSwipe)

  static void Show(const std::shared_ptr<LandModel>& land);
  void Set(std::shared_ptr<LandModel> land);
  void OnStart() override;
  void OnUIHide() override;

 private:
  void Select(const DesignPtr<BuildingShopDesign>& goods);
  void Choose(const Tavi::ElementPtr& element);
  bool CanBuy() const;
  void SetButtonInteractable();
  void StopBuying();
  void Buy();
  void Change(bool isBuy);

  // The furniture editor passes the same input file to UseInputAction.
  std::string inputAction = "Assets/Local/Input/Walk.json";
  Engine::Child<Tavi::RecycledScrollView> m_scrollview;
  Engine::Child<Engine::Button> m_applyButton, m_buyButton;
  Engine::Child<PanelBuildingBuyConfirm> m_panelBuildingBuy;
  Engine::Child<Engine::SceneObject> m_mainBodyPanel;
  Engine::Child<Tavi::OnPanelSwipe> m_panelSwipe;
  std::shared_ptr<LandModel> m_model;
  DesignPtr<BuildingShopDesign> m_design;
  DesignPtr<BuildingDesign> m_equippedDesign;  // the land's real building
  Engine::SubscriptionSet m_disposables;
  // Kept apart from m_disposables, so the subscription for a purchase can be replaced or ended
  // without touching the others.
  Engine::SerialSubscription m_disposableBuy;
  Engine::OneAtATime changing;
};

}  // namespace Game
