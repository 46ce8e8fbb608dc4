/*
 * Runs the crafting screen, which switches between the recipes and the crafts in progress, shows
 * the selected recipe with its costs, and starts productions. Tabs, filter, sort order and station
 * all lead to `Refresh`, which passes the settings to one of the lists. The recipe list answers
 * with a selection that goes to the detail panel. A production started there changes the models,
 * and their signals bring the panel and the counters up to date.
 */
#include "game/shop/craft/ui_crafting.h"

#include <algorithm>
#include <cmath>

#include "core/duration.h"
#include "core/sound_triggers.h"
#include "engine/text_format.h"
#include "game/data/model/citizen_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/shop/craft/craft_requests.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using namespace DesignManager::Craft;
using Engine::Format;

void ConsumeItem::Set(const ItemWithCountDesign& material, int productionCount) {
  auto item = material.itemDesign();
  m_iconImage->Set(item->GetIconPath(0), true);
  if (m_gradeSelector) m_gradeSelector->Setup(item->Grade);
  m_nameText->SetText(item->Name);
  int owned = ModelManager::Instance().Items().GetCount(material.ItemId);
  // A recipe that takes 4 of a material needs 12 for 3 productions, so a player with 10 sees
  // "10/12" and the mark for a lack.
  int needed = material.Count * productionCount;
  m_countText->SetText(Format("{0}/{1}", owned, needed));
  if (m_lackingObject) m_lackingObject->SetActive(owned < needed);
}

// ---------- one recipe ----------

void CraftMenuDetail::OnStart() {
  m_productionCountAddBtn->Clicked().Subscribe([this] { SetCount(productionCount + 1); }).AddTo(this);
  m_productionCountSubtractBtn->Clicked().Subscribe([this] { SetCount(productionCount - 1); }).AddTo(this);
  m_productionCountMaxBtn->Clicked().Subscribe([this] { SetCount(design->productCount); }).AddTo(this);
  m_productionExecuteBtn->Clicked().Subscribe([this] { Execute(); }).AddTo(this);
  auto& models = ModelManager::Instance();
  // Both the stock and the running crafts affect what can be started. A signal may come before a
  // recipe is selected, so `Show` has to cope with a null `design`.
  models.inventoryChanged.Observe().Merge(models.Crafts().changed.Observe()).Subscribe([this] { Show(); }).AddTo(this);
}

void CraftMenuDetail::Setup(RecipePtr selected, int station) {
  design = std::move(selected);
  stationId = station;
  Object().SetActive(design != nullptr);
  if (design) SetCount(productionCount);  // the materials may suffice for fewer of the new recipe
}

// Lowers the wish until each material suffices. It only ever falls, so a material that was checked
// earlier still suffices at the end. With 7 owned and 2 needed for each production, a wish of 5
// becomes 3. The result can be 0.
int CraftMenuDetail::GetPossibleProductionCount(int wish) const {
  auto& items = ModelManager::Instance().Items();
  for (auto& material : design->consumeDatas)
    while (wish > 0 && items.GetCount(material.ItemId) < material.Count * wish) --wish;
  return wish;
}

void CraftMenuDetail::SetCount(int count) {
  // At least 1, even if the materials suffice for none, so that the panel can show what one
  // production takes. This also catches the subtract button at 1.
  productionCount = std::max(GetPossibleProductionCount(std::min(count, design->productCount)), 1);
  Show();
}

void CraftMenuDetail::Show() {
  if (!design) return;
  auto& models = ModelManager::Instance();
  int level = models.Citizen().level();
  m_product->Set(*design, productionCount);
  m_productDescriptionText->SetText(design->productDesign()->Desc);
  m_levelText->SetText(Format(GetString("ui_crafting_level"), design->level));
  if (m_lockObject) m_lockObject->SetActive(IsLocked(*design));
  m_rewardExpText->SetText(Format(GetString("ui_crafting_exp"), GetFinalRewardExp(*design, level, productionCount)));
  m_productionTimeText->SetText(Tavi::DurationText(GetFinalProductionTime(*design, level, productionCount)));
  for (std::size_t i = 0; i < m_consumeItems.size(); ++i) {
    bool isNeeded = i < design->consumeDatas.size();
    m_consumeItems[i]->Object().SetActive(isNeeded);
    if (isNeeded) m_consumeItems[i]->Set(design->consumeDatas[i], productionCount);
  }
  // Null without a station, which leaves the tax text empty. The commission and the total price
  // are then worked out without one too.
  auto station = stationId > 0 ? GetStationDesign(stationId) : nullptr;
  auto commission = GetCommission(*design, station.get(), productionCount);
  // The rate is a fraction and is shown as a percentage, rounded up: 0.125 gives 13.
  m_taxText->SetText(station ? Format(GetString("ui_crafting_tax_prompt"), int(std::ceil(station->chargeRate * 100)))
                             : "");
  m_commissionGold->Set({TypeDesign::ItemMainType::Gold, 0, commission.gold});
  m_commissionGold->Object().SetActive(commission.gold > 0);
  m_commissionGem->Set({TypeDesign::ItemMainType::Gem, 0, commission.gem});
  m_commissionGem->Object().SetActive(commission.gem > 0);
  m_productionCountText->SetText(std::to_string(productionCount));

  bool isCraftable = models.IsCraftable(stationId, *design);
  // These stay enabled at the ends of the range, since `SetCount` brings any count back into it.
  for (auto* button : {&m_productionCountAddBtn, &m_productionCountSubtractBtn, &m_productionCountMaxBtn})
    (*button)->SetInteractable(isCraftable);
  m_productionExecuteBtn->SetInteractable(
      isCraftable && productionCount <= design->productCount &&
      models.Items().HasEnough(GetTotalPrice(*design, station.get(), productionCount)));
}

