/*
 * Keeps the changes picked in the beauty shop, one element for each type of part, and works out
 * their price and what to send. An element without a new part takes its goods from the preview or
 * from what the player wears. `Changed` fires after the map was changed, so observers read the new
 * state. When a purchase is done, the elements must stay until ApplyAppearanceAfterBuying has used
 * them.
 */
#include "game/shop/tower/shopping_basket_beauty_shop.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/text_format.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "net/schema/types.h"

namespace Game {

using Prices = std::vector<ItemWithCountDesign>;

static UserModel& User() { return ModelManager::Instance().GetUserModel(); }

// ---------- one part ----------

bool ShoppingBasketBeautyShopElement::IsAppearanceOwned() const {
  return GoodsAppearance && ModelManager::Instance().Appearances().IsOwned(*GoodsAppearance->AppearanceDesign);
}

Prices ShoppingBasketBeautyShopElement::CalcPrice() const {
  Prices prices;
  // If a part costs 300 and its new colour 100, the player pays for both, or just the 100 if they
  // own the part.
  if (GoodsAppearance && !IsAppearanceOwned()) prices.push_back(GoodsAppearance->Price);
  if (GoodsColor) prices.push_back(GoodsColor->Price);
  return ItemWithCountDesign::CombineItemCounts(prices);
}

int ShoppingBasketBeautyShopElement::GetGoodsID() const {
  if (GoodsAppearance) return GoodsAppearance->Id;
  // A change of colour alone still has to name goods, so this takes the part that is tried on, or
  // else the worn one. That part must be on sale, which ChangeColor checks for the worn one.
  auto* tried = User().AppearanceEquipPreviewModel->Get(Type);
  return DesignManager::GetGoodsAppearance(tried ? tried->Design : User().AppearanceEquipModel.Get(Type)->Design)->Id;
}

Packet::BeautyShopBuyInfo ShoppingBasketBeautyShopElement::GetPacketData() const {
  return {GetGoodsID(), GetColorId()};
}

// ---------- the whole basket ----------

void ShoppingBasketBeautyShop::Add(const Element& element) {
  elements[element.Type] = element;
  Changed.OnNext();
}

void ShoppingBasketBeautyShop::Remove(AppearanceType type) {
  elements.erase(type);
  Changed.OnNext();
}

void ShoppingBasketBeautyShop::Clear() {
  elements.clear();
  Changed.OnNext();
}

void ShoppingBasketBeautyShop::SetColor(AppearanceType type, const DesignPtr<BeautyShopGoodsColorDesign>& color) {
  // `at` throws if there is no such element, so ChangeColor looks for it first.
  elements.at(type).GoodsColor = color;
  Changed.OnNext();
}

void ShoppingBasketBeautyShop::ChangeColor(const DesignPtr<BeautyShopGoodsColorDesign>& design) {
  auto* element = Get(design->Type);
  // A new part stays in the basket when its original colour is picked again, and only the colour
  // goes back to null. If the part is black, tapping blue and then black leaves an element with
  // the part alone.
  if (element && element->IsAppearanceChanged())
    return SetColor(design->Type, element->IsOriginalColor(design->Color) ? nullptr : design);
  // From here on, the worn part itself is recoloured. If it is red, blue adds an element with red
  // as the original colour, and red then removes it.
  if (User().AppearanceEquipModel.HasSameColor(*design)) return Remove(design->Type);
  auto worn = User().AppearanceEquipModel.Get(design->Type);
  // The request names a part by the goods that sell it, so a part that isn't sold can't get a new colour.
  if (!worn || !DesignManager::GetGoodsAppearance(worn->Design))
    return Tavi::Debugger::Log(Tavi::LogCategory::Default,
                               Engine::Format("nobody colours what is worn of type {0}", int(design->Type)));
  Add({design->Type, nullptr, design, worn->Color});
}

std::vector<ShoppingBasketBeautyShopElement> ShoppingBasketBeautyShop::Get() const {
  std::vector<Element> list;
  for (auto& [type, element] : elements) list.push_back(element);
  return list;
}

const ShoppingBasketBeautyShopElement* ShoppingBasketBeautyShop::Get(AppearanceType type) const {
  auto found = elements.find(type);
  // Points into the map, so it is valid until this element is removed.
  return found == elements.end() ? nullptr : &found->second;
}

DesignPtr<CharacterAppearanceDesign> ShoppingBasketBeautyShop::GetAppearanceDesign(
    const BeautyShopGoodsColorDesign& design) const {
  auto* element = Get(design.Type);
  if (!element) return nullptr;
  if (element->IsAppearanceChanged()) return element->GoodsAppearance->AppearanceDesign;
  return element->IsColorChanged() ? User().AppearanceEquipModel.Get(design.Type)->Design : nullptr;
}

Prices ShoppingBasketBeautyShop::CalcTotalPrice() const {
  Prices prices;
  for (auto& [type, element] : elements) std::ranges::copy(element.CalcPrice(), std::back_inserter(prices));
  return ItemWithCountDesign::CombineItemCounts(prices);
}

bool ShoppingBasketBeautyShop::CanBuy() const { return ModelManager::Instance().Items().HasEnough(CalcTotalPrice()); }

bool ShoppingBasketBeautyShop::IsBasketEmpty() const {
  return std::ranges::none_of(elements, [](auto& entry) {
    auto& element = entry.second;
    return element.IsColorChanged() || (element.IsAppearanceChanged() && !element.IsAppearanceOwned());
  });
}

void ShoppingBasketBeautyShop::ApplyAppearanceAfterBuying() const {
  auto& owned = ModelManager::Instance().Appearances();
  for (auto& [type, element] : elements) {
    auto design = DesignManager::GetGoodsAppearance(element.GetGoodsID())->AppearanceDesign;
    // The colour is set first, so that the part which Get returns for Equip already has it.
    owned.SetColor(design, element.CurrentColor());
    User().AppearanceEquipModel.Equip(owned.Get(design->Id));
  }
}

}  // namespace Game
