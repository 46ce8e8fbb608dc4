/*
 * Lets the player try out, buy and apply buildings for one land. Show opens the screen, and Set
 * binds it to the land and remembers the real building in m_equippedDesign. A tap on a row writes
 * the chosen building into the land model as a preview. Buying first goes through a confirmation
 * panel; both buying and applying end in Change, which sends the request. Changes of the items or
 * the land refresh the buttons, and hiding the screen restores m_equippedDesign and lets go of the
 * land.
 */
#include "game/housing/screens/ui_building_shop.h"

#include "core/virtual_camera_manager.h"
#include "engine/text_format.h"
#include "game/city/world_object_city.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/housing/land_object.h"
#include "game/housing/land_requests.h"
#include "game/world/world_manager.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Tavi::UIManager;

static ItemStorageModel& Items() { return ModelManager::Instance().Items(); }
static WorldObjectCity* City() { return WorldObjectCity::Current(); }

// ---------- buildings to choose from ----------

void BuildingShopListElementUI::OnCreate() { ClickBy(*m_button); }

void BuildingShopListElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& element = static_cast<BuildingShopListElement&>(*newElement);
  Object().SetName(Engine::Format("building {0}", element.design->buildingDesign->Id));
  m_icon->Set(element.design->buildingDesign);
  m_price->Set(element.design->price);
  // Replaces the subscription for the row's former element. The callback holds its own copies of
  // land and design, so it does not depend on the element.
  following = element.landModel->changed.Observe().Subscribe([this, land = element.landModel, goods = element.design] {
    bool isOwned = land->IsBuildingOwned(goods->buildingDesign);
    m_owned->SetActive(isOwned);
    m_price->Object().SetActive(!isOwned);
  });
}

void BuildingShopListElementUI::OnSelected(bool selected) {
  RecycledScrollViewElementUI::OnSelected(selected);
  m_selected->SetActive(selected);
}

void ScrollViewBuildingShopList::Set(std::shared_ptr<LandModel> land) {
  m_landmodel = std::move(land);
  View->Refresh();
}

void ScrollViewBuildingShopList::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<BuildingShopListElement>> elements;
  // All matches come in one go; a request that is no refresh, or that comes before a land is set,
  // gets an empty list.
  if (refresh && m_landmodel)
    for (auto& goods : DesignManager::Building::GetBuildingShopDesigns())
      if (goods->buildingDesign && goods->buildingDesign->Grade() == m_landmodel->design->Grade())
        elements.push_back(std::make_shared<BuildingShopListElement>(m_landmodel, goods));
  onDone(elements, true);
}

void PanelBuildingBuyConfirm::OnStart() {
  m_closeButton->Clicked().Subscribe([this] { Object().SetActive(false); }).AddTo(this);
}

Observable<Unit> PanelBuildingBuyConfirm::Set(const BuildingShopDesign& goods) {
  auto item = goods.price.itemDesign();
  Object().SetActive(true);
  m_panelPrice->Set(goods.price);
  m_panelHave->Set(item, Items().GetCountMainTypeAndId(goods.price.ItemType, goods.price.ItemId));
  m_buyButton->SetInteractable(Items().HasEnough(goods.price));
  // This only reports the press, and the caller has to subscribe to it to buy. Tap hides the panel
  // before the caller's handler runs.
  return m_buyButton->Clicked().Tap([this] { Object().SetActive(false); });
}

// ---------- the screen ----------

void UIBuildingShop::Show(const std::shared_ptr<LandModel>& land) {
  UIManager::Instance().Push(Tavi::UIUserType::UIBuildingShop, true).Get<UIBuildingShop>()->Set(land);
}

void UIBuildingShop::OnStart() {
  UIUser::OnStart();
  UseInputAction(inputAction);
  m_panelBuildingBuy->Object().SetActive(false);
  m_scrollview->OnClickAsObservable()
      .Subscribe([this](const Tavi::ElementPtr& element) { Choose(element); })
      .AddTo(this);
  m_buyButton->Clicked().Subscribe([this] { Buy(); }).AddTo(this);
  m_applyButton->Clicked().Subscribe([this] { Change(false); }).AddTo(this);
  m_panelSwipe->IsInputting.Subscribe([this](bool isInputting) { m_mainBodyPanel->SetActive(!isInputting); })
      .AddTo(this);
}