// The panel isn't refreshed here: on success the request changes the models, and their signals
// call `Show`.
void CraftMenuDetail::Execute() {
  PacketHandlerWorld::Craft::Start(stationId, design->Id, productionCount)
      .Subscribe([this] { Tavi::SoundTrigger::PlayOf(Object()); })
      .AddTo(this);
}

// ---------- the screen ----------

Tavi::ScreenId UICrafting::GetId() const { return Tavi::UIUserType::Craft; }

void UICrafting::OnStart() {
  UIUser::OnStart();
  // Subscribed before anything below can refresh the list, so that the first selection reaches the
  // panel.
  m_craftMenuScrollView->Selected()
      .Subscribe([this](const RecipePtr& recipe) { m_detail->Setup(recipe, stationId.Value()); })
      .AddTo(this);
  m_changeFilterBtn->Clicked()
      .Subscribe([this] {
        // `Max` is the number of filters, so after `Able` comes `All` again: (2 + 1) % 3 = 0.
        filterType = (filterType + 1) % CraftMenuScrollView::Max;
        Refresh();
      })
      .AddTo(this);
  m_sortDirectionToggle->OnValueChangedAsObservable().Skip(1).Subscribe([this] { Refresh(); }).AddTo(this);
  for (std::size_t i = 0; i < m_viewTypeToggles.size(); ++i)
    m_viewTypeToggles[i]
        ->OnValueChangedAsObservable()
        .Subscribe([this, type = CraftViewType(i)](bool on) {
          // A toggle also reports being switched off, which mustn't select its view.
          if (on) OnToggleChanged(type);
        })
        .AddTo(this);
  stationId.Subscribe([this](int) { Refresh(); }).AddTo(this);
  auto& models = ModelManager::Instance();
  models.Crafts()
      .changed.Observe()
      .Merge(models.Citizen().levelChanged.Observe())
      .Subscribe([this] { UpdateCountInfo(); })
      .AddTo(this);
}

void UICrafting::OnToggleChanged(CraftViewType type) {
  viewType = type;
  bool isWhole = type == CraftViewType::All;
  // The keys end in the number of the view, so `Vehicle` reads "ui_crafting_tab_3".
  m_titleText->SetText(GetString(isWhole ? "ui_menu_crafting" : Format("ui_crafting_tab_{0}", int(type))));
  Refresh();
}

void UICrafting::Refresh() {
  bool isMenu = viewType != CraftViewType::Crafting;
  m_craftingObject->SetActive(!isMenu);
  m_recipeMenuObject->SetActive(isMenu);
  m_changeFilterBtn->Object().SetActive(isMenu);
  m_offLine->SetActive(stationId.Value() == 0);
  m_filterText->SetText(GetString(Format("ui_crafting_filter_{0}", filterType)));
  bool isDescending = m_sortDirectionToggle->isOn();
  if (isMenu)
    m_craftMenuScrollView->Show(viewType, filterType, isDescending, stationId.Value());
  else
    m_craftingScrollView->Show(isDescending, stationId.Value());
}

void UICrafting::UpdateCountInfo() {
  auto& models = ModelManager::Instance();
  auto& crafts = models.Crafts();
  m_countInfoText->SetText(Format("{0} / {1}", crafts.count(), models.Citizen().design()->simulCraftCount));
  // A finished craft outranks running ones: 2 if at least one is ready, 1 if all are still
  // running, 0 if there are none.
  m_craftingState->Set(crafts.CompletedCount() > 0 ? 2 : crafts.count() > 0 ? 1 : 0);
}

void CratfStationObject::DoInteraction() {
  using Tavi::UIManager, Tavi::UIUserType;
  // Setting the station is enough, since the screen refreshes through its own subscription to it.
  UIManager::Instance().Push(UIUserType::Craft, true).Get<UICrafting>()->SetStationId(stationId);
}

}  // namespace Game
