#pragma once
#include "game/shop/button_buy.h"
#include "ui/ui.h"

namespace Game {

// The screen while the player walks in the tower. In an area, its basket button shows what the picked clothes cost.
class UIZundTowerMain : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonBasket)
  void OnStart() override;

 private:
  void OpenBasket();
  Engine::Child<ButtonBuy> buttonBasket;
};

}  // namespace Game
