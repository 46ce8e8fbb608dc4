/*
 * Shows who owns a land, what stands on it and which floors can be entered, first in a small popup
 * and then on a detailed screen with two panels. The land index and the details are passed from
 * the popup to the screen, while the LandModel is fetched from the storage and redraws the texts
 * through its changed signal. The details are those from when the popup was opened, so the live
 * model is asked as well wherever the owner matters. Each Set replaces the subscriptions of the
 * one before, so the screens can be used again for another land.
 */
#include "game/housing/screens/ui_land_information.h"

#include <algorithm>

#include "core/runtime_setting.h"
#include "engine/application.h"
#include "engine/render/rich_text.h"
#include "engine/text_format.h"
#include "game/city/world_object_city.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/land_object.h"
#include "game/housing/screens/ui_building_shop.h"
#include "game/quest/navigation_manager.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/world_manager.h"
#include "net/packet_lists.h"
#include "net/schema/housing.h"
#include "rules/design/client_config.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Format;
using Tavi::UIManager;
using Tavi::UIUserType;

static LandStorageModel& Lands() { return ModelManager::Instance().Lands; }
// Missing details and a user index of 0 both mean that no owner is known.
static bool HasOwner(const LandDetails& details) { return details && details->UserIndex(); }

// `format` is for the owner's name. The name isn't known if somebody else gets the land while its details are open.
static std::string OwnerOf(const LandModel& land, const LandDetails& details, const std::string& format) {
  // The player's own land comes first, because the details may be older than the purchase. If they
  // name no owner, the live model decides: an index other than 0 means that somebody has taken the
  // land since, and 0 that nobody has it.
  if (IsOwnLand(land)) return Format(format, ModelManager::Instance().GetUserModel().UserName);
  // Tags are removed from the name, or the text would treat them as markup.
  if (HasOwner(details)) return Format(format, Engine::WithoutTags(Tavi::ToText(details->UserName())));
  return GetString(land.UserIndex() ? "ui_land_just_taken" : "ui_land_not_owned");
}

// ---------- the popup ----------

void UILandInformationPopup::Show(int landIndex, const LandDetails& details) {
  auto& screen = UIManager::Instance().Push(UIUserType::UILandInformationPopup);
  screen.Get<UILandInformationPopup>()->Set(landIndex, details);
}

const LandDesign& UILandInformationPopup::SetInformation(int landIndex) {
  auto design = DesignManager::Building::GetLandDesign(landIndex);
  m_textAddress->SetText(design->Address());
  if (m_gradeSelector) m_gradeSelector->Setup(design->Grade());
  return *design;
}

// Set passes opposite values for the first two, so either the details button or the state text
// shows. The way button belongs to SetFindMyLandDirection alone.
void UILandInformationPopup::ShowMode(bool isDetail, bool isState, bool isWay) {
  m_buttonSpecificInform->Object().SetActive(isDetail);
  m_textState->Object().SetActive(isState);
  m_buttonFindDirection->Object().SetActive(isWay);
}

void UILandInformationPopup::Set(int landIndex, const LandDetails& details) {
  auto& design = SetInformation(landIndex);
  // A land that isn't for sale still has details if somebody owns it. Only one that is neither
  // tradable nor owned shows the text instead of the button.
  bool isDetail = design.IsTradable || HasOwner(details);
  ShowMode(isDetail, !isDetail, false);
  m_textState->SetText(GetString("ui_land_not_for_sale"));
  // The land may get an owner while the details lie over this popup.
  auto land = Lands().Get(landIndex);
  // The land and the details are captured as copies, because the caller's reference may be gone
  // when the model changes.
  following = land->changed.Observe().Subscribe([=, this] {
    m_textFloor->SetText(FloorsOfLand(*land->design));
    m_textOwnerName->SetText(OwnerOf(*land, details, "{0}"));
  });
  // Shares its member with the handler of the way button, so setting up one mode also removes the
  // click handler of the other.
  m_disposable = m_buttonSpecificInform->Clicked().Subscribe([=] {
    auto& screen = UIManager::Instance().Push(UIUserType::UILandSpecificInformationPopup, true);
    screen.Get<UILandSpecificInformationPopup>()->Set(landIndex, details);
  });
}

