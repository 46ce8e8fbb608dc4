#pragma once
#include "game/character/screens/panel_character_preview.h"
#include "game/shop/tower/shop_lists.h"
#include "game/shop/tower/shopping_basket_beauty_shop.h"
#include "ui/ui.h"

namespace Game {

// A new hairdo, other eyes, another colour: tried on while sitting, and kept once it is paid.
class UIZundTowerBeautyShop : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelCharacterPreview, buttonBuy, buttonBack, buttonRestore)
  // Each time it is opened.
  void Set();
  void OnStart() override;

 private:
  void Try(const BeautyShopGoodsAppearanceDesign& goods);
  void Try(const DesignPtr<BeautyShopGoodsColorDesign>& goods);
  void Buy();
  void Restore();
  void Leave();
  void ClickButtonBack();
  ShoppingBasketBeautyShop& Basket() const;

  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  Engine::Child<Engine::Button> buttonBuy, buttonBack, buttonRestore;
  std::vector<Engine::Ref<ScrollViewBeautyShopCharacterAppearance>> partsScrollviews;
  std::vector<Engine::Ref<ScrollViewBeautyShopCharacterAppearanceColor>> colorScrollviews;
};

}  // namespace Game
