#pragma once
#include "game/character/screens/panel_character_preview.h"
#include "game/shop/tower/shop_lists.h"
#include "game/shop/tower/shopping_basket_costume.h"
#include "ui/ui.h"

namespace Game {

// Shows the clothes of one area, beside a figure of the player that tries them on.
class UIZundTowerKiosk : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelCharacterPreview)
  // Called each time the screen opens.
  void Set(int shopId);
  void OnStart() override;

 private:
  // The first tap puts the piece on, and the next one takes it off. Either way, it is in the basket afterwards.
  void Try(const ShoppingBasketCostume::Goods& goods);
  // Whether the figure wears this design.
  bool IsEquipTarget(const DesignPtr<CharacterCostumeDesign>& design) const;
  // Whether the player's own piece counts as worn. It doesn't if the basket has something for the same place on the
  // body.
  bool IsActiveCostume(const CharacterCostumeModel& model) const;

  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  std::vector<Engine::Ref<ScrollViewZundTowerKiosk>> scrollviews;
};

}  // namespace Game
