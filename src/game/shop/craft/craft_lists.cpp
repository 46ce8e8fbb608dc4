/*
 * Fills two scrolling lists, one of recipes and one of crafts in progress, along with their rows.
 * `Show` stores the settings and refreshes the view, for which `Request` collects the elements,
 * sorts them by level and hands them over in one batch; a row then reads its element in `Set`. The
 * recipe list also reports its selection to subscribers, while the rows of crafts update
 * themselves every second and send requests to the server.
 */
#include "game/shop/craft/craft_lists.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "core/debugger.h"
#include "core/duration.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "game/data/model/citizen_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/shop/craft/craft_requests.h"
#include "ui/ui_manager.h"

namespace Game {

using namespace DesignManager::Craft;
using Engine::Format;
using MainType = TypeDesign::ItemMainType;

void PanelCraftProduct::Set(const RecipeDesign& recipe, int productions) {
  auto item = recipe.productDesign();
  m_iconImage->Set(item->GetIconPath(0), true);
  if (m_productGradeSelector) m_productGradeSelector->Setup(item->Grade);
  if (m_recipeGradeSelector) m_recipeGradeSelector->Setup(recipe.recipeGrade);
  m_amountText->SetText(std::to_string(recipe.productCount * productions));
  m_productNameText->SetText(item->Name);
  // The condition serves as an index into the colours, so their order must follow that enum. A
  // condition without a colour leaves the name as it was.
  auto condition = std::size_t(GetCraftCondition(recipe, ModelManager::Instance().Citizen().level()).condition);
  if (condition < m_craftConditionColors.size()) m_productNameText->SetColor(m_craftConditionColors[condition]);
  m_productMainTypeText->SetText(ItemTypeHelpers::GetMainTypeString(item->Type.MainType));
}

bool IsLocked(const RecipeDesign& recipe) {
  // The citizen's design holds the highest grade that is open, so a recipe of exactly that grade
  // isn't locked.
  return ModelManager::Instance().Citizen().design()->unlockCraftGrade < recipe.recipeGrade;
}

template <class List, class LevelOf>
static void SortByLevel(List& list, bool isDescending, LevelOf levelOf) {
  // Stable, so elements of the same level keep the order in which they were collected, whichever
  // direction is chosen.
  std::ranges::stable_sort(
      list, [=](auto& a, auto& b) { return isDescending ? levelOf(*a) > levelOf(*b) : levelOf(*a) < levelOf(*b); });
}

// ---------- what can be made ----------

void CraftMenuRecipe::OnCreate() { ClickBy(*m_selectButton); }

void CraftMenuRecipe::Set(const Tavi::ElementPtr& newElement) {
  auto& recipe = *static_cast<CraftMenuElement&>(*newElement).design;
  m_product->Set(recipe);
  m_levelText->SetText(Format(GetString("ui_crafting_level"), recipe.level));
  int level = ModelManager::Instance().Citizen().level();
  m_rewardExpText->SetText(Format(GetString("ui_crafting_exp"), GetFinalRewardExp(recipe, level, 1)));
  m_productionTimeText->SetText(Tavi::DurationText(GetFinalProductionTime(recipe, level, 1)));
  if (m_lockObject) m_lockObject->SetActive(IsLocked(recipe));
}

void CraftMenuRecipe::OnSelected(bool selected) {
  RecycledScrollViewElementUI::OnSelected(selected);
  if (m_selectedImage) m_selectedImage->SetActive(selected);
}

void CraftMenuScrollView::OnStart() {
  View->OnClickAsObservable().Subscribe([this](const Tavi::ElementPtr& element) { Select(element); }).AddTo(this);
}

void CraftMenuScrollView::Show(CraftViewType view, int filter, bool isDescending, int station) {
  viewType = view;
  filterType = filter;
  sortDirection = isDescending;
  stationId = station;
  View->Refresh(true);
}

// The table of recipes may name items that the other tables still lack.
static bool HasUnknownItems(const RecipeDesign& recipe) {
  return !CanBeCollected(recipe.Id) || std::ranges::any_of(recipe.consumeDatas, [](auto& material) {
    return !DesignManager::Item::ItemDesignContains(material.ItemId);
  });
}

bool CraftMenuScrollView::IsVisibleItem(const RecipeDesign& recipe) const {
  // Comes first, so that a recipe with gaps in the tables doesn't reach the lookup of its product
  // below.
  if (HasUnknownItems(recipe)) return false;
  if (filterType == Unlock && IsLocked(recipe)) return false;
  if (filterType == Able && !GetCraftCondition(recipe, ModelManager::Instance().Citizen().level()).possible)
    return false;
  if (stationId > 0 && GetStationDesign(stationId)->stationGrade < recipe.recipeGrade) return false;
  // The views from `Costume` on run parallel to the item types from `Costume` on, so a constant
  // offset turns one into the other. If the type `Costume` were 10, the offset would be 10 - 2 =
  // 8, and the view `Vehicle`, which is 3, would ask for type 11. Reordering either enum breaks
  // this.
  constexpr int firstType = int(MainType::Costume) - int(CraftViewType::Costume);
  return viewType <= CraftViewType::All || int(recipe.productDesign()->Type.MainType) == int(viewType) + firstType;
}

void CraftMenuScrollView::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<CraftMenuElement>> elements;
  if (refresh)
    for (auto& recipe : GetRecipeDesigns())
      if (IsVisibleItem(*recipe)) elements.push_back(std::make_shared<CraftMenuElement>(recipe));
  SortByLevel(elements, sortDirection, [](auto& element) { return element.design->level; });
  onDone(elements, true);
  // Runs after the elements are handed over, because `Select` marks the element in the view. An
  // empty list emits null, so that subscribers drop the recipe they had.
  if (refresh) Select(elements.empty() ? nullptr : elements.front());
}

