/*
 * Fills the bag's list from the inventory and lets the player choose its order. SetViewType and
 * SetSort store the choice and refresh the view, and Request then filters and sorts the items and
 * wraps them in elements. Taps and refreshes both end in SelectItem, which tells subscribers what
 * to show. The sort panel doesn't know the list: it keeps its own choice and announces a change.
 */
#include "game/shop/bag/stored_items.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/text_format.h"
#include "game/data/model/model_manager.h"
#include "rules/design/design_table.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

using MainType = TypeDesign::ItemMainType;

MainType StorageOf(StoredItemViewType type) {
  // The distance between the two enums. Tools comes one after Vehicle in the view types, so it
  // becomes the main type one after MainType::Vehicle. Both enums must therefore list the storages
  // in the same order.
  constexpr int first = int(MainType::Vehicle) - int(StoredItemViewType::Vehicle);
  return type < StoredItemViewType::Vehicle ? MainType::None : MainType(int(type) + first);
}

// ---------- one item ----------

void StoredItemInventoryUI::OnCreate() { ClickBy(*m_selectButton); }

void StoredItemInventoryUI::Set(const Tavi::ElementPtr& newElement) {
  auto item = static_cast<StoredItemInventoryElement&>(*newElement).itemModel;
  m_item->Set(item);
  // Assigning ends the subscription to the item shown before, so a reused element doesn't display
  // the count of an old item.
  following = item->changed.Observe().Subscribe([this, item] { m_quantityText->SetText(std::to_string(item->Count)); });
}

void StoredItemInventoryUI::OnSelected(bool selected) {
  RecycledScrollViewElementUI::OnSelected(selected);
  if (m_selectedImage) m_selectedImage->SetActive(selected);
}

// ---------- the list ----------

void StoredItemInventoryScrollView::OnStart() {
  ModelManager::Instance().inventoryChanged.Observe().Skip(1).Subscribe([this] { View->Refresh(); }).AddTo(this);
  View->OnClickAsObservable().Subscribe([this](const Tavi::ElementPtr& element) { SelectItem(element); }).AddTo(this);
}

void StoredItemInventoryScrollView::SetViewType(StoredItemViewType type) {
  viewType = type;
  View->Refresh();
}

void StoredItemInventoryScrollView::SetSort(int newSortType, bool isDescending) {
  sortType = newSortType;
  sortDirection = isDescending;
  View->Refresh();
}

bool StoredItemInventoryScrollView::IsVisibleItem(const ItemModel& item) const {
  auto type = item.Design->Type.MainType;
  // Used-up items, gold and gems are hidden in every view, even among the favorites.
  if (item.Count <= 0 || type == MainType::Gold || type == MainType::Gem) return false;
  if (viewType == StoredItemViewType::Favorites) return item.IsFavorite();
  return viewType == StoredItemViewType::All || type == StorageOf(viewType);
}

void StoredItemInventoryScrollView::Sort(std::vector<std::shared_ptr<ItemModel>>& items) const {
  // An unknown sort type leaves the items in inventory order. They are still shown.
  if (sortType >= Max)
    return Tavi::Debugger::Error(Tavi::LogCategory::Default,
                                 Engine::Format("inventory view : sort error! ({0})", sortType));
  std::ranges::stable_sort(items, [this](auto& a, auto& b) {
    // Descending swaps the operands instead of negating the result, which keeps the comparison
    // strict, as the sort requires. By grade, 1 "A", 1 "B", 2 "A" becomes 2 "A", 1 "B", 1 "A", so
    // names are reversed too.
    auto &first = *(sortDirection ? b : a)->Design, &second = *(sortDirection ? a : b)->Design;
    if (sortType == Grade && first.Grade != second.Grade) return first.Grade < second.Grade;
    return first.Name < second.Name;
  });
}

void StoredItemInventoryScrollView::Request(bool refresh, Done onDone) {
  auto items = refresh ? ModelManager::Instance().GetInventoryItems() : ModelManager::Inventory();
  std::erase_if(items, [this](auto& item) { return !IsVisibleItem(*item); });
  Sort(items);
  std::vector<std::shared_ptr<StoredItemInventoryElement>> elements;
  for (auto& item : items) elements.push_back(std::make_shared<StoredItemInventoryElement>(item));
  onDone(elements, true);
  // Selects only after the view has received the elements. A refresh moves the selection to the
  // first item, or emits null if none is left, which empties the detail panel.
  if (refresh) SelectItem(elements.empty() ? nullptr : elements.front());
}

void StoredItemInventoryScrollView::SelectItem(const Tavi::ElementPtr& element) {
  if (element) View->SelectByElement(element, true);
  selected.OnNext(element ? static_cast<StoredItemInventoryElement&>(*element).itemModel : nullptr);
}

// ---------- their order ----------

bool PanelSortTypeChange::SortDirection() const { return m_sortDirectionToggle->isOn(); }

void PanelSortTypeChange::OnStart() {
  auto show = [this] {
    // A sort type without a name key leaves the text as it is.
    if (std::size_t(sortType) < m_sortTypeNameKeys.size())
      m_sortTypeText->SetText(GetString(m_sortTypeNameKeys[std::size_t(sortType)]));
  };
  show();
  m_sortTypeChangeButton->Clicked()
      .Subscribe([=, this] {
        ChangeNextSortType();
        show();
      })
      .AddTo(this);
  m_sortDirectionToggle->OnValueChangedAsObservable().Skip(1).Subscribe([this] { changed.OnNext(); }).AddTo(this);
}

void PanelSortTypeChange::ChangeNextSortType() {
  // Wraps around: with two keys the type goes 0, 1, 0. Without keys it stays, but the change is
  // still announced.
  if (!m_sortTypeNameKeys.empty()) sortType = (sortType + 1) % int(m_sortTypeNameKeys.size());
  changed.OnNext();
}

}  // namespace Game
