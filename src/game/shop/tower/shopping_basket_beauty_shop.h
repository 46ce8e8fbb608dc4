#pragma once
#include <map>
#include <vector>

#include "core/changed_subject.h"
#include "game/data/model/appearance_models.h"

namespace Packet {
struct BeautyShopBuyInfo;
}

namespace Game {

// What changes about one part of the face or body: the part itself, its colour, or both.
struct ShoppingBasketBeautyShopElement {
  TypeDesign::AppearanceType Type{};
  DesignPtr<BeautyShopGoodsAppearanceDesign> GoodsAppearance;  // none when only the colour changes
  DesignPtr<BeautyShopGoodsColorDesign> GoodsColor;            // none while the colour stays
  Engine::Color originalColor;                                 // without colour goods

  const Engine::Color& CurrentColor() const { return GoodsColor ? GoodsColor->Color : originalColor; }
  bool IsOriginalColor(const Engine::Color& color) const { return IsSameColor(color, originalColor); }
  bool IsAppearanceOwned() const;
  bool IsAppearanceChanged() const { return GoodsAppearance != nullptr; }
  bool IsColorChanged() const { return GoodsColor != nullptr; }
  // What is owned costs nothing, but every new colour does.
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
  // The colour that a part has without it takes it back.
  void ChangeColor(const DesignPtr<BeautyShopGoodsColorDesign>& design);

  std::vector<Element> Get() const;
  // None while the part stays as it is.
  const Element* Get(AppearanceType type) const;
  // What a picked colour is for; none when it was taken back.
  DesignPtr<CharacterAppearanceDesign> GetAppearanceDesign(const BeautyShopGoodsColorDesign& design) const;
  std::vector<ItemWithCountDesign> CalcTotalPrice() const;
  bool CanBuy() const;
  // Nothing to pay, though owned parts may have been picked.
  bool IsBasketEmpty() const;
  // The player owns and wears all of it.
  void ApplyAppearanceAfterBuying() const;

  Tavi::ChangedSubject Changed;

 private:
  void SetColor(AppearanceType type, const DesignPtr<BeautyShopGoodsColorDesign>& color);

  std::map<AppearanceType, Element> elements;
};

}  // namespace Game
