/*
 * Fills the furniture lists for inventory, shop and shopping basket, and the category tabs that
 * filter them. PanelFurnitureCategory turns its toggles into a FurnitureCategory and hands it to
 * the list in its tree. Each list answers Request with all its elements at once, built from the
 * editor's storage or the design tables. A row casts the element it gets in Set back to the type
 * its own list creates, so rows and lists must be paired correctly.
 */
#include "game/housing/screens/furniture_lists.h"

#include <algorithm>

#include "engine/assets/asset_catalog.h"
#include "engine/log.h"
#include "engine/text_format.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"

namespace Game {

using Engine::Format;

static FurnitureEditingManager& Editor() { return FurnitureEditingManager::Instance(); }

// ---------- rows ----------

void FurnitureElementUI::OnCreate() {
  m_button->Clicked().Subscribe([this] { OnClick(); }).AddTo(this);
}

// A tap goes to the scroll view, whose clicks PanelFurnitureCategory::Chosen passes on. Basket
// rows override this.
void FurnitureElementUI::OnClick() {
  if (ScrollView()) ScrollView()->Click(Element());
}

void FurnitureElementUI::Show(const FurnitureDesign& design) {
  Object().SetName(Format("furniture {0}", design.Id));
  m_panelItemInventoryElement->Set(*design.itemDesign());
  // Furniture without an icon in the catalog shows its id as text, so that the row can still be
  // told apart.
  bool hasIcon = Engine::AssetCatalog::Current().Exists(design.itemDesign()->GetIconPath(0));
  textDummy->SetText(hasIcon ? "" : std::to_string(design.Id));
  m_textSize->SetText(Format("{0}X{1}", design.Size.x, design.Size.z));
}

void FurnitureInventoryElementUI::Set(const Tavi::ElementPtr& newElement) {
  // `Models` must not be empty. Request ensures this by creating each element with its first item.
  auto& models = static_cast<FurnitureInventoryElement&>(*newElement).Models;
  Show(*models.front()->furnitureDesign);
  textAmount->SetText(std::to_string(models.size()));
}

void FurnitureShopElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& design = *static_cast<FurnitureShopElement&>(*newElement).design;
  Show(*design.furnitureDesign());
  m_panelPrice->Set(design.Price);
}

void FurnitureShoppingBasketElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& design = static_cast<FurnitureShoppingBasketElement&>(*newElement).model->furnitureDesign;
  Show(*design);
  // The basket holds furniture models, which have no price of their own here, so it is looked up
  // in the shop's designs.
  m_panelPrice->Set(DesignManager::GetFurnitureShopDesign(design)->Price);
}

// Takes the piece out of the room being edited instead of reporting a click to the scroll view.
void FurnitureShoppingBasketElementUI::OnClick() {
  auto model = static_cast<FurnitureShoppingBasketElement&>(*Element()).model;
  Editor().Remove(*model);
}

// ---------- lists ----------

bool FurnitureCategory::Contains(const FurnitureDesign& design) const {
  // Zero means no restriction. With main 2 and sub 0, a design of types 2 and 5 is contained, and
  // one of types 3 and 5 is not.
  return (!main || int(design.MainType) == main) && (!sub || int(design.SubType) == sub);
}

// Sorts by the number that `keyOf` returns. The list stays empty if the order is unknown.
template <class T, class F>
static std::vector<T> Sorted(std::vector<T> elements, const PanelSortTypeChange& order, const char* list, F keyOf) {
  // Only the sort types 0 and 1 are known.
  if (order.SortType() > 1) {
    Engine::Log::Error(Format("{0} : sort error! ({1})", list, order.SortType()));
    return {};
  }
  // Swapping the operands, rather than reversing the sorted list, keeps equal elements in their
  // old order. Keys 3, 1, 3 in descending order give the first 3, the second 3, then 1.
  bool descending = order.SortDirection();
  std::ranges::stable_sort(
      elements, [&](auto& a, auto& b) { return descending ? keyOf(*b) < keyOf(*a) : keyOf(*a) < keyOf(*b); });
  return elements;
}

void ScrollViewFurnitureInventory::OnStart() {
  ScrollViewFurniture::OnStart();
  // The first emission is skipped, so only later changes of the storage refresh the list.
  Editor().ChangedFurnitureStorage.Observe().Skip(1).Subscribe([this] { View->Refresh(); }).AddTo(this);
}

