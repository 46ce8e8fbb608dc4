/*
 * Keeps the clothes that the player has picked, and works out which of them still have to be paid
 * for. Ownership is looked up at each call and not stored, so a piece drops out of the price as
 * soon as the player owns it.
 */
#include "game/shop/tower/shopping_basket_costume.h"

#include <algorithm>

#include "game/data/model/costume_models.h"
#include "game/data/model/model_manager.h"

namespace Game {

bool IsOwned(const CostumeKioskGoodsDesign& goods) {
  return ModelManager::Instance().Costumes().IsOwned(goods.CostumeDesign);
}

void ShoppingBasketCostume::Add(const Goods& design) {
  // This fires `Changed` as well, so observers hear of an Add twice, the first time without the
  // new piece.
  RemoveSameSlotTypes(design->CostumeDesign->Type);
  designs.push_back(design);
  Changed.OnNext();
}

void ShoppingBasketCostume::RemoveSameSlotTypes(TypeDesign::CostumeType type) {
  std::erase_if(designs, [=](auto& goods) { return goods->CostumeDesign->IsSameSlot(type); });
  Changed.OnNext();
}

void ShoppingBasketCostume::Remove(const Goods& design) {
  std::erase(designs, design);
  Changed.OnNext();
}

void ShoppingBasketCostume::Clear() {
  designs.clear();
  Changed.OnNext();
}

std::vector<ShoppingBasketCostume::Goods> ShoppingBasketCostume::GetWithoutOwnedCostumes() const {
  // Filters a copy, as owned pieces stay in the basket, where Any still has to find them for the
  // kiosk.
  auto list = designs;
  std::erase_if(list, [](auto& goods) { return IsOwned(*goods); });
  return list;
}

bool ShoppingBasketCostume::Any(const std::function<bool(const CostumeKioskGoodsDesign&)>& fits) const {
  return std::ranges::any_of(designs, [&](auto& goods) { return fits(*goods); });
}

std::vector<ItemWithCountDesign> ShoppingBasketCostume::CalcTotalPrice() const {
  std::vector<ItemWithCountDesign> prices;
  for (auto& goods : GetWithoutOwnedCostumes()) prices.push_back(goods->Price);
  return ItemWithCountDesign::CombineItemCounts(prices);
}

}  // namespace Game
