/*
 * Wires the buttons of the floor screen and runs the popup that renames, opens or closes a floor.
 * The main screen shows its buttons by ownership and checks again when the floor changes. The
 * popup keeps the values it was opened with, enables saving only when the input differs from them,
 * and closes itself once its request is answered.
 */
#include "game/housing/screens/ui_building_main.h"

#include "engine/utf8.h"
#include "game/housing/rooms/building_requests.h"
#include "game/housing/rooms/world_object_building.h"
#include "game/housing/screens/ui_house_expansion.h"
#include "game/housing/screens/ui_house_main.h"
#include "game/world/world_manager.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;
using Tavi::UIUserType;

void UIBuildingMain::OnStart() {
  UIUser::OnStart();
  auto* floor = WorldManager::Instance().CurrentWorld<WorldObjectBuilding>();
  auto showButtons = [=, this] {
    for (auto* button : {&m_buttonFurnitureEdit, &m_buttonExpand, &m_floorSettingButton})
      (*button)->Object().SetActive(floor && floor->IsOwned());
  };
  // Without a floor the buttons are hidden, and the subscriptions below are skipped because they
  // use the floor.
  if (!floor) return showButtons();
  floor->changed.Observe().Subscribe(showButtons).AddTo(this);
  OpensFurnitureEdit(*m_buttonFurnitureEdit, *this);
  m_buttonExpand->Clicked().Subscribe([=] { UIHouseExpansion::Show(*floor); }).AddTo(this);
  m_floorSettingButton->Clicked()
      .Subscribe([=] {
        UIManager::Instance().Push(UIUserType::FloorSettingPopup, true).Get<UIFloorSettingPopup>()->Set(*floor);
      })
      .AddTo(this);
}

void UIFloorSettingPopup::OnStart() {
  UIUser::OnStart();
  m_inputField->SetPlaceholder(GetString("ui_floor_name"));
  // Tap stores the new state before the merged stream reaches CanSave, which compares it.
  m_inputField->Changed()
      .AsUnit()
      .Merge(m_toggles->OnValueChangedAsObservable()
                 .Tap([this](int state) { m_currentState = OpenState(state); })
                 .AsUnit())
      .Subscribe([this] { m_saveButton->SetInteractable(CanSave()); })
      .AddTo(this);
  m_saveButton->Clicked().Subscribe([this] { Save(); }).AddTo(this);
}

void UIFloorSettingPopup::Set(const WorldObjectBuilding& floor) {
  // The old values are stored first, because setting the text and the toggle below can already
  // trigger CanSave.
  prevAlias = floor.Alias();
  m_prevState = m_currentState = floor.IsActive() ? OpenState::Open : OpenState::Close;
  m_inputField->SetText(prevAlias);
  (floor.IsActive() ? m_openToggle : m_closeToggle)->SetIsOn(true);
  m_saveButton->SetInteractable(CanSave());
}

bool UIFloorSettingPopup::CanSave() const {
  constexpr int longest = 10;
  auto& alias = m_inputField->GetText();
  // The length counts UTF-16 units, so a character outside the basic plane takes two: five such
  // emoji fill the ten.
  return Engine::Utf16Length(alias) <= longest && (alias != prevAlias || m_currentState != m_prevState);
}

void UIFloorSettingPopup::Save() {
  PacketHandlerWorld::Building::BuildingFloorSettingClient(m_inputField->GetText(), m_currentState == OpenState::Open)
      .Subscribe([this] { UIManager::Instance().Close(GetId()); })
      .AddTo(this);
}

}  // namespace Game