void ScrollViewFurnitureInventory::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<FurnitureInventoryElement>> elements;
  // The refresh has already delivered everything, so a request for more gets an empty list.
  if (!refresh) return onDone(elements, true);
  for (auto& item : Editor().TemporaryFurnitureStorage) {
    auto& design = *item->furnitureDesign;
    // Items whose resource isn't in the catalog are left out, as are those of other categories.
    if (!category.Contains(design) || !Engine::AssetCatalog::Current().Exists(item->Design->GetResourcePath()))
      continue;
    // Items of the same design share a row. Designs 7, 9, 7 give two rows: 7 with an amount of 2,
    // and 9 with an amount of 1.
    auto alike = std::ranges::find_if(
        elements, [&](auto& element) { return element->Models.front()->furnitureDesign->Id == design.Id; });
    if (alike == elements.end())
      elements.push_back(std::make_shared<FurnitureInventoryElement>(FurnitureObjectStorage::Furnitures{item}));
    else
      (*alike)->Models.push_back(item);
  }
  int order = m_panelSortTypeChange->SortType();
  auto keyOf = [=](const FurnitureInventoryElement& element) {
    // A row holds several serials, and the item that came last in the storage stands for all of
    // them. The cast gives both branches the same type.
    return order == Get ? element.Models.back()->Serial : std::int64_t(element.Models.front()->Design->Grade);
  };
  onDone(Sorted(elements, *m_panelSortTypeChange, "ScrollViewFurnitureInventory", keyOf), true);
}

void ScrollViewFurnitureShop::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<FurnitureShopElement>> elements;
  if (!refresh) return onDone(elements, true);
  for (auto& goods : DesignManager::GetFurnitureShopDesigns()) {
    auto design = DesignManager::FindFurnitureDesign(goods->ItemId);
    // Goods that aren't on display, or whose furniture design can't be found, are skipped.
    if (goods->IsDisplay && design && category.Contains(*design))
      elements.push_back(std::make_shared<FurnitureShopElement>(goods));
  }
  int order = m_panelSortTypeChange->SortType();
  auto keyOf = [=](const FurnitureShopElement& element) {
    return order == Price ? element.design->Price.Count : element.design->Id;
  };
  onDone(Sorted(elements, *m_panelSortTypeChange, "ScrollViewFurnitureShop", keyOf), true);
}

void ScrollViewFurnitureShoppingBasket::OnStart() {
  // There may be no storage, and then the basket stays empty. The first emission isn't skipped
  // here, so it refreshes the list as well.
  if (auto* storage = Editor().furnitureObjectStorage())
    storage->changedFurnitureBasket.Observe().Subscribe([this] { View->Refresh(); }).AddTo(this);
}

// Neither filtered nor sorted: the pieces keep the order of the buy list, one row for each piece.
void ScrollViewFurnitureShoppingBasket::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<FurnitureShoppingBasketElement>> elements;
  auto* storage = Editor().furnitureObjectStorage();
  if (refresh && storage)
    for (auto* piece : storage->GetFurnitureBuyList())
      elements.push_back(std::make_shared<FurnitureShoppingBasketElement>(piece->model()));
  onDone(elements, true);
}

// ---------- categories ----------

void PanelFurnitureCategory::OnStart() {
  for (std::size_t i = 0; i < mainTypes.size(); ++i)
    mainTypes[i]
        ->OnValueChangedAsObservable()
        .Subscribe([=, this](bool on) {
          // Only the toggle that goes on counts. The one that goes off at the same time would
          // otherwise show its own type again.
          if (on) ShowMainType(int(i));
        })
        .AddTo(this);
  for (auto& toggle : subTypes)
    toggle->OnValueChangedAsObservable().Skip(1).Subscribe([this] { ShowSubType(); }).AddTo(this);
}

Engine::Observable<Tavi::ElementPtr> PanelFurnitureCategory::Chosen() const {
  return Object().GetInTree<Tavi::RecycledScrollView>()->OnClickAsObservable();
}

void PanelFurnitureCategory::Show(FurnitureCategory category) const {
  Object().GetInTree<IFurnitureList>()->Set(category);
}

void PanelFurnitureCategory::ShowMainType(int type) {
  main = type;
  // `rows[i]` belongs to main type i + 1. Type 2 shows only `rows[1]`, and type 0 hides all rows.
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->SetActive(int(i) + 1 == type);
  // Cleared without notice, as each toggle would otherwise call ShowSubType and set the list
  // again.
  for (auto& toggle : subTypes) toggle->SetIsOnWithoutNotify(false);
  Show({main, 0});
}

// Without a chosen sub-type, the whole main type is shown.
void PanelFurnitureCategory::ShowSubType() {
  using SubType = TypeDesign::FurnitureCategorySubType;
  // Matched to `subTypes` by index, so the order must be that of the toggles: the first is Bed,
  // the sixteenth Partition.
  constexpr SubType all[] = {SubType::Bed,           SubType::Chair,    SubType::Table,     SubType::Cabinet,
                             SubType::HomeAppliance, SubType::Kitchen,  SubType::Bath,      SubType::Instrument,
                             SubType::Exercise,      SubType::WallDeco, SubType::FloorDeco, SubType::Vase,
                             SubType::Window,        SubType::Tile,     SubType::WallPaper, SubType::Partition};
  FurnitureCategory chosen{main, 0};
  // Stops at the shorter of the two lists. If several toggles are on, the last one wins.
  for (std::size_t i = 0; i < std::min(subTypes.size(), std::size(all)); ++i)
    if (subTypes[i]->isOn()) chosen.sub = int(all[i]);
  Show(chosen);
}

}  // namespace Game