void CraftMenuScrollView::Select(const Tavi::ElementPtr& element) {
  if (element) View->SelectByElement(element, true);
  selected.OnNext(element ? static_cast<CraftMenuElement&>(*element).design : nullptr);
}

// ---------- what is being made ----------

void CraftingRecipe::OnCreate() {
  m_cancleBtn->Clicked().Subscribe([this] { Cancel(); }).AddTo(this);
  m_immediatelyCompleteBtn->Clicked()
      .Subscribe([this] {
        int value = model->design()->shortenPriceValue;
        Tavi::Debugger::Log(Tavi::LogCategory::Default, Format("shortenPriceValue = {0}, count = {1}, remainRate = {2}",
                                                               value, model->count, model->remainRate()));
        // The price is worked out again at the click, so it fits the time that is left now and not
        // the one at the last tick.
        PacketHandlerWorld::Craft::ImmediatelyDone(model->stationId, ShortenPrice().Count).Subscribe().AddTo(this);
      })
      .AddTo(this);
  m_receiveBtn->Clicked().Subscribe([this] { Receive(); }).AddTo(this);
}

void CraftingRecipe::Set(const Tavi::ElementPtr& newElement) {
  auto& element = static_cast<CraftingElement&>(*newElement);
  model = element.model;
  online = element.online;
  m_product->Set(*model->design(), model->count);
  if (!HasShortenPrice()) Tavi::Debugger::Error(Tavi::LogCategory::Default, "Undefined Price");
  UpdateProgress();
  // Rows are reused, so the assignment also ends the ticking for the craft that this row showed
  // before.
  ticking = Engine::Every(1, Engine::TimeKind::Real).Subscribe([this] { UpdateProgress(); });
}

// The remaining time can only be bought for gold or gems.
bool CraftingRecipe::HasShortenPrice() const {
  auto type = model->design()->shortenPriceMainType;
  return type == MainType::Gold || type == MainType::Gem;
}

