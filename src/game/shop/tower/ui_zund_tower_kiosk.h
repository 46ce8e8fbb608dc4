#pragma once
#include "game/character/screens/panel_character_preview.h"
#include "game/shop/tower/shop_lists.h"
#include "game/shop/tower/shopping_basket_costume.h"
#include "ui/ui.h"

namespace Game {

// The clothes of one area, and the player, who tries them on.
class UIZundTowerKiosk : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelCharacterPreview)
  // Each time it is opened.
  void Set(int shopId);
  void OnStart() override;

 private:
  // The first tap puts on, the next takes off. Both keep it in the basket.
  void Try(const ShoppingBasketCostume::Goods& goods);
  // Whether the figure wears it.
  bool IsEquipTarget(const DesignPtr<CharacterCostumeDesign>& design) const;
  // Worn clothes give way to what lies in the basket.
  bool IsActiveCostume(const CharacterCostumeModel& model) const;

  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  std::vector<Engine::Ref<ScrollViewZundTowerKiosk>> scrollviews;
};

}  // namespace Game