void UILandInformationPopup::SetFindMyLandDirection(int landIndex) {
  // If an earlier Set were still followed, a change to that land would overwrite the floor and
  // owner texts written below.
  following.Dispose();
  SetInformation(landIndex);
  ShowMode(false, false, true);
  m_textFloor->SetText("");
  m_textOwnerName->SetText(ModelManager::Instance().GetUserModel().UserName);
  m_disposable = m_buttonFindDirection->Clicked().Subscribe([=] {
    // Looked up at the click, not when the popup opens, so it fits the city of that moment.
    // Without a city or a land object, ShowLand gets null.
    auto* city = WorldObjectCity::Current();
    auto* land = city ? city->GetLandObject(landIndex) : nullptr;
    NavigationManager::Instance().ShowLand(land ? &land->Object() : nullptr);
    UIManager::Instance().BackAll();
  });
}

// ---------- the detailed screen ----------

void UILandSpecificInformationPopup::OnStart() {
  UIUser::OnStart();
  // One toggle drives both panels: on shows the default information, off the floors.
  m_defaultInfoToggle->OnValueChangedAsObservable()
      .Subscribe([this](bool on) {
        m_defaultLandInformationPanel->Object().SetActive(on);
        m_buildingFloorInformationPanel->Object().SetActive(!on);
      })
      .AddTo(this);
}

void UILandSpecificInformationPopup::Set(int landIndex, const LandDetails& details) {
  m_defaultLandInformationPanel->Set(landIndex, details);
  // The floors change when the land gets a new owner.
  following = Lands().Get(landIndex)->changed.Observe().Subscribe(
      [=, this] { m_buildingFloorInformationPanel->Set(landIndex); });
  // The screen may have been left on the floors the last time, so each Set goes back to the
  // default information.
  m_defaultInfoToggle->SetIsOn(true);
}

void DefaultLandInformationPanel::OnStart() {
  m_landBuyButton->Clicked()
      .Subscribe([this] {
        // Checked again at the click, since the button only reflects the state at the last Show.
        if (CanBuyLand(*land)) Engine::Application::Current().OpenUrl(DesignManager::ClientConfig().OpenSeaUrl);
      })
      .AddTo(this);
  m_landCertificationButton->Clicked()
      .Subscribe([this] {
        if (CanBuyLand(*land)) UIManagerExtension::Instance().ShowLandCertificationPage();
      })
      .AddTo(this);
  // Captures the panel and not the land, so this handler, made once, uses the land of the latest
  // Set.
  m_changeAppearanceButton->Clicked().Subscribe([this] { UIBuildingShop::Show(land); }).AddTo(this);
}

void DefaultLandInformationPanel::Set(int landIndex, const LandDetails& details) {
  // The old callbacks read the land member, so they have to end before it changes. Otherwise a
  // change to the former land would redraw the new one with outdated details.
  m_disposables.Clear();
  land = Lands().Get(landIndex);
  auto& design = *land->design;
  m_textAddress->SetText(design.Address());
  m_textSize->SetText(
      Format("{0} : {1} {2}", GetString("ui_land_size"), design.GetSize(), GetString("ui_land_size_square_meter")));
  m_disposables.Own(land->buildingDesign.Subscribe([this](const DesignPtr<BuildingDesign>& building) {
    m_landIconPanel->Set(building);
    // The icon panel is also told when there is no building, but a grade can only be read from an
    // existing one.
    if (building && m_landGradeSelector) m_landGradeSelector->Setup(building->Grade());
  }));
  m_disposables.Own(land->changed.Observe().Subscribe([=, this] { Show(details); }));
}

