// Lists of furniture: the player's own, what the shop sells, and what is still to be paid for.
#pragma once
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/housing/furniture/furniture_object_storage.h"
#include "game/screens/item_panels.h"
#include "game/shop/bag/stored_items.h"
#include "ui/list/recycled_scroll_view.h"

namespace Game {

// All pieces of one design.
struct FurnitureInventoryElement : Tavi::RecycledScrollViewElement {
  explicit FurnitureInventoryElement(FurnitureObjectStorage::Furnitures models) : Models(std::move(models)) {}
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Models.front()->furnitureDesign->Id); }
  FurnitureObjectStorage::Furnitures Models;
};

struct FurnitureShopElement : Tavi::RecycledScrollViewElement {
  explicit FurnitureShopElement(DesignPtr<FurnitureShopDesign> design) : design(std::move(design)) {}
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(design->Id); }
  DesignPtr<FurnitureShopDesign> design;
};

struct FurnitureShoppingBasketElement : Tavi::RecycledScrollViewElement {
  explicit FurnitureShoppingBasketElement(FurnitureObjectStorage::Furniture model) : model(std::move(model)) {}
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(model.get()); }
  FurnitureObjectStorage::Furniture model;
};

// A row with the piece's picture and size. A tap chooses it.
class FurnitureElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, m_panelItemInventoryElement, m_button, m_textSize, textDummy)
  void OnCreate() override;

 protected:
  void Show(const FurnitureDesign& design);
  void Reload(const Tavi::ElementPtr& newElement, const Tavi::ElementPtr&) override { Set(newElement); }
  virtual void OnClick();

 private:
  Engine::Child<PanelItemInventoryElement> m_panelItemInventoryElement;
  Engine::Child<Engine::Button> m_button;
  Engine::Child<Engine::Text> m_textSize, textDummy;  // `textDummy` replaces a missing picture
};

class FurnitureInventoryElementUI : public FurnitureElementUI {
 public:
  FIELDS(FurnitureElementUI, textAmount)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  Engine::Child<Engine::Text> textAmount;
};

class FurnitureShopElementUI : public FurnitureElementUI {
 public:
  FIELDS(FurnitureElementUI, m_panelPrice)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  Engine::Child<PanelIconWithCount> m_panelPrice;
};

// A tap takes the piece out of the basket.
class FurnitureShoppingBasketElementUI : public FurnitureElementUI {
 public:
  FIELDS(FurnitureElementUI, m_panelPrice)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void OnClick() override;
  Engine::Child<PanelIconWithCount> m_panelPrice;
};

// Which furniture a list shows: a main type, or one of its sub-types. 0 means all.
struct FurnitureCategory {
  int main = 0, sub = 0;
  bool Contains(const FurnitureDesign& design) const;
};

class IFurnitureList {
 public:
  virtual void Set(FurnitureCategory category) = 0;
};

// Shows one category, in the order that the player has chosen.
template <class T>
class ScrollViewFurniture : public Tavi::SimpleRecycledScrollViewAdapter<T>, public IFurnitureList {
 public:
  FIELDS(Tavi::SimpleRecycledScrollViewAdapter<T>, m_panelSortTypeChange)
  void Set(FurnitureCategory newCategory) override {
    category = newCategory;
    this->View->Refresh();
  }
  void OnStart() override {
    m_panelSortTypeChange->changed.Observe().Skip(1).Subscribe([this] { this->View->Refresh(); }).AddTo(this);
  }

 protected:
  Engine::Ref<PanelSortTypeChange> m_panelSortTypeChange;
  FurnitureCategory category;
};

class ScrollViewFurnitureInventory : public ScrollViewFurniture<FurnitureInventoryElement> {
 public:
  FIELDS(ScrollViewFurniture<FurnitureInventoryElement>)
  enum SortType { Get, Grade };
  void OnStart() override;

 private:
  void Request(bool refresh, Done onDone) override;
};

class ScrollViewFurnitureShop : public ScrollViewFurniture<FurnitureShopElement> {
 public:
  FIELDS(ScrollViewFurniture<FurnitureShopElement>)
  enum SortType { Price, Release };

 private:
  void Request(bool refresh, Done onDone) override;
};

class ScrollViewFurnitureShoppingBasket : public Tavi::SimpleRecycledScrollViewAdapter<FurnitureShoppingBasketElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<FurnitureShoppingBasketElement>)
  void OnStart() override;

 private:
  void Request(bool refresh, Done onDone) override;
};

// A list with toggles that filter it: one for each main type, and a row of sub-types for the chosen one.
class PanelFurnitureCategory : public Engine::Component {
 public:
  FIELDS(Engine::Component, mainTypes, subTypes, rows)
  // Emits the elements that are tapped.
  Engine::Observable<Tavi::ElementPtr> Chosen() const;
  void OnStart() override;

 private:
  void ShowMainType(int type);
  void ShowSubType();

  void Show(FurnitureCategory category) const;

  std::vector<Engine::Ref<Tavi::ToggleCustom>> mainTypes, subTypes;  // in the order of their enumerations
  std::vector<Engine::Ref<Engine::SceneObject>> rows;                // the sub-types of each main type but the first
  int main = 0;
};

}  // namespace Game
