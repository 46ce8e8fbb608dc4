/*
 * Fills the lists of the tower's shops and keeps their rows up to date. A list's Goods picks
 * designs from the tables or from the basket, and each design becomes an element that a row
 * receives in Set. Rows for goods first call Follow with a test for the selection, then
 * FollowOwner for the price and the marks for owned and too dear. Whatever concerns a basket goes
 * through the current tower and is skipped while there is none.
 */
#include "game/shop/tower/shop_lists.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/text_format.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/shop/tower/world_object_zund_tower.h"

namespace Game {

static ModelManager& Models() { return ModelManager::Instance(); }

// The lambda copies the price and the ownership test, because it runs again long after this call
// has returned.
void GoodsElementUI::FollowOwner(const Engine::Observable<Engine::Unit>& changes, const ItemWithCountDesign& price,
                                 std::function<bool()> isOwned) {
  if (panelPrice) panelPrice->Set(price);
  AlsoFollow(changes.Merge(Models().Items().changed.Observe()), [this, price, isOwned] {
    bool owned = isOwned();
    panelOwned->SetActive(owned);
    // Owned goods don't count as too dear: with a price of 500 and 300 in hand the mark shows, but
    // it goes away once the item is owned.
    panelTooDear->SetActive(!owned && !Models().Items().HasEnough(price));
  });
}

// ---------- clothes ----------

void ZundTowerKioskElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto goods = static_cast<ZundTowerKioskElement&>(*newElement).Design;
  auto design = goods->CostumeDesign;
  imageIcon->Set(design->GetIconPath(), true);
  auto user = Models().ShareUserModel();
  auto contents = user->ContentsStorageModel->Get();
  // A tried piece counts before a worn one. If the player wears hat A and tries on hat B in the
  // same slot, B's row is selected and A's isn't; without B, A's row is selected again.
  auto isSelected = [user, contents, design] {
    auto tried = user->CostumeEquipPreviewModel->Get();
    auto worn = contents->CostumeEquipModel.Get(design->Type);
    bool isCovered = std::ranges::any_of(tried, [&](auto& other) { return design->IsSameSlot(other->Type); });
    return std::ranges::count(tried, design) > 0 || (worn && worn->Design == design && !isCovered);
  };
  auto wornChanges = contents->CostumeEquipModel.Changed.Observe();
  Follow(design->Id, user->CostumeEquipPreviewModel->Changed.Observe().Merge(wornChanges), isSelected);
  FollowOwner(wornChanges, goods->Price, [goods] { return IsOwned(*goods); });
  // Hides the price of owned clothes. This is a separate step because FollowOwner itself leaves
  // the price visible.
  AlsoFollow(wornChanges, [this, goods] {
    if (panelPrice) panelPrice->Object().SetActive(!IsOwned(*goods));
  });
}

void ScrollViewZundTowerKiosk::Set(int newShopId) {
  // The id has to be stored before the refresh, because Goods reads it while the list is being
  // filled.
  shopId = newShopId;
  ScrollViewGoods::Set();
}

std::vector<ShoppingBasketCostume::Goods> ScrollViewZundTowerKiosk::Goods() const {
  auto list = DesignManager::GetCostumeKioskDesigns(TypeDesign::KioskShopAreaType(shopId));
  // All skips the filter, so the whole area is listed.
  if (Category != CostumeCategory::All)
    std::erase_if(list, [this](auto& goods) { return goods->CostumeDesign->UICategory() != Category; });
  return list;
}

void ShoppingBasketElementUI::OnCreate() {
  buttonRemove->Clicked().Subscribe([this] { Remove(); }).AddTo(this);
}

// The owned mark is computed once here, without following any changes; it's updated when the row
// is set again.
void ShoppingBasketElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& goods = *static_cast<ShoppingBasketElement&>(*newElement).Design;
  Object().SetName(std::to_string(goods.CostumeDesign->Id));
  imageIcon->Set(goods.CostumeDesign->GetIconPath(), true);
  panelPrice->Set(goods.Price);
  panelOwned->SetActive(IsOwned(goods));
}

void ShoppingBasketElementUI::Remove() {
  auto* tower = WorldObjectZundTower::Current();
  if (!tower || !Element()) return;
  // Copies the pointer to the goods first: the basket's change refreshes the list, which may give
  // this row another element before Remove is done.
  auto goods = static_cast<ShoppingBasketElement&>(*Element()).Design;
  Models().GetUserModel().CostumeEquipPreviewModel->Unequip({goods->CostumeDesign});
  tower->CostumeShoppingBasket.Remove(goods);
}

// Rebuilds the list whenever the basket changes, for as long as this component is enabled. Without
// a tower there is nothing to follow.
void ScrollViewBuyBasket::OnEnable() {
  if (auto* tower = WorldObjectZundTower::Current())
    following = tower->CostumeShoppingBasket.Changed.Observe().Subscribe([this] {
      if (View) View->Refresh(true);
    });
}

std::vector<ShoppingBasketCostume::Goods> ScrollViewBuyBasket::Goods() const {
  auto* tower = WorldObjectZundTower::Current();
  // Without a tower the list is simply empty.
  return tower ? tower->CostumeShoppingBasket.GetWithoutOwnedCostumes() : std::vector<ShoppingBasketCostume::Goods>();
}

