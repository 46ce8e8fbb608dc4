#pragma once
#include "game/character/screens/panel_character_preview.h"
#include "game/shop/tower/shop_lists.h"
#include "game/shop/tower/shopping_basket_beauty_shop.h"
#include "ui/ui.h"

namespace Game {

// Sells new hair, eyes, colours and the like. The player tries them on while sitting, and keeps what they pay for.
class UIZundTowerBeautyShop : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelCharacterPreview, buttonBuy, buttonBack, buttonRestore)
  // Called each time the screen opens.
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