void UIBuildingShop::Set(std::shared_ptr<LandModel> land) {
  m_disposables.Clear();
  m_model = std::move(land);
  // Must be read before a building is tried out, since Choose overwrites buildingDesign on the
  // same model.
  m_equippedDesign = m_model->buildingDesign.Value();
  // A land that has just become the player's own comes with its building.
  if (m_equippedDesign && !m_model->IsBuildingOwned(m_equippedDesign)) m_model->AddBuilding(m_equippedDesign);
  m_scrollview->Object().Get<ScrollViewBuildingShopList>()->Set(m_model);
  Select(DesignManager::Building::GetBuildingShopDesign(m_equippedDesign));
  auto* city = City();
  if (auto* plot = city ? city->GetLandObject(m_model->landId()) : nullptr) {
    // Grade 1 gives 0, grade 3 gives 0.25 * 2 = 0.5.
    float height = 0.25f * float(m_model->design->Grade() - 1);  // larger lands have taller buildings
    Tavi::VirtualCameraManagerExtension::FocusLand(plot->Object(), height);
    city->focusedLandObject.Set(*plot);
  }
  m_disposables.Own(
      ModelManager::Instance().Items().changed.Observe().Merge(m_model->changed.Observe()).Subscribe([this] {
        SetButtonInteractable();
      }));
}

// Brings back the land's real building, if another one was only tried out.
void UIBuildingShop::OnUIHide() {
  if (!m_model) return;
  // The subscription must end before m_model becomes null, since SetButtonInteractable reads the
  // land.
  m_disposables.Clear();
  StopBuying();
  m_model->buildingDesign.Set(m_equippedDesign);
  m_model = nullptr;
  if (auto* city = City()) {
    Tavi::VirtualCameraManager::Instance().Back();
    city->focusedLandObject.Set(nullptr);
  }
}

void UIBuildingShop::Select(const DesignPtr<BuildingShopDesign>& goods) {
  m_design = goods;
  // Without goods an empty identifier is passed, and the conditions on m_design keep both buttons
  // disabled.
  m_scrollview->SelectById(goods ? std::int64_t(goods->Id) : Tavi::ElementId(), true);
}

void UIBuildingShop::Choose(const Tavi::ElementPtr& element) {
  StopBuying();  // the panel shows the price of another building
  Select(static_cast<BuildingShopListElement&>(*element).design);
  m_model->buildingDesign.Set(m_design->buildingDesign);
  SetButtonInteractable();
}

bool UIBuildingShop::CanBuy() const {
  return m_design && Items().HasEnough(m_design->price) && !m_model->IsBuildingOwned(m_design->buildingDesign);
}

void UIBuildingShop::SetButtonInteractable() {
  // An open confirmation panel closes here as soon as the items no longer suffice or the building
  // has become the player's own.
  if (!CanBuy()) StopBuying();
  m_buyButton->SetInteractable(CanBuy());
  // The comparison uses m_equippedDesign, because the land's buildingDesign may hold only a
  // preview.
  m_applyButton->SetInteractable(m_design && m_model->IsBuildingOwned(m_design->buildingDesign) &&
                                 m_design->buildingDesign != m_equippedDesign);
}

void UIBuildingShop::StopBuying() {
  // Ends the wait for the panel's button, so a later press cannot buy the former choice.
  m_disposableBuy.Dispose();
  m_panelBuildingBuy->Object().SetActive(false);
}

void UIBuildingShop::Buy() {
  if (m_design) m_disposableBuy = m_panelBuildingBuy->Set(*m_design).Subscribe([this] { Change(true); });
}

void UIBuildingShop::Change(bool isBuy) {
  changing.Start(PacketHandlerWorld::Land::LandBuildingChangeClient(m_model, m_design, isBuy),
                 [this, land = m_model, goods = m_design](bool accepted) {
                   // The answer may arrive after the screen was hidden, when m_model is null, or
                   // after it was set to another land. The remembered building and the selection
                   // then no longer concern this land and must stay as they are.
                   if (!accepted || land != m_model) return;
                   m_equippedDesign = land->buildingDesign.Value();
                   Select(goods);  // the player may have looked at another building meanwhile
                   SetButtonInteractable();
                 });
}

}  // namespace Game
