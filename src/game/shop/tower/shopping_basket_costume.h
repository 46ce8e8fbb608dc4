#pragma once
#include <functional>
#include <vector>

#include "core/changed_subject.h"
#include "rules/design/shop_design.h"

namespace Game {

bool IsOwned(const CostumeKioskGoodsDesign& goods);

// The clothes to buy together, at most one for each place on the body. The basket may also contain clothes that the
// player owns, which cost nothing.
class ShoppingBasketCostume {
 public:
  using Goods = DesignPtr<CostumeKioskGoodsDesign>;

  // Replaces what was in the same place on the body. Adding a piece again moves it to the end.
  void Add(const Goods& design);
  void RemoveSameSlotTypes(TypeDesign::CostumeType type);
  void Remove(const Goods& design);
  void Clear();

  std::vector<Goods> GetWithoutOwnedCostumes() const;
  // Whether there is nothing to pay.
  bool IsBasketEmpty() const { return GetWithoutOwnedCostumes().empty(); }
  bool Any(const std::function<bool(const CostumeKioskGoodsDesign&)>& fits) const;
  std::vector<ItemWithCountDesign> CalcTotalPrice() const;

  Tavi::ChangedSubject Changed;

 private:
  std::vector<Goods> designs;
};

}  // namespace Game