void DefaultLandInformationPanel::Show(const LandDetails& details) {
  m_textFloor->SetText(FloorsOfLand(*land->design));
  // The label becomes part of the format: with "Owner" as the label and the name Player1, the line
  // reads "Owner : Player1". Without a known owner, the message from OwnerOf replaces the whole
  // line, label included.
  m_textOwnerName->SetText(OwnerOf(*land, details, GetString("ui_land_own") + " : {0}"));
  bool mayBuy = CanBuyLand(*land) && !Tavi::RuntimeSetting::Instance().IsAppleReview();
  m_landBuyButton->Object().SetActive(mayBuy);
  m_landCertificationButton->Object().SetActive(mayBuy);
  m_changeAppearanceButton->Object().SetActive(IsOwnLand(*land));
}

// ---------- its floors ----------

void BuildingFloorInformationPanel::Set(int landIndex) {
  auto land = Lands().Get(landIndex);
  std::size_t count = 0;
  // The list may be missing and may contain empty entries. Those are skipped without using up a
  // row, so the rows shown have no gaps.
  if (auto* floors = Lands().GetBuildingFloors(landIndex)) {
    for (auto& floor : *floors)
      if (floor) Row(count++).Set(floor.get(), land);
  }
  // A land without floors still gets one row, which stands for floor 1.
  if (!count) Row(count++).Set(nullptr, land);
  // Rows left from a land with more floors are hidden and kept for later. With 5 rows and 2
  // floors, rows 0 and 1 are filled and rows 2 to 4 are hidden.
  for (; count < m_elements.size(); ++count) m_elements[count]->Object().SetActive(false);
}

// The first row is the template itself, and further rows are copies of it under the same parent.
// The index may be at most the number of existing rows, which holds because Set asks for them in
// order.
BuildingFloorInformationPanelElementUI& BuildingFloorInformationPanel::Row(std::size_t index) {
  if (m_elements.empty()) m_elements.push_back(m_element);
  if (index == m_elements.size())
    m_elements.push_back(
        m_element->Object().Copy(m_element->Object().Parent()).Get<BuildingFloorInformationPanelElementUI>());
  // A row used again may have been hidden by an earlier Set.
  m_elements[index]->Object().SetActive(true);
  return *m_elements[index];
}

void BuildingFloorInformationPanelElementUI::OnStart() {
  m_moveButton->Clicked()
      .Subscribe([this] {
        // The point is recorded before the world changes, while the player is still in the old
        // one.
        WorldManager::Instance().SetLastPlayerPoint();
        WorldManager::Instance().ChangeWorldBuilding(*land, m_floor);
      })
      .AddTo(this);
}

void BuildingFloorInformationPanelElementUI::Set(const BuildingFloorModel* floor,
                                                 const std::shared_ptr<LandModel>& newLand) {
  land = newLand;
  // Without a floor record the row stands for floor 1, and whether the land is tradable decides if
  // it reads as open.
  m_floor = floor ? floor->floor : 1;
  bool isOpen = floor ? floor->active : land->design->IsTradable;
  auto& config = DesignManager::ClientConfig();
  m_floorText->SetText(Format("{0}F", m_floor));
  // The outer colour shows if the table names one that the game doesn't know.
  m_stateText->SetText(Format("<color=#26324B><color={0}>{1}</color></color>",
                              isOpen ? config.FloorStateFontColorOpen : config.FloorStateFontColorClose,
                              GetString(isOpen ? "ui_floor_open_text" : "ui_floor_close_text")));
  // Tags are taken out here as well, so an alias can't change the look of the row.
  m_aliasText->SetText(floor ? Engine::WithoutTags(floor->alias) : "");
  // Hidden only for a floor that has a record, is inactive and isn't on the player's own land.
  // Owners can therefore enter their closed floors.
  m_moveButton->Object().SetActive(!floor || floor->active || IsOwnLand(*land));
}

}  // namespace Game
