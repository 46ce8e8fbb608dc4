// Lists of what the shop tower sells. Each row shows whether the player's figure wears the item, and whether the player
// owns it or can't afford it.
#pragma once
#include "game/character/screens/wardrobe_lists.h"
#include "game/screens/item_panels.h"
#include "rules/design/shop_design.h"

namespace Game {

// Wraps a design for the scroll view. Rows cast their element to this type unchecked, so a row
// class has to be paired with a list of the same T.
template <class T>
struct GoodsElement : Tavi::RecycledScrollViewElement {
  explicit GoodsElement(DesignPtr<T> design) : Design(std::move(design)) {}
  // Uses the design's address as the identifier, so new elements made for the same design by a
  // later refresh are still recognised as the same goods.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Design.get()); }
  DesignPtr<T> Design;
};

// Lists all goods of one kind.
template <class T>
class ScrollViewGoods : public Tavi::SimpleRecycledScrollViewAdapter<GoodsElement<T>> {
 public:
  using Adapter = Tavi::SimpleRecycledScrollViewAdapter<GoodsElement<T>>;
  FIELDS(Adapter)
  void Set() {
    // Does nothing while there is no view.
    if (this->View) this->View->Refresh();
  }

 protected:
  // Called anew for each refresh, so the result may depend on state such as the shop id or the
  // basket.
  virtual std::vector<DesignPtr<T>> Goods() const = 0;

 private:
  // A refresh delivers all goods in one go. A request that isn't a refresh gets an empty list,
  // because nothing is left to add.
  void Request(bool refresh, typename Adapter::Done onDone) override {
    std::vector<std::shared_ptr<GoodsElement<T>>> elements;
    if (refresh)
      for (auto& design : Goods()) elements.push_back(std::make_shared<GoodsElement<T>>(design));
    onDone(elements, true);
  }
};

// Adds the price and two marks to a wardrobe row. A subclass sets its picture in Set, then calls
// Follow and FollowOwner there.
class GoodsElementUI : public WardrobeElementUI {
 public:
  FIELDS(WardrobeElementUI, panelPrice, panelOwned, panelTooDear)

 protected:
  // To be called after `Follow`. Updates the marks when `changes` emits, and when the player's money changes.
  void FollowOwner(const Engine::Observable<Engine::Unit>& changes, const ItemWithCountDesign& price,
                   std::function<bool()> isOwned);
  Engine::Ref<PanelIconWithCount> panelPrice;  // null where all goods cost the same

 private:
  // Unlike the price, both marks are used without a null test, so each row needs them. At most one
  // of the two is shown.
  Engine::Child<Engine::SceneObject> panelOwned, panelTooDear;
};

// ---------- clothes ----------

using ZundTowerKioskElement = GoodsElement<CostumeKioskGoodsDesign>;

// Selected while its piece is tried on, or worn without a tried piece in its slot.
class ZundTowerKioskElementUI : public GoodsElementUI {
 public:
  FIELDS(GoodsElementUI, imageIcon)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void ClearIcon() override { imageIcon->Clear(); }

  Engine::Child<Tavi::ImageDynamic> imageIcon;
};

// Lists one category of an area's clothes.
class ScrollViewZundTowerKiosk : public ScrollViewGoods<CostumeKioskGoodsDesign> {
 public:
  FIELDS(ScrollViewGoods<CostumeKioskGoodsDesign>)
  void Init(CostumeCategory category) { Category = category; }
  // Hides the base class's Set, which takes no id. Init only stores the category, so it should
  // come before this call, which does the refresh.
  void Set(int newShopId);

 private:
  std::vector<DesignPtr<CostumeKioskGoodsDesign>> Goods() const override;
  // Until Init is called, clothes of all categories are listed.
  CostumeCategory Category = CostumeCategory::All;
  int shopId = 0;
};

using ShoppingBasketElement = GoodsElement<CostumeKioskGoodsDesign>;

// Derives from the plain row class rather than GoodsElementUI, because a basket row has a button
// for removal but shows neither a selection nor a mark for too dear.
class ShoppingBasketElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, imageIcon, panelOwned, panelPrice, buttonRemove)
  void OnCreate() override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  // Clears the picture when the row is given back, so that it doesn't linger when the row is used
  // again.
  void OnDeallocated() override { imageIcon->Clear(); }
  void Remove();

  Engine::Child<Tavi::ImageDynamic> imageIcon;
  Engine::Child<Engine::SceneObject> panelOwned;
  Engine::Child<PanelIconWithCount> panelPrice;
  Engine::Child<Engine::Button> buttonRemove;
};

