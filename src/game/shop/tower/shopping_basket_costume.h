#pragma once
#include <functional>
#include <vector>

#include "core/changed_subject.h"
#include "rules/design/shop_design.h"

namespace Game {

bool IsOwned(const CostumeKioskGoodsDesign& goods);

// Clothes to buy together, at most one for each place on the body. What is owned already may lie here too, and costs
// nothing.
class ShoppingBasketCostume {
 public:
  using Goods = DesignPtr<CostumeKioskGoodsDesign>;

  // Takes out what shares its place. What lies there already comes last now.
  void Add(const Goods& design);
  void RemoveSameSlotTypes(TypeDesign::CostumeType type);
  void Remove(const Goods& design);
  void Clear();

  std::vector<Goods> GetWithoutOwnedCostumes() const;
  // Nothing to pay.
  bool IsBasketEmpty() const { return GetWithoutOwnedCostumes().empty(); }
  bool Any(const std::function<bool(const CostumeKioskGoodsDesign&)>& fits) const;
  std::vector<ItemWithCountDesign> CalcTotalPrice() const;

  Tavi::ChangedSubject Changed;

 private:
  std::vector<Goods> designs;
};

}  // namespace Game
