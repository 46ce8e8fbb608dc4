/*
 * Enlarges a room cell by cell, or hides and shows cells that were bought before. The screen, its
 * map and its two panels work on one HouseModel, which holds the mode and the unsaved choices; its
 * changed signal makes the panels refresh their numbers and buttons. Set has to run before any
 * button is used, because it fills the house pointer. Buying and saving both go through
 * AskAndClose, while leaving or switching the mode throws the unsaved choices away.
 */
#include "game/housing/screens/ui_house_expansion.h"

#include <algorithm>

#include "engine/text_format.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/rooms/room_world.h"
#include "game/world/world_manager.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Tavi::UIManager;

// Asks the player, changes the room, and closes the screen once the server has agreed.
template <class F>
static Engine::Subscription AskAndClose(F change) {
  // A "no" is filtered out, so nothing is sent and the screen stays open. The room is looked up
  // only after the answer, since the player may no longer be in one by then; in that case the
  // empty observable emits nothing and Close isn't reached.
  return UIManager::Instance()
      .ShowPopupYesOrNo("", GetString("ui_house_save_change_message"))
      .Filter([](bool yes) { return yes; })
      .FlatMap([=] {
        auto* room = WorldManager::Instance().CurrentWorld<RoomWorld>();
        return room ? change(*room) : Observable<Unit>::Empty();
      })
      .Subscribe([] { UIManager::Instance().Close(Tavi::UIUserType::HouseExpansion); });
}

// Default cells count neither as bought nor as available. With 40 cells, 16 of them default, and 4
// bought, the text is "4/24". The size is cast to int so that the subtraction is signed.
static std::string CountOfCells(const HouseModel& house) {
  return Engine::Format("{0}/{1}", house.GetCurrentExpansionCount(),
                        int(house.GetCells().size()) - house.GetDefaultCellCount());
}

// ---------- buying ----------

void PanelHouseExpansionInfo::OnStart() {
  m_buttonBuyGold->Clicked().Subscribe([this] { BuyCell(MainType::Gold); }).AddTo(this);
  m_buttonBuyGem->Clicked().Subscribe([this] { BuyCell(MainType::Gem); }).AddTo(this);
}

// The number of bought cells is read once and handed to each later Show. A purchase closes the
// screen, and the next Set reads the number anew.
void PanelHouseExpansionInfo::Set(HouseModel& newHouse) {
  constexpr int gold = 101, gem = 201;
  house = &newHouse;
  int owned = house->GetCurrentExpansionCount();
  m_textCurrent->SetText(CountOfCells(*house));
  auto& items = ModelManager::Instance().Items();
  // Set runs again whenever the player comes back to this mode. Without the Clear, each return
  // would add three more subscriptions.
  following.Clear();
  following.Own(items.ObserveCount(gold).Subscribe([this](int count) { m_goldHeld->Set(count); }));
  following.Own(items.ObserveCount(gem).Subscribe([this](int count) { m_gemHeld->Set(count); }));
  following.Own(house->changed.Observe().Subscribe([=, this] { Show(owned); }));
}

void PanelHouseExpansionInfo::Show(int owned) {
  int picked = int(house->cellsToExpand.Get().size());
  m_textBasket->SetText(std::to_string(picked));
  // The level is the one the room would have after the purchase: with 4 cells bought and 3 picked,
  // it is looked up for 7.
  m_textLevel->SetText(std::to_string(house->GetExpansionLevel(picked + owned)));
  auto show = [&](MainType type, PanelCount& panel, Engine::Button& button) {
    int cost = house->GetRequiredExpansionPrice(type, picked).Count;
    panel.Set(cost);
    // A cost of 0 disables the button, although any amount held would cover it. With a cost of 300
    // the player needs at least 300 of that currency.
    button.SetInteractable(cost && ModelManager::Instance().Items().GetCount(type) >= cost);
  };
  show(MainType::Gold, *m_goldCost, *m_buttonBuyGold);
  show(MainType::Gem, *m_gemCost, *m_buttonBuyGem);
}

void PanelHouseExpansionInfo::BuyCell(MainType type) {
  // Without picked cells there is no question to ask. The type is captured by value because the
  // answer comes after this method has returned.
  if (house->HasChangesInExpand()) AskAndClose([=](RoomWorld& room) { return room.SendCellBuy(type); }).AddTo(this);
}

// ---------- hiding ----------

void PanelHouseTileManagementInfo::OnStart() {
  m_buttonReset->Clicked().Subscribe([this] { house->ClearManagingTiles(); }).AddTo(this);
  m_buttonSave->Clicked().Subscribe([this] { Save(); }).AddTo(this);
}