// ---------- looks ----------

void BeautyShopCharacterAppearanceElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto goods = static_cast<BeautyShopCharacterAppearanceElement&>(*newElement).Design;
  auto design = goods->AppearanceDesign;
  panelIconCharacterAppearance->Set(*design);
  auto user = Models().ShareUserModel();
  // Besides testing the selection, this colours the icon, so the colour is updated with each test.
  // If a look of this type is being tried, it alone decides the selection; otherwise the equipped
  // look does.
  auto isSelected = [this, user, design] {
    auto* tried = user->AppearanceEquipPreviewModel->Get(design->Type);
    bool selected = tried ? tried->Design == design : user->AppearanceEquipModel.IsEquipped(design);
    auto owned = Models().Appearances().Get(design->Id);
    // The tried colour applies only to the tried look. Suppose look A is tried in red: A's icon
    // turns red, while look B shows the colour in which the player owns it, or its design's colour
    // if it isn't owned.
    panelIconCharacterAppearance->SetColor(tried && selected ? tried->Color : owned ? owned->Color : design->Color);
    return selected;
  };
  Follow(design->Id, user->AppearanceEquipPreviewModel->Changed.Observe(), isSelected);
  FollowOwner(Models().Appearances().changed.Observe(), goods->Price,
              [design] { return Models().Appearances().IsOwned(*design); });
}

std::vector<DesignPtr<BeautyShopGoodsAppearanceDesign>> ScrollViewBeautyShopCharacterAppearance::Goods() const {
  auto list = DesignManager::GetGoodsAppearances();
  // The null test has to come first, as the type is read through the same pointer.
  std::erase_if(list, [this](auto& goods) {
    return !goods->AppearanceDesign || goods->AppearanceDesign->Type != appearanceCategory;
  });
  // Runs after the filter, so only prices of this list's own type are checked. Goods that fail the
  // check still stay in the list.
  for (auto& goods : list)
    Tavi::Debugger::Assert(Tavi::LogCategory::Default, goods->Price.Validate(),
                           Engine::Format("ScrollViewBeautyShopCharacterAppearance error! : {0}", goods->Id));
  return list;
}

void BeautyShopCharacterAppearanceColorElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto goods = static_cast<BeautyShopCharacterAppearanceColorElement&>(*newElement).Design;
  icon->SetColor(goods->Color);
  auto* tower = WorldObjectZundTower::Current();
  if (!tower) return;
  // The lambdas below keep a reference to this basket, so the tower has to outlive them.
  auto& basket = tower->ShoppingBasketBeautyShop;
  auto isWorn = [goods] { return Models().GetUserModel().AppearanceEquipModel.HasSameColor(*goods); };
  // The basket's current colour wins over the worn one. If the basket has no entry for this type,
  // the worn colour is selected.
  Follow(goods->Id, basket.Changed.Observe(), [&basket, goods, isWorn] {
    auto* element = basket.Get(goods->Type);
    return element ? IsSameColor(goods->Color, element->CurrentColor()) : isWorn();
  });
  // Owned means here that the colour is the original one of the look in the basket. If that look
  // was blue and is now set to red, red is selected while blue carries the owned mark.
  FollowOwner(basket.Changed.Observe(), goods->Price, [&basket, goods, isWorn] {
    auto* element = basket.Get(goods->Type);
    return element ? element->IsOriginalColor(goods->Color) : isWorn();
  });
}

std::vector<DesignPtr<BeautyShopGoodsColorDesign>> ScrollViewBeautyShopCharacterAppearanceColor::Goods() const {
  return DesignManager::GetGoodsColors(appearanceCategory);
}

void PanelBeautyShopColorPrice::OnStart() {
  auto& colors = DesignManager::GetGoodsColors(type);
  // A type without colours hides its price. The second test is needed too, as front() must not be
  // called on an empty list.
  panelPrice->Object().SetActive(!colors.empty());
  if (!colors.empty()) panelPrice->Set(colors.front()->Price);
}

// ---------- vehicles ----------

void VehicleShopElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& goods = *static_cast<VehicleShopElement&>(*newElement).Design;
  imageIcon->Set(goods.Design->GetIconPath(), true);
  auto changes = Models().Vehicles().changed.Observe();
  // The selection comes from the list itself, not from what the player's figure wears.
  Follow(goods.Design->Id, changes, [this] { return ScrollView()->IsSelected(Element()->GetIdentifier()); });
  // Captures the id by value, since `goods` is only a reference into the element and the row may
  // get another element later.
  FollowOwner(changes, goods.Price, [id = goods.Design->Id] { return Models().Vehicles().Contains(id); });
}

// Switches the row's own mark at once, without waiting for the vehicle storage to change.
void VehicleShopElementUI::OnSelected(bool selected) {
  GoodsElementUI::OnSelected(selected);
  panelSelected->SetActive(selected);
}

std::vector<DesignPtr<VehicleShopGoodsDesign>> ScrollViewVehicleShop::Goods() const {
  auto list = DesignManager::GetVehicleShopGoods();
  // Rows read the icon and id through Design without a test, so goods without one have to be
  // dropped here.
  std::erase_if(list, [](auto& goods) { return !goods->Design; });
  return list;
}

}  // namespace Game