// Lists the clothes in the basket that the player doesn't own yet.
class ScrollViewBuyBasket : public ScrollViewGoods<CostumeKioskGoodsDesign> {
 public:
  FIELDS(ScrollViewGoods<CostumeKioskGoodsDesign>)
  void OnEnable() override;
  // Ends the subscription made in OnEnable, so a disabled list isn't refreshed.
  void OnDisable() override { following.Dispose(); }

 private:
  std::vector<DesignPtr<CostumeKioskGoodsDesign>> Goods() const override;
  // Holds one subscription at a time; enabling again replaces the previous one.
  Engine::SerialSubscription following;
};

// ---------- looks ----------

using BeautyShopCharacterAppearanceElement = GoodsElement<BeautyShopGoodsAppearanceDesign>;
using BeautyShopCharacterAppearanceColorElement = GoodsElement<BeautyShopGoodsColorDesign>;

// Shows a look in the colour being tried, the owned colour or the design's own, in this order.
class BeautyShopCharacterAppearanceElementUI : public GoodsElementUI {
 public:
  FIELDS(GoodsElementUI, panelIconCharacterAppearance)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void ClearIcon() override { panelIconCharacterAppearance->Clear(); }

  Engine::Child<PanelIconCharacterAppearance> panelIconCharacterAppearance;
};

class ScrollViewBeautyShopCharacterAppearance : public ScrollViewGoods<BeautyShopGoodsAppearanceDesign> {
 public:
  FIELDS(ScrollViewGoods<BeautyShopGoodsAppearanceDesign>, appearanceCategory)

 private:
  std::vector<DesignPtr<BeautyShopGoodsAppearanceDesign>> Goods() const override;
  // Picks the one type that this list shows. It's among the FIELDS and has no setter, unlike the
  // category of the clothes list.
  TypeDesign::AppearanceType appearanceCategory{};
};

// Gets both marks from the beauty shop's basket and, where that has no entry for the type, from
// the look that the player wears.
class BeautyShopCharacterAppearanceColorElementUI : public GoodsElementUI {
 public:
  FIELDS(GoodsElementUI, icon)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  // The icon is only tinted, and Set gives it a new colour each time, so there is no picture to
  // clear.
  void ClearIcon() override {}
  Engine::Child<Engine::Image> icon;
};

class ScrollViewBeautyShopCharacterAppearanceColor : public ScrollViewGoods<BeautyShopGoodsColorDesign> {
 public:
  FIELDS(ScrollViewGoods<BeautyShopGoodsColorDesign>, appearanceCategory)

 private:
  std::vector<DesignPtr<BeautyShopGoodsColorDesign>> Goods() const override;
  // Should match the type in the PanelBeautyShopColorPrice beside this list, or the price shown
  // would belong to another part.
  TypeDesign::AppearanceType appearanceCategory{};
};

// Shows what a new colour costs. All colours of a part have the same price.
class PanelBeautyShopColorPrice : public Engine::Component {
 public:
  FIELDS(Engine::Component, type, panelPrice)
  void OnStart() override;

 private:
  TypeDesign::AppearanceType type{};
  Engine::Child<PanelIconWithCount> panelPrice;
};

// ---------- vehicles ----------

using VehicleShopElement = GoodsElement<VehicleShopGoodsDesign>;

// Overrides OnSelected as well as Set, because choosing a vehicle is a matter of the list and
// changes no outfit.
class VehicleShopElementUI : public GoodsElementUI {
 public:
  FIELDS(GoodsElementUI, imageIcon)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void OnSelected(bool selected) override;
  void ClearIcon() override { imageIcon->Clear(); }

  Engine::Child<Tavi::ImageDynamic> imageIcon;
};

class ScrollViewVehicleShop : public ScrollViewGoods<VehicleShopGoodsDesign> {
 public:
  FIELDS(ScrollViewGoods<VehicleShopGoodsDesign>)

 private:
  std::vector<DesignPtr<VehicleShopGoodsDesign>> Goods() const override;
};

}  // namespace Game