ItemWithCountDesign CraftingRecipe::ShortenPrice() const {
  auto recipe = model->design();
  // Rounded up, so a fraction is never given away: with 0.25 of the time left, a value of 10 and a
  // count of 3, the price is ceil(0.25 * 30) = ceil(7.5) = 8.
  int price = int(std::ceil(model->remainRate() * float(recipe->shortenPriceValue * model->count)));
  return {recipe->shortenPriceMainType, 0, price};
}

void CraftingRecipe::UpdateProgress() {
  bool isReady = model->completed();
  auto price = ShortenPrice();
  m_craftingProgress->SetRate(model->progressRate());
  m_craftingRemainText->SetText(isReady ? GetString("ui_crafting_ready") : Tavi::DurationText(model->nowRemain()));
  bool isForSale = !isReady && HasShortenPrice();
  m_shortenPrice->Object().SetActive(isForSale);
  if (isForSale) m_shortenPrice->Set(price);
  // Cancelling and receiving are offered only at the station, while finishing early works from
  // anywhere. Away from the station, a finished craft shows a hint instead of the button.
  m_cancleBtn->Object().SetActive(!isReady && online);
  m_immediatelyCompleteBtn->Object().SetActive(!isReady);
  m_immediatelyCompleteBtn->SetInteractable(isForSale && ModelManager::Instance().Items().HasEnough(price));
  m_receiveBtn->Object().SetActive(isReady && online);
  m_receiveHintText->Object().SetActive(isReady && !online);
}

// The row may be given another craft while the question is open, so the handler keeps the craft
// that the question was about instead of reading `model` later.
void CraftingRecipe::Cancel() {
  Tavi::UIManager::Instance()
      .ShowPopupYesOrNo("", GetString("ui_crafting_cancel_question"))
      .Subscribe([this, craft = model](bool yes) {
        bool isLate = craft->completed();  // it became ready while the question was open
        if (yes && !isLate) PacketHandlerWorld::Craft::Cancel(craft->stationId).Subscribe().AddTo(this);
      })
      .AddTo(this);
}

void CraftingRecipe::Receive() {
  auto& models = ModelManager::Instance();
  auto type = model->design()->productDesign()->Type.MainType;
  bool hasRoom = type == MainType::Vehicle ? models.Vehicles().HasEnoughSpace(model->count)
                                           : models.Items().HasEnoughSpace(type, model->count);
  if (!hasRoom) return Tavi::ComponentEx::ShowPopupNotice(*this, "", GetString("ui_crafting_popup_invfull"));
  PacketHandlerWorld::Craft::Done(model->stationId).Subscribe().AddTo(this);
}

void CraftingScrollView::OnStart() {
  // The first value is the present state, which `Show` brings up by itself.
  ModelManager::Instance().Crafts().changed.Observe().Skip(1).Subscribe([this] { View->Refresh(true); }).AddTo(this);
}

void CraftingScrollView::Show(bool isDescending, int station) {
  sortDirection = isDescending;
  stationId = station;
  View->Refresh(true);
}

// Turns the exception that the lookup throws for an unknown id into a plain answer.
static bool IsKnownStation(int id) try {
  GetStationDesign(id);
  return true;
} catch (const std::out_of_range&) {
  return false;
}

void CraftingScrollView::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<CraftingElement>> elements;
  if (refresh)
    for (auto& craft : ModelManager::Instance().Crafts().models()) {
      // A station that the table lacks may be gone, so what was made there can be collected anywhere.
      bool isHere = craft->stationId == stationId || !IsKnownStation(craft->stationId);
      // Without a station, every craft is listed, though those of known stations are marked as
      // being elsewhere.
      if (!stationId || isHere) elements.push_back(std::make_shared<CraftingElement>(craft, isHere));
    }
  SortByLevel(elements, sortDirection, [](auto& element) { return element.model->design()->level; });
  onDone(elements, true);
}

}  // namespace Game
