#pragma once
#include <map>
#include <vector>

#include "core/changed_subject.h"
#include "game/data/model/appearance_models.h"

namespace Packet {
struct BeautyShopBuyInfo;
}

namespace Game {

// A change to one part of the face or body: the part itself, its colour, or both.
struct ShoppingBasketBeautyShopElement {
  TypeDesign::AppearanceType Type{};
  DesignPtr<BeautyShopGoodsAppearanceDesign> GoodsAppearance;  // null if only the colour changes
  DesignPtr<BeautyShopGoodsColorDesign> GoodsColor;            // null if the colour stays
  Engine::Color originalColor;                                 // the part's colour if `GoodsColor` is null

  const Engine::Color& CurrentColor() const { return GoodsColor ? GoodsColor->Color : originalColor; }
  bool IsOriginalColor(const Engine::Color& color) const { return IsSameColor(color, originalColor); }
  bool IsAppearanceOwned() const;
  bool IsAppearanceChanged() const { return GoodsAppearance != nullptr; }
  bool IsColorChanged() const { return GoodsColor != nullptr; }
  // A part that the player owns is free, but a new colour always has its price.
  std::vector<ItemWithCountDesign> CalcPrice() const;
  int GetGoodsID() const;
  int GetColorId() const { return GoodsColor ? GoodsColor->Id : -1; }
  Packet::BeautyShopBuyInfo GetPacketData() const;
};

// The new look that the player has picked in the beauty shop, part by part.
class ShoppingBasketBeautyShop {
 public:
  using AppearanceType = TypeDesign::AppearanceType;
  using Element = ShoppingBasketBeautyShopElement;

  void Add(const Element& element);
  void Remove(AppearanceType type);
  void Clear();
  // Picking the original colour of a part takes the change back.
  void ChangeColor(const DesignPtr<BeautyShopGoodsColorDesign>& design);

  std::vector<Element> Get() const;
  // Null if nothing was picked for this part.
  const Element* Get(AppearanceType type) const;
  // The part to be shown in the picked colour, or null if the change was taken back.
  DesignPtr<CharacterAppearanceDesign> GetAppearanceDesign(const BeautyShopGoodsColorDesign& design) const;
  std::vector<ItemWithCountDesign> CalcTotalPrice() const;
  bool CanBuy() const;
  // Whether there is nothing to pay. The player may still have picked parts that they own.
  bool IsBasketEmpty() const;
  // Makes the player own and wear everything in the basket.
  void ApplyAppearanceAfterBuying() const;

  Tavi::ChangedSubject Changed;

 private:
  void SetColor(AppearanceType type, const DesignPtr<BeautyShopGoodsColorDesign>& color);

  std::map<AppearanceType, Element> elements;
};

}  // namespace Game