void PanelHouseTileManagementInfo::Set(HouseModel& newHouse) {
  house = &newHouse;
  m_textCurrent->SetText(CountOfCells(*house));
  // The assignment ends the subscription from an earlier Set, so the panel follows one house at a
  // time.
  following = house->changed.Observe().Subscribe([this] { Show(); });
}

void PanelHouseTileManagementInfo::Show() {
  int owned = house->GetCurrentExpansionCount();
  // Counts the bought cells that are visible now, before the unsaved choices. Default cells are
  // left out because the expansion count leaves them out too.
  int shown = int(std::ranges::count_if(
      house->GetCells(), [](auto& cell) { return cell->isOwn() && !cell->isDefaultType && !cell->isHide(); }));
  // The unsaved choices are added on top. With 10 bought, 7 shown, 2 to activate and 1 to hide,
  // the change is 1, which gives 8 active and 2 inactive; the two always add up to the bought
  // cells. The casts let the change go below zero when more cells are hidden than activated.
  int change = int(house->cellsToActivate.Get().size()) - int(house->cellsToHide.Get().size());
  m_textActive->Set(shown + change);
  m_textInactive->Set(owned - shown - change);
  for (auto* button : {&m_buttonReset, &m_buttonSave}) (*button)->SetInteractable(house->HasChangesInManagingTiles());
}

void PanelHouseTileManagementInfo::Save() {
  AskAndClose([](RoomWorld& room) { return room.SendCellSetting(); }).AddTo(this);
}

// ---------- the screen ----------

void UIHouseExpansion::OnUIShow() { FurnitureEditingManager::Instance().IsCellEditingMode.Set(true); }
// Undoes OnUIShow, so the editing mode doesn't outlast the screen.
void UIHouseExpansion::OnUIHide() { FurnitureEditingManager::Instance().IsCellEditingMode.Set(false); }

void UIHouseExpansion::OnStart() {
  UIUser::OnStart();
  SetCustomBackButtonHandler([this] { ClickButtonBack(); });
  m_buttonBack->Clicked().Subscribe([this] { ClickButtonBack(); }).AddTo(this);
  // The index of a toggle is cast to its mode, so the order of m_toggles must match the values of
  // CellManageType.
  for (std::size_t i = 0; i < m_toggles.size(); ++i)
    m_toggles[i]
        ->OnValueChangedAsObservable()
        .Skip(1)
        .Subscribe([=, this](bool on) {
          // Three events are ignored: a toggle going off, as the one going on does the work; a
          // value that comes before Set has given a house; and a toggle for the mode that is
          // already active, which is what Set causes.
          if (!on || !house || house->cellManageType() == CellManageType(i)) return;
          // Must come before the switch, because Discard decides by the current mode what to
          // clear. Afterwards it would clear the new mode's choices and leave the old ones.
          Discard();
          OnChangeToggle(CellManageType(i));
        })
        .AddTo(this);
}

void UIHouseExpansion::Show(const RoomWorld& room) {
  if (!room.houseModel()) return;
  auto& screen = UIManager::Instance().Push(Tavi::UIUserType::HouseExpansion, true);
  screen.Get<UIHouseExpansion>()->Set(CellManageType::Expansion, *room.houseModel());
}

void UIHouseExpansion::Set(CellManageType mode, HouseModel& newHouse) {
  house = &newHouse;
  m_panelMap->Set(newHouse);
  // Runs before the toggle is switched on, so the toggle's handler finds the mode already set and
  // does nothing. The panels are also filled if the toggle was on before and reports no change.
  OnChangeToggle(mode);
  m_toggles.at(std::size_t(mode))->SetIsOn(true);
}

void UIHouseExpansion::OnChangeToggle(CellManageType mode) {
  // The mode is kept in the model, where Discard and ClickButtonBack read it again.
  house->SetTileManageType(mode);
  bool isManaging = mode == CellManageType::Management;
  m_panelInfo->Object().SetActive(!isManaging);
  m_panelManagement->Object().SetActive(isManaging);
  isManaging ? m_panelManagement->Set(*house) : m_panelInfo->Set(*house);
}

void UIHouseExpansion::Discard() {
  house->cellManageType() == CellManageType::Management ? house->ClearManagingTiles() : house->ClearExpand();
}

void UIHouseExpansion::ClickButtonBack() {
  bool hasChanges = house->cellManageType() == CellManageType::Management ? house->HasChangesInManagingTiles()
                                                                          : house->HasChangesInExpand();
  if (!hasChanges) return UIManager::Instance().Back();
  // A "no" leaves both the screen and the choices as they are. After a "yes" the choices must be
  // cleared explicitly, since they are in the model and closing the screen alone wouldn't remove
  // them.
  asking.Follow(UIManager::Instance().ShowPopupYesOrNo("", GetString("ui_house_has_change_message")), [this](bool yes) {
    if (!yes) return;
    Discard();
    UIManager::Instance().Back();
  });
}

}  // namespace Game
